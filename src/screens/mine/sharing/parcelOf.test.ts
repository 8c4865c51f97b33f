/*
 * Checks what a parcel turns into for the cloud: the name and kind it travels under, the length of
 * that name, and the rejection when an export is refused. The lists are bare objects cast to the
 * full type, and the file service works on a store in memory.
 */
import { expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { longestFileName } from '@/platform/limits'
import type { Channel } from '@/platform/worker/channel'
import type { MyDataList, MyDataRow } from '../list/MyData'
import { parcelOf } from './parcelOf'

// Runs while the module loads, so the service is there before a test has parcelOf look for a free
// file name.
attachFiles({
  service: () => new DeviceFiles(memoryStore(100_000)),
  end: () => {},
} as unknown as Channel)

const rowOf = (name: string) => ({ item: { name }, index: 0 }) as unknown as MyDataRow

// The third column joins file name and data type with a space; undefined means that the cloud has
// no place for it.
test.each([
  ['MAP', 'City.xml', 'City.zip WORKSPACE'],
  ['DATA', 'City.pqb', 'City.zip PQB'],
  ['COLOR_SCHEME', 'City.ocs', 'City.ocs COLORSCHEME'],
  ['SYMBOL', 'City.LSL', 'City.lsl LINESYMBOL'],
  ['SYMBOL', 'City.txt', undefined],
  ['AIMODEL', 'City', undefined],
] as const)('a %s called "%s" goes to the cloud as %s', async (type, name, wanted) => {
  const exportData = vi.fn().mockResolvedValue(true)
  const parcel = parcelOf({ type, exportData } as unknown as MyDataList, [rowOf(name)], 'City', 'zip')
  const sent = await parcel.writeForCloud().catch(() => undefined)
  expect(sent && `${sent.fileName} ${sent.type}`).toBe(wanted)
  // The kind is looked up before anything is written, so a refused one must not have started an
  // export.
  expect(exportData).toHaveBeenCalledTimes(wanted ? 1 : 0)
})

test('under a long name it goes by one that servers and devices take', async () => {
  const list = { type: 'MAP', exportData: async () => true } as unknown as MyDataList
  const { fileName } = await parcelOf(list, [rowOf('City.xml')], '城'.repeat(80), 'zip').writeForCloud()
  expect(fileName).toMatch(/^城.*\.zip$/)
  // The limit counts bytes: each of these characters takes three in UTF-8, so eighty make 240
  // before the ending is added.
  expect(new TextEncoder().encode(fileName).length).toBeLessThanOrEqual(longestFileName)
})

test('what could not be exported is nothing to send', async () => {
  const list = { type: 'MAP', exportData: async () => false } as unknown as MyDataList
  const { write, writeForCloud } = parcelOf(list, [rowOf('City.xml')], 'City', 'zip')
  await expect(write()).rejects.toThrow()
  await expect(writeForCloud()).rejects.toThrow()
})
