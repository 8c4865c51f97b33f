/*
 * Installs the application on a device and follows it through broken networks, full storage,
 * certificates, new versions and signed packages. Several journeys run a host of their own through
 * `listen`, so they can cut answers, change files or switch it off, and give its address to an
 * `App` they make themselves. A new version is made from a changed page together with a worker
 * script that carries the new page's digest; the two have to change together. `installed`,
 * `nextVersion`, `readiness` and `missingParts` tell how far the device has come.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { cp, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { builtFolder, home } from '../host/home.mjs'
import { newKey, publicHalf } from '../host/packageKey.mjs'
import { bundleVersion, packScripts } from '../host/packScripts.mjs'
import { giveOut } from '../host/server.mjs'
import { App, expect, test } from './fixtures/app'
import { agree, choose } from './fixtures/home'

// How the application is kept on the device belongs to these journeys.
test.use({ serviceWorkers: 'allow' })

/** A host of the journey's own, which it can switch off or give a new version to. */
async function listen(folder: string, answer = giveOut(folder)): Promise<Server> {
  // Port 0 lets the system pick a free one. The number is known only once the server listens, so
  // `addressOf` may not be called before this promise is fulfilled.
  const server = createServer(answer)
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  return server
}
/**
 * Over plain http, browsers allow service workers only for the device's own addresses, such as
 * localhost.
 */
const addressOf = (server: Server) => `http://localhost:${(server.address() as AddressInfo).port}`
const installed = (app: App) =>
  app.page.evaluate(async () => (await navigator.serviceWorker.ready).active?.state)

/** How far the version has come that waits for the next start. */
const nextVersion = (app: App) =>
  app.page.evaluate(async () => {
    // Each call asks the host again. Until a new worker has finished installing there is none
    // waiting, and the result is undefined, so callers poll.
    const registration = await navigator.serviceWorker.ready
    await registration.update()
    return registration.waiting?.state
  })

/** What Home says about work without a network. */
const readiness = (app: App) => app.page.getByText(/without a network/).locator('..')

/** What maps can't open without, and isn't installed at once. */
const missingParts = (app: App) =>
  app.page.evaluate(async () => {
    // Starts from the scripts with two known beginnings and follows their imports through the
    // cache, so a part that is needed but not kept shows up by name.
    const kept = await caches.open('application')
    const nameOf = (url: string) => new URL(url).pathname.split('/').at(-1)!
    const files = new Map((await kept.keys()).map((file) => [nameOf(file.url), file]))
    // If no kept file has such a beginning, the beginning itself goes into the list. It can't be
    // found among the files and is reported as missing instead of being passed over.
    const beginnings = ['index-', 'engineServices-'].flatMap((start) => {
      const found = [...files.keys()].filter((name) => name.startsWith(start) && name.endsWith('.js'))
      return found.length > 0 ? found : [start]
    })
    // Scripts name each other by a map in the page.
    const map = document.querySelector('script[type="importmap"]')?.textContent
    // A page without the map makes `JSON.parse` throw, so the journey fails here instead of
    // following names that lead nowhere.
    const { imports } = JSON.parse(map ?? '') as { imports: Record<string, string> }
    const wanted = new Set(beginnings)
    // A set also gives what is added while it is gone through.
    for (const name of wanted) {
      // A script that isn't kept has no imports to follow, but its name stays in the set and
      // counts as missing.
      const script = files.get(name) && (await kept.match(files.get(name)!))
      // Matches `from "./a.js"` and `import "./a.js"`, but not `import("./a.js")`, where a bracket
      // comes before the quote. What is loaded only on demand therefore needn't be there.
      const parts = (await script?.text())?.matchAll(/(?:from|import)\s*["']\.\/([^"']+\.js)["']/g) ?? []
      for (const [, part] of parts)
        wanted.add(nameOf(new URL(imports[`/assets/${part}`] ?? part!, location.href).href))
    }
    return { count: wanted.size, missing: [...wanted].filter((name) => !files.has(name)) }
  })

/**
 * The little of the worker's global scope that the journey touches. `told` is added by the journey
 * itself.
 */
interface Keeper {
  told: string[]
  registration: { showNotification(title: string, options: { body: string }): Promise<void> }
}

/**
 * What the device shows of letters: of all but the last the team's service tells it, and then the page gets them all.
 * This browser shows nothing itself.
 */
async function noticesOf(app: App, letters: object[]): Promise<() => Promise<string[]>> {
  // There has to be a worker already, so callers wait until one is activated.
  const [keeper] = app.context.serviceWorkers()
  await keeper!.evaluate(() => {
    const here = globalThis as unknown as Keeper
    here.told = []
    here.registration.showNotification = async (title, { body }) => {
      here.told.push(`${title}: ${body}`)
    }
  })
  const browser = await app.context.newCDPSession(app.page)
  // Listens before the domain is switched on below, because that is what makes the browser report
  // the registrations it has.
  const registered = new Promise<string>((found) =>
    browser.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [first] }) => {
      if (first) found(first.registrationId)
    }),
  )
  await browser.send('ServiceWorker.enable')
  const registrationId = await registered
  const told = () => keeper!.evaluate(() => (globalThis as unknown as Keeper).told)
  // Waiting for each notice before the next letter keeps their order. Of three letters two go this
  // way, and the list has to grow to 1 and then to 2.
  for (const [place, letter] of letters.slice(0, -1).entries()) {
    const message = { origin: app.address, registrationId, data: JSON.stringify(letter) }
    await browser.send('ServiceWorker.deliverPushMessage', message)
    await expect.poll(told).toHaveLength(place + 1)
  }
  // The page hands over all three, also the two already told. As the caller expects three notices
  // and not five, the worker has to leave out what it has shown.
  await app.page.evaluate(async (notices) => {
    const { active } = await navigator.serviceWorker.ready
    for (const notice of notices) active?.postMessage({ notice })
  }, letters)
  return told
}

test('starts again with the host switched off and no network', async ({ context }, testInfo) => {
  const host = await listen(builtFolder)
  const app = new App(context, testInfo, addressOf(host))
  await app.open()
  await expect.poll(() => installed(app)).toBe('activated')
  expect(await missingParts(app)).toMatchObject({ missing: [] })
  const said = ['Hello', 'Where are you?', 'Bye']
  // All share one tag, yet each has to be told once. Only `body` and `letter` differ.
  const letters = said.map((body) => ({ title: 'Ann', body, tag: '1', letter: body }))
  await expect.poll(await noticesOf(app, letters)).toEqual(said.map((body) => `Ann: ${body}`))
  // `close` calls back only when no connection is left, and browsers keep theirs open for later
  // requests.
  host.closeAllConnections()
  await new Promise((closed) => host.close(closed))
  await app.offline()

  await app.restart()

  await expect(app.page.locator('#root')).toContainText('Quorvi')
  await agree(app)
  await app.tap('Scene View')
  // This part isn't among what is installed, and the application has to say so instead of failing.
  await app.says('comes over the network the first time')
  expect(app.faults).toEqual([])
})

test('a first installation goes on where a broken network has ended it', async ({ context }, testInfo) => {
  const give = giveOut(builtFolder)
  // Each entry spoils one answer and is then taken out of the list, so the next request for the
  // same file gets the whole of it.
  const breaks = ['/assets/AR-', 'from=6000000']
  const given: string[] = []
  const host = await listen(builtFolder, (request, response) => {
    const address = request.url ?? ''
    const place = breaks.findIndex((each) => address.includes(each))
    if (place >= 0) {
      breaks.splice(place, 1)
      // Nine bytes are announced and four are sent before the connection is cut, so the browser
      // sees a download that broke off and not a short file.
      return response.writeHead(200, { 'Content-Length': 9 }).write('half', () => response.destroy())
    }
    // Only answers sent to their end are noted. The two broken ones have returned above and don't
    // count.
    if (/AR-|small|[?]from/.test(address)) response.on('finish', () => given.push(address))
    give(request, response)
  })
  const app = new App(context, testInfo, addressOf(host))
  await app.open()
  await agree(app)
  // The two breaks fall into different stages: at the first, maps can't work yet, and at the
  // second they can while the rest is still to come. Then it goes on by itself.
  await expect(readiness(app)).toHaveText(/^Not yet ready without a network.*Waiting for the network$/)
  await expect(readiness(app)).toHaveText(/^Maps work without a network.*Waiting for the network$/)
  await expect(readiness(app)).toHaveText('Ready to work without a network')
  // No address twice: what had arrived before a break isn't fetched again. The number below keeps
  // an empty list from passing.
  expect(given).toHaveLength(new Set(given).size)
  expect(given.length).toBeGreaterThan(20)

  await app.restart()
  // From the first word on.
  expect(await readiness(app).textContent()).toMatch(/^(Maps|Ready to) work without a network$/)
  host.closeAllConnections()
  host.close()
  await app.offline()
  await choose(app, 'Setting')
  for (const name of ['About Quorvi', 'Third-Party Licenses']) await app.tap(name)
  const licences = app.page.frameLocator('iframe')
  await licences.getByText(/^gdal3/).tap()
  await expect(
    licences.getByText('GNU Lesser General Public License 2.1 or later, whose text stands at the end'),
  ).toBeVisible()
})

test('says that a full device takes no more', async ({ app }) => {
  // The session belongs to a page of its own, so the limit holds before the application is opened
  // for the first time.
  const device = await app.context.newCDPSession(await app.context.newPage())
  // Enough for what maps need but not for all the rest, which is why the first half of the
  // sentence below is still good news.
  await device.send('Storage.overrideQuotaForOrigin', { origin: app.address, quotaSize: 40_000_000 })
  await app.open()
  await agree(app)
  await expect(readiness(app)).toHaveText(/^Maps work without a network.*No room left on this device$/)
})

test.describe('with a certificate that has signed itself', () => {
  test.use({ ignoreHTTPSErrors: true })
  // Kept outside the journey so that the process is ended also when the journey fails halfway.
  let host: ChildProcess
  test.afterEach(() => host.kill())

  test('host and device say what has to be done, the device once', async ({ context }, testInfo) => {
    const CERT = join(home, 'journeys/fixtures/signedByItself.pem')
    // One file serves as certificate and as key. Port 0 again means a free one, so the address can
    // only be learned from what the host prints.
    const env = { ...process.env, PORT: '0', CERT, KEY: CERT }
    host = spawn(process.execPath, [join(home, 'host/start.mjs')], { env })
    let printed = ''
    host.stdout?.on('data', (text) => {
      printed += text
    })
    // Output comes in pieces of any size, so it is gathered until the sentence is complete, and
    // only then is the address taken from it, up to the next white space.
    await expect.poll(() => printed).toContain('only starts on devices that trust it')
    const [address = ''] = /https:\S+/.exec(printed) ?? []

    const app = new App(context, testInfo, address)
    await app.open()
    for (const name of ['EN', "I've read and agree to the above terms", 'Agree', 'Help Manual'])
      await app.tap(name)
    await expect(app.page.frameLocator('iframe').getByText('“Certificate not trusted”')).toBeVisible()
    await app.restart()
    await expect(readiness(app)).toHaveText(/^Not yet ready without a network.*Certificate not trusted$/)
    await app.tap('Profile')
    await expect(app.control('Help Manual')).toHaveCount(0)

    // Changes the time for the pages alone. The certificate stays the same, and the application
    // has to notice that its term is over.
    await context.clock.setFixedTime('2127-01-01')
    await app.restart()
    await expect(readiness(app)).toHaveText(/The server's certificate ended on Dec 9, 2126/)
  })
})

test('takes a new version at the next start, not before', async ({ context }, testInfo) => {
  const folder = testInfo.outputPath('application')
  // A copy, because this journey rewrites files that others read from the built folder.
  await cp(builtFolder, folder, { recursive: true })
  const page = await readFile(`${folder}/index.html`, 'utf8')
  const script = await readFile(`${folder}/serviceWorker.js`, 'utf8')
  const newPage = page.replace('<body>', '<body data-version="new">')
  const newestPage = page.replace('<body>', '<body data-version="newest">')
  // On a slow network, the large files that are rarely needed are still on their way.
  const give = giveOut(folder)
  let policy: string | undefined
  // Read at each request, so the journey can change `policy` while the host runs. Addresses with
  // gdal get no answer at all, and a new version has to become ready without them.
  const host = await listen(folder, (request, response) => {
    if (policy && request.url === '/index.html')
      response.setHeader('Content-Security-Policy', policy).end(newPage)
    else if (!request.url?.includes('gdal')) give(request, response)
  })
  const app = new App(context, testInfo, addressOf(host))
  await app.open()
  await expect.poll(() => installed(app)).toBe('activated')
  const hasLeftFile = () =>
    app.page.evaluate(async () => (await caches.open('application')).match('/left.js').then(Boolean))
  // Puts a file into the cache that belongs to no version. The message makes the worker fetch the
  // rest, and in doing so it has to clear this one away.
  await app.page.evaluate(async () => {
    await (await caches.open('application')).put('/left.js', new Response())
    const { active } = await navigator.serviceWorker.ready
    active?.postMessage('fetch the rest')
  })
  await expect.poll(hasLeftFile).toBe(false)

  // The page comes first, so a worker that expects the new digest never meets the old page. The
  // digest also makes the worker's script differ, and without a difference the browser sees no new
  // version.
  await writeFile(`${folder}/index.html`, newPage)
  await writeFile(`${folder}/serviceWorker.js`, script.replace(digestOf(page), digestOf(newPage)))
  const version = () => app.page.locator('body').getAttribute('data-version')
  // A host that wasn't started anew still forbids the new page's map of scripts: then the old version stays.
  const end = () =>
    app.page.evaluate(async () => {
      const { installing } = await (await navigator.serviceWorker.ready).update()
      return new Promise((ended) =>
        installing?.addEventListener('statechange', () => ended(installing.state)),
      )
    })
  // The loop sets the variable the host reads. None of the three allows a script written into the
  // page: one names only the host's own files, one does so through the fallback for everything,
  // and one has the digest of another script.
  for (policy of ["script-src 'self'", "default-src 'self'", "script-src 'self' 'sha256-another'"])
    expect(await end(), policy).toBe('redundant')
  policy = undefined
  // Browsers take their time before they look for a new version.
  await expect.poll(() => nextVersion(app), { timeout: 60_000 }).toBe('installed')
  // The old page has no such attribute, and null shows that it still runs while the new version
  // waits.
  expect(await version()).toBeNull()
  // Nor does it when another tab takes over: the first one is still open.
  const first = app.page
  await app.open()
  await app.tap('在此继续')
  await expect(app.control('地图浏览')).toHaveCount(1)
  expect(await version()).toBeNull()
  await first.close()

  // Now the only page left, so nothing holds the old version any more.
  await app.page.reload()
  await expect.poll(version).toBe('new')

  await writeFile(`${folder}/index.html`, newestPage)
  // `script` is still the text from the beginning, so the digest to replace is that of the first
  // page and not of the second.
  await writeFile(`${folder}/serviceWorker.js`, script.replace(digestOf(page), digestOf(newestPage)))
  await expect.poll(() => nextVersion(app), { timeout: 60_000 }).toBe('installed')
  // A page that waits for it and gets no answer is led on by the new version.
  await app.page.addInitScript(() => {
    // Stands for a page whose question to the browser is never answered, as the promise stays
    // open.
    ServiceWorkerContainer.prototype.getRegistration = () => new Promise(() => {})
  })
  await app.page.reload()
  // The page may be replaced while it is being asked, which makes the question fail. That counts
  // as no answer yet, and the poll asks again.
  await expect.poll(() => version().catch(() => undefined)).toBe('newest')
  host.closeAllConnections()
  host.close()
  await rm(folder, { recursive: true })
})

test('newer scripts are loaded when they are signed, and lead back when they do not start', async ({
  context,
}, testInfo) => {
  // The page gets the public half and the packages are signed with the whole key, so the journey
  // can make packages the page accepts.
  const key = newKey()
  const page = await readFile(`${builtFolder}/index.html`, 'utf8')
  const keyed = page.replace('<head>', `<head><meta name="package-key" content="${publicHalf(key)}">`)
  const script = await readFile(`${builtFolder}/serviceWorker.js`, 'utf8')
  // The page is served under two addresses and has to be the same under both, and the worker's
  // script carries its digest.
  const versionWith = (its: string): Record<string, string> => ({
    '/': its,
    '/index.html': its,
    '/serviceWorker.js': script.replace(digestOf(page), digestOf(its)),
  })
  // Looked up at each request. Giving it another value further down is all it takes to offer a new
  // version.
  let own = versionWith(keyed)
  const pack = async (name: string, content: string, signer = key) => {
    const scripts = new Map([['index.html', Buffer.from(content)]])
    return Buffer.from(await (await packScripts(name, scripts, signer)).arrayBuffer())
  }
  const version = bundleVersion()
  // Evil is signed with a key the page doesn't know. Broken is signed properly, but its page has
  // no script that could start anything.
  const packages = new Map([
    [`Evil_${version}_1`, await pack(`Evil_${version}_1`, 'evil', newKey())],
    [`Forest_${version}_1`, await pack(`Forest_${version}_1`, keyed.replace('<body>', '<body class="new">'))],
    [`Broken_${version}_2`, await pack(`Broken_${version}_2`, 'This never starts.')],
  ])
  const content = [...packages].map(([id, { length: size }]) => ({
    ...{ id, size, fileName: `${id}.android.bundle.zip`, type: 'PQB', lastModfiedTime: 0 },
  }))
  const give = giveOut(builtFolder)
  const host = await listen(builtFolder, (request, response) => {
    const { pathname } = new URL(request.url ?? '', 'http://localhost')
    // A package is found by the last part but one of the path: `/a/Forest_x_1/b` gives
    // `Forest_x_1`. Packages go first, then the journey's own pages, then the list, and the built
    // folder answers the rest.
    const found = packages.get(pathname.split('/').at(-2) ?? '')
    const type = pathname.endsWith('.js') ? 'text/javascript' : 'text/html'
    if (found) response.end(found)
    else if (own[pathname]) response.setHeader('Content-Type', type).end(own[pathname])
    else if (pathname === '/online/web/datas.rjson')
      response.end(JSON.stringify({ total: content.length, totalPage: 1, content }))
    else give(request, response)
  })
  const app = new App(context, testInfo, addressOf(host))
  await app.open()
  await expect.poll(() => installed(app)).toBe('activated')
  await agree(app)
  await app.tap('Add Applets')
  await app.tap('Download Evil')
  await app.says('Failed to Download')
  // Still offered for download, so the refused package wasn't kept as if it were there.
  await expect(app.control('Download Evil')).toBeVisible()
  await app.tap('Download Forest')
  await app.tap('Reload')
  await expect(app.page.locator('body.new')).toBeVisible()

  await app.tap('Add Applets')
  await app.tap('Download Broken')
  await app.tap('Reload')
  await expect(app.page.getByText('This never starts.')).toBeVisible()
  // Nobody taps anything here. The device has to see by itself that nothing started, which takes a
  // while, hence the longer wait.
  await expect(app.control('Add Applets')).toBeVisible({ timeout: 40_000 })
  // It leads back to the installed version and not to Forest, which ran before.
  await expect(app.page.locator('body.new')).toHaveCount(0)

  // They belong to one version, and the next one doesn't start them.
  await app.tap('Add Applets')
  // Already on the device from before, so it needs no second download.
  await app.tap('Done Forest')
  await app.tap('Reload')
  await expect(app.page.locator('body.new')).toBeVisible()
  own = versionWith(keyed.replace('<body>', '<body class="next">'))
  await expect.poll(() => nextVersion(app), { timeout: 60_000 }).toBe('installed')
  await app.page.reload()
  await expect(app.page.locator('body.next')).toBeVisible()
  expect(app.faults).toEqual([])
  host.closeAllConnections()
  host.close()
})

test('files that another application shares wait for the page', async ({ app }) => {
  await app.open()
  // The address `/share` is answered by the worker. A page it doesn't control yet would send the
  // form to the host instead.
  await expect
    .poll(() => app.page.evaluate(() => navigator.serviceWorker.controller?.state))
    .toBe('activated')
  const waiting = await app.page.evaluate(async () => {
    const form = new FormData()
    form.append('files', new File(['<kml/>'], 'Weg & Ziel.kml'))
    await fetch('/share', { method: 'POST', body: form })
    const shared = await caches.open('shared-files')
    const [file] = await shared.keys()
    // The name comes back through the query of an address, so it has to be encoded there: a bare &
    // would end it after "Weg ". If nothing was kept, the result is undefined and the comparison
    // fails.
    return file && [new URL(file.url).searchParams.get('name'), await (await shared.match(file))?.text()]
  })
  expect(waiting).toEqual(['Weg & Ziel.kml', '<kml/>'])
})

/**
 * Has to give the same form as the worker's script uses, SHA-256 in base64. With another form
 * `replace` would find nothing and return the script unchanged, and no new version would ever
 * come.
 */
function digestOf(content: string): string {
  return createHash('sha256').update(content).digest('base64')
}
