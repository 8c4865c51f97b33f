/*
 * Runs imports from the account's cloud against a file store in memory. The cloud and the toast
 * are replaced by mocks and engine services by fakes, while the path from download through
 * unpacking to the account's folders is the real code. A test usually has `download` write a file
 * to the path it is handed, starts the import, and then looks at the files left and at the
 * messages in `said`. The tests share one device and one app store, so what one leaves behind is
 * there for the next.
 */
import { BlobWriter, TextReader, ZipWriter } from '@zip.js/zip.js'
import { beforeEach, expect, test, vi } from 'vitest'
import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { type HttpAnswer, http } from '@/platform/http'
import { network } from '@/platform/network'
import type { Channel } from '@/platform/worker/channel'
import { setUsers, store } from '@/store'
import { addListenOfPublish } from './addListenOfPublish'
import { downFileAction } from './downFileAction'
import { importOnlineItem } from './importOnlineItem'
import { _constructCacheSectionData, _constructUserSectionData } from './sections'
import { getOnlineData } from './useOnlineData'

/**
 * `vi.mock` is moved above the imports, so the functions its factories use have to be hoisted as
 * well.
 */
const [download, datas] = vi.hoisted(() => [vi.fn(), vi.fn()])
// There is a cloud for whichever user is asked about, so the tests that log nobody in get past the
// `if (!cloud) return` of `onlineImport`.
vi.mock('@/utils/cloudOf', () => ({ cloudOf: () => ({ download, datas, address: 'http://cloud/web' }) }))
const said = vi.hoisted(() => vi.fn())
vi.mock('@/utils/toast', () => ({ Toast: { show: said, DURATION: {} } }))

const device = new DeviceFiles(memoryStore(1_000_000))
// A channel without a worker: whatever service is asked for, it is `device` that answers, in the
// same thread.
attachFiles({ service: () => device, end: () => {} } as unknown as Channel)

/**
 * Paths of files only, so an empty folder that stays behind doesn't count.
 */
const all = async () =>
  (await files.listDeep('/')).filter(({ isDirectory }) => !isDirectory).map(({ path }) => path)

/**
 * Each entry holds the same few letters. What the tests vary is the names, which may lead out of
 * the folder that the archive is unpacked into.
 */
async function archiveWith(...entries: string[]): Promise<Blob> {
  const writer = new ZipWriter(new BlobWriter())
  for (const entry of entries) await writer.add(entry, new TextReader('evil'))
  return writer.close()
}

/**
 * Stands for what the user already had. It is written anew before each test, and one case below
 * asks for a download with the same file name.
 */
const kept = '/Quorvi/User/Customer/Data/Color/own.ocs'
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  said.mockClear()
  await files.write(kept, 'mine')
})

// The first three fail by the name of the download, the last two by what is inside. Unpacked into
// `<folder>/content`, `../../evil.ocs` would land beside the import's own folder; `readme.txt`
// unpacks, but nothing in it can be imported.
test.each([
  ['...zip', 'a.ocs', "isn't safe"],
  ['.zip', 'a.ocs', "isn't safe"],
  ['../own.ocs', 'a.ocs', "isn't safe"],
  ['town.zip', '../../evil.ocs', 'damaged or unsafe'],
  ['town.zip', 'readme.txt', "can't import anything"],
])('"%s" with "%s" in it changes nothing, and the user hears why', async (fileName, entry, reason) => {
  download.mockImplementation(async (_, path: string) => files.write(path, await archiveWith(entry)))
  await importOnlineItem({ id: '7', fileName, type: 'COLORSCHEME' } as OnlineDataItem)
  // The dot doesn't match a line break, so the reason has to stand in the line right below the
  // heading.
  expect(said.mock.lastCall?.[0]).toMatch(new RegExp(`Failed to Import\n.*${reason}`))
  // The import's own folder has to be gone as well, not only the account's data unchanged.
  expect(await all()).toEqual([kept])
  expect(store.getState().online.down).toEqual([])
})

test('a datasource without an archive around it comes in', async () => {
  fakeService('ODatasource', { getDatasetsByExternalDatasource: () => [] })
  download.mockImplementation((_, path: string) => files.write(path, 'wells'))
  // `PQB` has no importer of its own and the name doesn't end in `zip`, so `importAll` searches
  // the folder of the download itself.
  await importOnlineItem({ id: '9', fileName: '井戸.pqb', type: 'PQB' } as OnlineDataItem)
  const come = '/Quorvi/User/Customer/Data/Datasource/井戸.pqb'
  expect(await files.readText(come)).toBe('wells')
  // The next test compares the whole content of this folder.
  await files.remove(come)
})

test('an archive that stays among the external data gives one datasource of each folder', async () => {
  fakeService('ODatasource', { getDatasetsByExternalDatasource: () => [] })
  // Two folders with datasources: `north` has two of them, `south` has one and a colour scheme.
  const content = await archiveWith('north/a.pqb', 'north/b.pqb', 'south/c.pqb', 'south/d.ocs')
  download.mockImplementation(async (_, path: string) => files.write(path, content))
  await downFileAction({ id: '8', fileName: 'town' } as OnlineDataItem)
  expect(said.mock.calls.map(([text]) => text)).toEqual(['Imported Successfully', 'Imported Successfully'])
  const names = async (folder: string) =>
    (await files.list(`/Quorvi/User/Customer/${folder}`)).map(({ name }) => name)
  // One from each folder: `b.pqb` isn't imported beside `a.pqb`, yet it stays in the external
  // data.
  expect(await names('Data/Datasource')).toEqual(['a.pqb', 'c.pqb'])
  expect(await names('ExternalData/town/north')).toEqual(['a.pqb', 'b.pqb'])
  // Importing uses nothing up: all four files are still offered afterwards.
  const left = await _constructUserSectionData('Customer')
  expect(left.map(({ fileName }) => fileName)).toEqual(['a.pqb', 'b.pqb', 'c.pqb', 'd.ocs'])
  expect(await _constructCacheSectionData('EN')).toEqual([])
})

test.each([
  ['PUBLISHED', true, ['Published Successfully']],
  ['PUBLISH_FAILED', false, ['Failed to Publish']],
  ['PUBLISHING', undefined, []],
])('whoever waits for a service hears of %s', async (serviceStatus, outcome, texts) => {
  // One `Response` answers every call, and its body can be read only once.
  const send = vi.spyOn(http, 'send').mockResolvedValue(Response.json({ serviceStatus }) as HttpAnswer)
  expect(await addListenOfPublish('7')).toBe(outcome)
  expect(send.mock.lastCall?.[0]).toBe('http://cloud/web/datas/7.json')
  expect(said.mock.calls.map(([text]) => text)).toEqual(texts)
})

test('a page of the cloud is read without the list of friends, and empty when it can’t be', async () => {
  const content = [
    { id: 7, fileName: 'friend.list.zip' },
    { id: 8, fileName: 'town.zip' },
  ]
  // The first call of `page` gets the list, the second one fails.
  datas.mockResolvedValueOnce(JSON.stringify({ total: 2, content })).mockRejectedValueOnce(new Error('away'))
  vi.spyOn(network, 'isReachable').mockReturnValue(false)
  const totals: number[] = []
  const page = () => getOnlineData({}, 1, 100, (total) => totals.push(total))
  expect(await page()).toEqual([{ id: '8', fileName: 'town.zip' }])
  expect(await page()).toEqual([])
  // The total is the cloud's own and still counts the friends: 2, though one item is shown. The
  // failed call reports none.
  expect(totals).toEqual([2])
  expect(said).toHaveBeenCalledWith('Network Error')
})

test.each([
  ['town.zip', importOnlineItem],
  ['town', downFileAction],
])('"%s" goes to nobody who logs in while it comes', async (fileName, bring) => {
  const logIn = (userName: string) =>
    store.dispatch(setUsers([{ userType: 'common_user', userName, userId: userName }]))
  const calls = fakeService('OPlot', { importPlotLibData: () => true })
  const content = await archiveWith('Plotting/signs/a.plot')
  // The other user logs in after the file is written but before the download is over, so the fetch
  // itself succeeds and only the check before the import can stop it.
  download.mockImplementation(async (_, path: string) => {
    await files.write(path, content)
    await logIn('flo')
  })
  await logIn('ann')
  await bring({ id: '9', fileName } as OnlineDataItem)
  // The fake service records its calls; none means that the plot library never reached the engine.
  expect(calls).toEqual([])
  expect(said.mock.lastCall?.[0]).toBe('Failed to Import')
})
