/*
 * Tests fetching end to end on a file system in memory: the download and the toast are replaced,
 * while unpacking, placing and the store are real. Each test decides what the server delivers,
 * calls fetchPublicItem, and then compares the files that lie there and the last message. A file
 * of the user's own is laid out before each test, to show that nothing replaces it.
 */
import { BlobWriter, TextReader, ZipWriter } from '@zip.js/zip.js'
import { beforeEach, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { downloadTo } from '@/platform/files/downloadTo'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { store } from '@/store'
import { fetchPublicItem, isFetched } from './fetchPublicItem'

/**
 * Hoisted because vi.mock is moved above the imports, and its factory could not reach an ordinary
 * constant yet.
 */
const download = vi.hoisted(() => vi.fn())
vi.mock('@/bridge/EngineBridge', async (original) => ({
  ...(await original<object>()),
  // Only the server is replaced; the bridge's other exports stay real for the modules that import
  // them.
  contentServer: () => ({ download }),
}))
const said = vi.hoisted(() => vi.fn())
vi.mock('@/utils/toast', () => ({ Toast: { show: said } }))

const device = new DeviceFiles(memoryStore(1_000_000))
// Gives files a channel with just these two members, so that its calls end at the device in
// memory.
attachFiles({ service: () => device, end: () => {} } as unknown as Channel)

const inbox = '/Quorvi/User/Customer/ExternalData'
/**
 * Lists files without their folders, as paths relative to the given one. An empty folder left
 * behind would not show.
 */
const all = async (folder: string) =>
  (await files.listDeep(folder))
    .filter(({ isDirectory }) => !isDirectory)
    .map(({ path }) => path.slice(folder.length))

async function archiveWith(...entries: string[]): Promise<Blob> {
  const writer = new ZipWriter(new BlobWriter())
  // Each entry contains its own name, so ann.shp is 7 bytes long; names and sizes are what placing
  // compares.
  for (const entry of entries) await writer.add(entry, new TextReader(entry))
  return writer.close()
}
/**
 * Ignores the id and writes the content to whatever path the code asks for, as a real download
 * would.
 */
const server = (content: Blob) =>
  download.mockImplementation((_id, path: string) => files.write(path, content))

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  said.mockClear()
  download.mockClear()
  await files.remove('/Quorvi')
  // Occupies the name "roads", so an archive roads.zip has to be placed under another one.
  await files.write(`${inbox}/roads/own.shp`, 'mine')
})

// The first three have bad file names, the fourth an entry that climbs out of its folder, and the
// last a name without an ending.
test.each([
  ['...zip', 'a.ocs', "isn't safe"],
  ['.zip', 'a.ocs', "isn't safe"],
  ['../roads/own.shp', 'a.ocs', "isn't safe"],
  ['roads.zip', '../../evil.ocs', 'damaged or unsafe'],
  ['roads', 'a.ocs', "can't import anything"],
])('"%s" with "%s" in it changes nothing, and the user hears why', async (fileName, entry, reason) => {
  server(await archiveWith(entry))
  await fetchPublicItem('/web', { id: '7', fileName })
  expect(said.mock.lastCall?.[0]).toMatch(new RegExp(`Failed to Download\n.*${reason}`))
  // Lists the whole user folder, so a leftover download or note in the account's temporary folder
  // would fail this as well.
  expect(await all('/Quorvi/User')).toEqual(['/Customer/ExternalData/roads/own.shp'])
  // An entry left here would make the row look as if it were still loading.
  expect(store.getState().online.down).toEqual([])
})

test('a damaged file can be fetched again; files of one name never take the place of each other', async () => {
  const [anns, bos] = [
    { id: '1', fileName: 'roads.zip' },
    { id: '2', fileName: 'roads.zip' },
  ]
  // Unpacking this fails, which removes the item's folder with the file in it; otherwise the next
  // call would find the bad file and skip the download.
  server(new Blob(['no archive']))
  await fetchPublicItem('/web', anns)
  expect(await isFetched(anns)).toBe(false)

  server(await archiveWith('ann.shp'))
  await fetchPublicItem('/web', anns)
  expect(await isFetched(anns)).toBe(true)
  // Same file name but another id, so Ann's note does not count for Bo.
  expect(await isFetched(bos)).toBe(false)
  server(await archiveWith('bo.shp'))
  await fetchPublicItem('/web', bos)
  expect(await all(inbox)).toEqual(['/roads/own.shp', '/roads_1/ann.shp', '/roads_2/bo.shp'])

  // The second tap brings back what was removed meanwhile, without the network.
  await files.remove(`${inbox}/roads_1`)
  // Forgets the calls so far but keeps the implementation, so the check at the end covers just the
  // fetches after this line.
  download.mockClear()
  await fetchPublicItem('/web', anns)
  expect(await all(inbox)).toEqual(['/roads/own.shp', '/roads_1/ann.shp', '/roads_2/bo.shp'])
  // Now roads_1 is present with the same names and sizes, so nothing is moved and no further copy
  // appears.
  await fetchPublicItem('/web', anns)
  expect(await all(inbox)).toHaveLength(3)
  expect(download).not.toHaveBeenCalled()

  // What the user has put there since, under the same name, is nobody else's.
  await files.remove(`${inbox}/roads_1`)
  await files.write(`${inbox}/roads_1/mine.shp`, 'mine')
  await fetchPublicItem('/web', anns)
  // The note still says roads_1, but mine.shp of 4 bytes is not ann.shp of 7. A free name is
  // sought instead, and with _1 and _2 taken that is roads_3.
  expect(await all(inbox)).toEqual([
    ...['/roads/own.shp', '/roads_1/mine.shp'],
    ...['/roads_2/bo.shp', '/roads_3/ann.shp'],
  ])
})

test('a plot library lies where imports look for it, once', async () => {
  const item = { id: '3', fileName: 'signs.zip' }
  await files.write(`${inbox}/Plotting/Fire/own.plot`, 'mine')
  server(await archiveWith('Plotting/Fire/Symbol/a.plot', 'Plotting/Flood/Symbol/b.plot', 'map.kml'))
  // The second round compares each part with the line of the note at the same position and finds
  // all three in place.
  for (const _ of ['at first', 'again']) await fetchPublicItem('/web', item)
  // Fire was taken and becomes Fire_1, while Flood was free. What is left of the archive beside
  // the libraries goes into a folder named after it.
  expect(await all(inbox)).toEqual([
    ...['/Plotting/Fire/own.plot', '/Plotting/Fire_1/Symbol/a.plot', '/Plotting/Flood/Symbol/b.plot'],
    ...['/roads/own.shp', '/signs/map.kml'],
  ])
})

test('whoever comes after it was taken back hears that', async () => {
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(null, { status: 404 }))
  // Uses the real downloadTo, so the error made from the 404 is the one that picks the message
  // below.
  download.mockImplementation((_id, path: string) => downloadTo(path, 'https://quorvi.example/7', () => {}))
  await fetchPublicItem('/web', { id: '7', fileName: 'roads.zip' })
  expect(said.mock.lastCall?.[0]).toBe("Failed to Download\nThis isn't there any more, or it isn't public.")
})
