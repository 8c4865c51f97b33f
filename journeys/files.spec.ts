/*
 * Checks how files are kept on the device and how they get in and out, in real browser tabs. Most
 * tests open a bare script page through openTab and call its device object inside the page; the
 * last one goes through the application's own import screen. Tabs of one context share their
 * storage, which lets a later tab see what an earlier one left behind or compete with it for the
 * device.
 */
import { readFile } from 'node:fs/promises'
import type { BrowserContext, Page } from '@playwright/test'
import { TextReader, Uint8ArrayWriter, ZipWriter } from '@zip.js/zip.js'
import { expect, test } from './fixtures/app'
import { agree } from './fixtures/home'
import { openScript } from './fixtures/openScript'
import type { Device } from './pages/device'

/**
 * Exists inside the page alone, so it can be used in functions given to evaluate but not in the
 * test process itself.
 */
declare const device: Device

async function openTab(context: BrowserContext): Promise<{ page: Page; state: string }> {
  const page = await openScript(context, 'device.ts')
  return { page, state: await page.evaluate(() => device.start()) }
}

test('an end in the middle of a write leaves the old file whole', async ({ context }) => {
  const { page } = await openTab(context)
  await page.evaluate(async () => {
    await device.files.write('/Quorvi/map.xml', 'the old map')
    const id = await device.files.beginWrite('/Quorvi/map.xml')
    // The write is begun and given 5 MB but not finished, so closing the page cuts it off halfway.
    await device.files.writeBlock(id, new Uint8Array(5_000_000))
  })
  await page.close()
  const later = await openTab(context)
  // The old text must still be readable, and usage below 1 MB shows that the 5 MB block was
  // cleared away as well.
  const found = await later.page.evaluate(async () => [
    await device.files.readText('/Quorvi/map.xml'),
    (await device.files.listDeep('/')).length,
    (await navigator.storage.estimate()).usage! < 1_000_000,
  ])
  expect(found).toEqual(['the old map', 2, true])
})

test('a second tab learns that the device is in use and can take over', async ({ context }) => {
  const first = await openTab(context)
  await first.page.evaluate(() => device.files.write('/Quorvi/notes.txt', 'from the first tab'))
  const second = await openTab(context)
  expect([first.state, second.state]).toEqual(['held', 'taken'])
  const read = await second.page.evaluate(async () => {
    await device.takeOver()
    return device.files.readText('/Quorvi/notes.txt')
  })
  expect(read).toBe('from the first tab')
  await expect(first.page).toHaveTitle('taken over')
  // Not awaited here: the promise goes to the expectation below, which needs the rejection itself.
  const write = first.page.evaluate(() => device.files.write('/Quorvi/notes.txt', 'too late'))
  await expect(write).rejects.toThrow('Another tab has taken over')
})

test('a tab that takes long to close is waited for', async ({ context }) => {
  const closing = await openScript(context, 'device.ts')
  await closing.evaluate(() => {
    // The lock stays held until the promise settles, two seconds later. Leaving the request
    // unawaited lets evaluate return at once, so the new tab starts while the lock is still taken.
    void navigator.locks.request('quorvi-tab', () => new Promise((closed) => setTimeout(closed, 2000)))
  })
  expect((await openTab(context)).state).toBe('held')
})

test('a picked archive comes in, is unpacked and goes out again', async ({ context }) => {
  const { page } = await openTab(context)
  // Puts the page's timers under the test's control, so that the ten minutes further down pass at
  // once.
  await page.clock.install()
  const saved = page.waitForEvent('download')
  await page.evaluate(async () => {
    // Without this picker, saving takes the way of an ordinary download, which the test can catch.
    Reflect.deleteProperty(window, 'showSaveFilePicker')
    await device.files.write('/Quorvi/User/安娜/Map.xml', '<map/>')
    await device.files.zip(['/Quorvi/User/安娜'], '/Quorvi/Export.zip')
    await device.saveToDevice('/Quorvi/Export.zip', () => {
      document.title = 'may go'
    })
  })
  const archive = await (await saved).path()
  // The callback must not run as soon as the download is there; it comes after the clock has moved
  // on by 600,000 ms.
  await expect(page).not.toHaveTitle('may go')
  await page.clock.fastForward(600_000)
  await expect(page).toHaveTitle('may go')

  const chooser = page.waitForEvent('filechooser')
  // Left running, because it can't finish until the chooser has been given its file below.
  const taken = page.evaluate(async () => {
    const paths = await device.takeIn(await device.pickFiles({ accept: '.zip' }))
    await device.files.unzip(paths[0]!, '/Quorvi/Import')
    const { address } = await device.fileAddress('/Quorvi/Import/安娜/Map.xml')
    return [paths, await (await fetch(address)).text()]
  })
  await (await chooser).setFiles({
    name: 'From a friend.zip',
    mimeType: 'application/zip',
    buffer: await readFile(archive),
  })
  // The archive is stored under a name of its own, not the picked one, and the folder with the
  // Chinese name survives both packing and unpacking.
  expect(await taken).toEqual([['/Quorvi/Import/import.zip'], '<map/>'])
})

test('what finds no room, or reaches out of its folder, is refused with the reason and leaves nothing', async ({
  app,
  context,
}) => {
  await app.open()
  await agree(app)
  await app.tap('Profile')
  await app.tap('Import')
  const add = async (name: string, buffer: Buffer) => {
    const chooser = app.page.waitForEvent('filechooser')
    await app.tap('Add files')
    await (await chooser).setFiles({ name, mimeType: '', buffer })
  }
  const limit = await context.newCDPSession(app.page)
  const used = await app.page.evaluate(async () => (await navigator.storage.estimate()).usage!)
  // Leaves room for 100,000 bytes more than are in use, far too little for the photo of 3,000,000.
  await limit.send('Storage.overrideQuotaForOrigin', { origin: app.address, quotaSize: used + 100_000 })
  await add('photo.tif', Buffer.alloc(3_000_000, 1))
  await app.says('This device has no room left')
  // Without a size the override is lifted, so the archive that follows can't be refused for lack
  // of room.
  await limit.send('Storage.overrideQuotaForOrigin', { origin: app.address })

  const archive = new ZipWriter(new Uint8ArrayWriter(), { useWebWorkers: false })
  await archive.add('road.kml', new TextReader('<kml/>'))
  // The entry before this one is harmless, yet it must not stay behind either: the archive is
  // refused as a whole.
  await archive.add('../../../../Common/evil.txt', new TextReader('evil'))
  await add('roads.zip', Buffer.from(await archive.close()))
  await app.says('This archive is damaged or unsafe')

  // Looked at after both refusals, so these two lists cover the photo as well as the archive.
  expect(await app.files.list('Quorvi/User/Customer/ExternalData')).toEqual([])
  expect(await app.files.list('.unfinished')).toEqual([])
})
