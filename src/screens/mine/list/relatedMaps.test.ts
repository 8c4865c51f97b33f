/*
 * Checks which templates are listed and which maps are reported as using them. The real file
 * helpers run against a store in memory, which the module attaches before the test writes its
 * first file.
 */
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
/**
 * Saves a map as two files: the notes that name its template, and the map itself. An empty form
 * gives notes without a template, as for Bare.
 */
const save = async (map: string, form: string, more = {}) => {
  const notes = { Template: form && `anna/Data/Template/${form}.xml`, ...more }
  await FileTools.writeFile(`${home}/Map/${map}.exp`, JSON.stringify(notes))
  await FileTools.writeFile(`${home}/Map/${map}.xml`, '')
}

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
  // The device died as it was deleted.
  await save('Gone', 'Trees')
  await FileTools.deleteFile(`${home}/Map/Gone.xml`)

  const listed = await DataImportUtils.getLocalData({ userName: 'anna' }, 'TEMPLAE_COLLECTING')
  // The plain Street and Wells are left out because Harbour and Pumps mark them as their own.
  // Street_1 is left out too, although Market's notes carry no such mark. The remaining Street is
  // the one in Collection.
  expect(listed.map(({ name }) => name)).toEqual(['Street', 'Left.xml', 'Trees.xml'])
  const mapsOf = (name: string) => getRelatedMaps('anna', types.template, [{ path: template(name) }])
  // The notes of Gone still name Trees, but its map file was deleted, so only Park counts.
  expect(await mapsOf('Trees')).toEqual(['Park'])
  expect(await mapsOf('Left')).toEqual([])
})
