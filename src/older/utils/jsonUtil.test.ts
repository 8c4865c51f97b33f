/*
 * Checks which values jsonUtil takes for a record or a list, and that an added map ends up in the
 * kept file.
 */
import { expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { jsonUtil } from './jsonUtil'

test.each([
  ['{}', true],
  ['[1]', true],
  ['5', false],
  ['null', false],
  ['{', false],
  [5, undefined],
])('%s is a record or a list: %s', (text, isOne) => {
  expect(jsonUtil.isJSON(text)).toBe(isOne)
})

test('a map is added to the list that is kept', async () => {
  const device = new DeviceFiles(memoryStore())
  attachFiles({ service: () => device } as unknown as Channel)
  // The new entry is pushed into this very object, which is then written whole; the next line
  // reads it back from the file.
  expect(await jsonUtil.saveMapInfo({ data: [{ maps: [] }] }, 'Harbour', 'Field')).toBe(true)
  expect(await jsonUtil.getMapDatasource()).toEqual([
    { mapName: 'Harbour.xml', PQBName: 'Field', plot: ['TY.plot'] },
  ])
})
