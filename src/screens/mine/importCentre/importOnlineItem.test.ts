import { BlobWriter, TextReader, ZipWriter } from '@zip.js/zip.js'
import { beforeEach, expect, test, vi } from 'vitest'
import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { store } from '@/store'
import { importOnlineItem } from './importOnlineItem'

const download = vi.hoisted(() => vi.fn())
vi.mock('@/utils/cloudOf', () => ({ cloudOf: () => ({ download }) }))
const said = vi.hoisted(() => vi.fn())
vi.mock('@/utils/toast', () => ({ Toast: { show: said } }))

const device = new DeviceFiles(memoryStore(1_000_000))
attachFiles({ service: () => device, end: () => {} } as unknown as Channel)

const all = async () =>
  (await files.listDeep('/')).filter(({ isDirectory }) => !isDirectory).map(({ path }) => path)

async function archiveWith(entry: string): Promise<Blob> {
  const writer = new ZipWriter(new BlobWriter())
  await writer.add(entry, new TextReader('evil'))
  return writer.close()
}

const kept = '/Quorvi/User/Customer/Data/Color/own.ocs'
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  said.mockClear()
  await files.write(kept, 'mine')
})

test.each([
  ['...zip', 'a.ocs', "isn't safe"],
  ['.zip', 'a.ocs', "isn't safe"],
  ['../own.ocs', 'a.ocs', "isn't safe"],
  ['town.zip', '../../evil.ocs', 'damaged or unsafe'],
  ['town.zip', 'readme.txt', "can't import anything"],
])('"%s" with "%s" in it changes nothing, and the user hears why', async (fileName, entry, reason) => {
  download.mockImplementation(async (_, path: string) => files.write(path, await archiveWith(entry)))
  await importOnlineItem({ id: '7', fileName, type: 'COLORSCHEME' } as OnlineDataItem)
  expect(said.mock.lastCall?.[0]).toMatch(new RegExp(`Failed to Import\n.*${reason}`))
  expect(await all()).toEqual([kept])
  expect(store.getState().online.down).toEqual([])
})
