/*
 * The services that an app needs from its browser are tried one by one on a bare page: back step,
 * position, requests with a session, timer, clipboard, messages, orientation and storage. Most
 * calls run inside the page and hand back plain values, because errors and functions don't cross
 * over to the test as they are. Where a server is needed, the test uses the portal or starts a
 * small one of its own.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, test } from '@playwright/test'
import { openOnDisk } from './fixtures/openOnDisk'
import { openScript } from './fixtures/openScript'
import { portalPassword } from './fixtures/portalServer'
import type { Services } from './pages/services'

declare const services: Services

test('the back step asks the application first and leaves it when nobody answers', async ({ context }) => {
  const page = await openScript(context, 'services.ts')
  await page.evaluate(() => {
    let open = 2
    services.backKey.listen(() => {
      // Counts down from 2. The first two steps leave 1 and 0 and return true, so the page stays.
      // The third leaves -1 and returns false, and the browser goes back to the blank page.
      document.title = `${--open} open`
      return open >= 0
    })
  })
  await page.touchscreen.tap(100, 100)
  for (const title of ['1 open', '0 open']) {
    await page.evaluate(() => history.back())
    await expect(page).toHaveTitle(title)
  }
  await page.evaluate(() => history.back())
  await expect(page).toHaveURL('about:blank')
})

test('the position is found, followed and can be refused', async ({ context }) => {
  await context.setGeolocation({ longitude: 11.5, latitude: 48.1, accuracy: 3 })
  const page = await openScript(context, 'services.ts')
  // No permission has been granted yet, so the request is refused. Just the code is returned, as
  // that is what callers tell errors apart by.
  const refused = page.evaluate(() => services.position.current().catch((error) => error.code))
  expect(await refused).toBe('denied')

  await context.grantPermissions(['geolocation'])
  // Whoever asks twice gets two answers, also where nothing moves.
  const fix = await page.evaluate(() => services.position.current().then(() => services.position.current()))
  expect(fix).toMatchObject({ longitude: 11.5, latitude: 48.1, accuracy: 3 })

  await page.evaluate(() =>
    services.position.watch(
      ({ longitude }) => {
        document.title = `at ${longitude}`
      },
      () => {},
    ),
  )
  await context.setGeolocation({ longitude: 11.6, latitude: 48.1 })
  await expect(page).toHaveTitle('at 11.6')
  // While somebody watches a device that lies still, others get their answer, too.
  await page.waitForTimeout(1100)
  expect(await page.evaluate(() => services.position.current(3000))).toMatchObject({ longitude: 11.6 })
})

test('a session stays with its server, and an upload there tells how far it is', async ({ context }) => {
  const page = await openScript(context, 'services.ts')
  const answers = await page.evaluate(
    async ([portal, username, password]) => {
      const { send, forget } = services.http
      const json = { username, password }
      await send(`${portal}/login.rjson`, { method: 'POST', json, withSession: true })
      // The same address is asked with and without the session. The answers 200 and 401 show that
      // the session travels only when it is wanted.
      const account = (withSession: boolean) => send(`${portal}/mycontent/account.rjson`, { withSession })
      const [mine, strangers] = [(await account(true)).status, (await account(false)).status]

      const data = { fileName: 'big.zip', type: 'WORKSPACE' }
      const begun = { method: 'POST', json: data, withSession: true } as const
      // The entry is created before its content is sent, because the upload address contains the
      // id given here.
      const { childID } = await (await send(`${portal}/mycontent/datas.rjson`, begun)).json()
      const steps: number[] = []
      const parts = new FormData()
      parts.append('big.zip', new Blob([new Uint8Array(3_000_000)]))
      // Keeps the share sent so far. The last step must be exactly 1, so the progress has to reach
      // the full total.
      const onSent = (sent: number, total: number) => steps.push(sent / total)
      const upload = { method: 'POST', parts, onSent, withSession: true } as const
      await send(`${portal}/mycontent/datas/${childID}/upload.rjson`, upload)
      const [item] = (await (await send(`${portal}/mycontent/datas.rjson`, { withSession: true })).json())
        .content
      // After this the account answers 401 even when the session is asked for.
      await forget(`${portal}/login.rjson`)
      return [mine, strangers, steps.at(-1), item.size, (await account(true)).status, document.cookie]
    },
    [`http://${process.env.QUORVI_PORTAL}`, 'uploader', portalPassword('uploader')] as const,
  )
  expect(answers).toEqual([200, 401, 1, 3_000_000, 401, ''])
})

test('a server that only our host could call is told from one that is away', async ({ context }) => {
  const server = createServer((_, response) => response.end('{}'))
  // Port 0 lets the system choose a free one. Its number is known once the server listens, so the
  // address is put together after this wait.
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const page = await openScript(context, 'services.ts')
  const code = (withSession: boolean) =>
    page.evaluate(
      ([address, withSession]) => services.http.send(address, { withSession }).catch((error) => error.code),
      [address, withSession] as const,
    )
  // The server does answer, but without the headers that would let a page from another origin read
  // it. The browser hides the answer, and the service must still tell this from silence.
  const refused = [await code(false), await code(true)]
  // A closing server waits for connections that are still open, and browsers keep theirs for later
  // requests. Ending them first lets the close come to its end.
  server.closeAllConnections()
  await new Promise((closed) => server.close(closed))
  expect([...refused, await code(false)]).toEqual(['unlisted', 'unlisted', 'unreachable'])
})

test('the background timer ticks until it is stopped', async ({ context }) => {
  const page = await openScript(context, 'services.ts')
  const ticks = await page.evaluate(async () => {
    let count = 0
    // The promise is fulfilled at the third tick, and the timer is stopped right after it. The
    // pause that follows gives a timer that goes on the time to count beyond 3.
    await new Promise<void>((enough) => services.backgroundTimer.start(() => ++count === 3 && enough(), 20))
    services.backgroundTimer.stop()
    await new Promise((later) => setTimeout(later, 100))
    return count
  })
  expect(ticks).toBe(3)
})

test('texts reach the clipboard and messages wait for the user', async ({ context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const page = await openScript(context, 'services.ts')
  const copied = page.evaluate(async () => {
    await services.clipboard.write('Left:1\n')
    return services.clipboard.read()
  })
  expect(await copied).toBe('Left:1\n')
  // Not awaited here, since the promise is fulfilled only when the message is closed, and that is
  // done by the tap below.
  const closed = page.evaluate(() => services.alert.show('Choose two at most'))
  await expect(page.getByRole('alertdialog', { name: 'Choose two at most' })).toBeVisible()
  await page.getByRole('button', { name: 'OK' }).tap()
  await closed
})

test('a turned device says so @both', async ({ context }, { project }) => {
  const page = await openScript(context, 'services.ts')
  const held = await page.evaluate(() => [services.orientation.current(), services.orientation.currentSide()])
  // What counts as upright depends on the project: the phone starts in portrait, the other one in
  // landscape.
  expect(held).toEqual(project.name === 'phone' ? ['PORTRAIT', 'PORTRAIT'] : ['LANDSCAPE', 'LANDSCAPE-LEFT'])
  await page.evaluate(() =>
    services.orientation.onChange(() => {
      document.title = services.orientation.current()
    }),
  )
  const { width, height } = page.viewportSize()!
  // Exchanging width and height is how the device is turned. The listener has to be in place
  // before.
  await page.setViewportSize({ width: height, height: width })
  await expect(page).toHaveTitle(project.name === 'phone' ? 'LANDSCAPE' : 'PORTRAIT')
})

test('records of any size are read again after a restart', async ({ launchOptions }, testInfo) => {
  // Browsers keep large ones in files of their own, unless they compress well.
  const sizes = [10, 100_000, 3_000_000]
  const first = await openOnDisk(launchOptions, testInfo)
  const page = await openScript(first, 'services.ts')
  await page.evaluate(async (all) => {
    const kept = services.browserKeyValueStore('trial')
    for (const size of all)
      await kept.set(
        String(size),
        new Uint8Array(size).map(() => Math.random() * 256),
      )
  }, sizes)
  // The first browser is gone before the second starts, so the records can't come from its memory.
  await first.close()
  const second = await openOnDisk(launchOptions, testInfo)
  const restarted = await openScript(second, 'services.ts')
  const read = await restarted.evaluate(async (all) => {
    const kept = services.browserKeyValueStore('trial')
    const records = await Promise.all(all.map((size) => kept.get<Uint8Array>(String(size))))
    // A record that is missing gives undefined instead of its length, and the comparison with the
    // sizes fails.
    return records.map((record) => record?.length)
  }, sizes)
  await second.close()
  expect(read).toEqual(sizes)
})
