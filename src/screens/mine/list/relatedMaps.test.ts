import { expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { FileTools } from '@/utils/FileTools'
import { types } from './MyData'
import { getRelatedMaps } from './relatedMaps'

const device = new DeviceFiles(memoryStore(100_000))
attachFiles({ service: () => device, end: () => {} } as unknown as Channel)

const home = '/Quorvi/User/anna/Data'
const template = (name: string) => `${home}/Template/${name}.xml`
const save = (map: string, form: string, more = {}) =>
  FileTools.writeFile(
    `${home}/Map/${map}.exp`,
    JSON.stringify({ Template: form && `anna/Data/Template/${form}.xml`, ...more }),
  )

test('the copy that a map has for itself isn’t listed, and other templates know their maps', async () => {
  for (const name of ['Collection/Street/Street', 'Street', 'Street_1', 'Wells', 'Trees', 'Left'])
    await FileTools.writeFile(template(name), '')
  await FileTools.writeFile(`${home}/Template/Collection/Street/Street.ovwu`, '')
  await save('Harbour', 'Street', { OwnTemplate: true })
  await save('Pumps', 'Wells', { OwnTemplate: true })
  // Saved before maps told what is theirs.
  await save('Market', 'Street_1')
  await save('Park', 'Trees')
  await save('Bare', '')

  const listed = await DataImportUtils.getLocalData({ userName: 'anna' }, 'TEMPLAE_COLLECTING')
  expect(listed.map(({ name }) => name)).toEqual(['Street', 'Left.xml', 'Trees.xml'])
  const mapsOf = (name: string) => getRelatedMaps('anna', types.template, [{ path: template(name) }])
  expect(await mapsOf('Trees')).toEqual(['Park'])
  expect(await mapsOf('Left')).toEqual([])
})
