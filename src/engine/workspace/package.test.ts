/*
 * Tests that maps written to a package by exportPackage come back through importPackage with their
 * data, symbols, templates, media and animations. The files live in a memory store that is made
 * anew for each test. Packages leave anna's account through one target path and arrive in ben's,
 * where files of the same names may wait; the map, its companion file and its animations have to
 * follow what is renamed there. The last tests cover an export and imports that must be refused
 * without leaving files behind.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { memoryStore } from '@/platform/files/memoryStore'
import { newLayer, newTileLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import type { MapDocument } from '../document/types'
import { animationText, nodesFrom } from '../plot/animation/animationFile'
import { newNode } from '../plot/animation/newNode'
import { exportPackage } from './exportPackage'
import { importPackage } from './importPackage'
import { readSavedMap, readSidecar, writeSavedMap } from './savedMap'

const anna = '/Quorvi/User/anna'
const ben = '/Quorvi/User/ben'
const target = `${anna}/Data/Temp/Out/Out.ovwu`

let files: DeviceFiles
beforeEach(() => {
  files = new DeviceFiles(memoryStore())
})

/** A map with one layer of a file datasource and an online map below it. */
async function mapOf(name: string, alias: string, content: string): Promise<MapDocument> {
  const server = `${anna}/Data/Datasource/${alias}.pqb`
  await files.write(server, content)
  const empty = { ...newMap(name), datasources: [{ alias, server, engineType: 219 }, online] }
  const roads = newLayer(empty, alias, { name: 'Roads', type: 3 })
  return { ...empty, layers: [{ ...roads, caption: 'Streets' }, newTileLayer(empty, 'OSM', 'Standard')] }
}
const times = { startMode: 1, startTime: 0, durationTime: 5 } as const
const online = { alias: 'OSM', server: '', engineType: 228 }

test('a package opens in another account; what clashes is renamed and everything follows', async () => {
  const harbour = await mapOf('Harbour', 'Field', 'anna’s data')
  // The map doesn't name this file; it has to travel because it shares the name of the datasource.
  await files.write(`${anna}/Data/Datasource/Field.pqd`, 'copies')
  await files.write(`${anna}/Data/Template/Survey.xml`, '<t/>')
  await files.write(`${anna}/Data/Symbol/Harbour.sym`, 'posts')
  const sidecar = { Template: 'anna/Data/Template/Survey.xml', Resources: 'anna/Data/Symbol/Harbour' }
  await files.write(`${anna}/Data/Media/pump_1a.jpg`, 'a pump')
  // gone.jpg is asked for but was not written, and the export must get by without it.
  const mediaOf = async () => ['pump_1a.jpg', 'gone.jpg']
  const animations = `${anna}/Data/Animation/Harbour`
  // The node points to its layer by name, which must change along with the alias Field.
  const node = newNode(3, { ...times, name: 'Show', geoId: 7, layerName: 'Roads@Field' })
  await files.write(`${animations}/drill.json`, animationText([node]))
  await exportPackage(files, [{ document: harbour, sidecar, animations }], target, false, mediaOf)

  // As a zip would carry it to another device, which has things of the same names.
  await files.move(`${anna}/Data/Temp/Out`, '/Quorvi/Import')
  // With anna's files gone, whatever ben gets can only come from the package.
  await files.remove(anna)
  const own = { ...newMap('Harbour'), name: 'Harbour' }
  await writeSavedMap(files, ben, own)
  // The name differs from Field.pqb in case alone and still counts as taken, hence Field_1 below.
  await files.write(`${ben}/Data/Datasource/field.pqb`, 'ben’s data')
  await files.write(`${ben}/Data/Template/Survey.xml`, 'ben’s template')

  expect(await importPackage(files, '/Quorvi/Import/Out.ovwu', ben)).toEqual(['Harbour_1'])
  expect(await files.readText(`${ben}/Data/Media/pump_1a.jpg`)).toBe('a pump')
  const drill = await files.readText(`${ben}/Data/Animation/Harbour_1/drill.json`)
  expect(nodesFrom(drill)).toEqual([{ ...node, layerName: 'Roads@Field_1' }])
  const path = `${ben}/Data/Map/Harbour_1.xml`
  const document = await readSavedMap(files, path)
  // The online source has no file that could clash, so its link stays as it was.
  expect(document.datasources).toEqual([
    { alias: 'Field_1', server: `${ben}/Data/Datasource/Field_1.pqb`, engineType: 219 },
    online,
  ])
  expect(document.layers).toMatchObject([
    { name: 'Roads@Field_1', alias: 'Field_1', caption: 'Streets' },
    { name: 'Standard@OSM', alias: 'OSM' },
  ])
  expect(document.layers[0]).toMatchObject({ style: (harbour.layers[0] as { style?: unknown }).style })
  // Ben has a template and a map of these names, so what came is kept as Survey_1 and Harbour_1,
  // and the companion file must point to these.
  expect(await readSidecar(files, path)).toEqual({
    Datasources: [{ Server: 'ben/Data/Datasource/Field_1.pqb', Alias: 'Field_1' }],
    Resources: 'ben/Data/Symbol/Harbour_1',
    Template: 'ben/Data/Template/Survey_1.xml',
    OwnTemplate: true,
  })
  const texts = [
    'Datasource/Field_1.pqb',
    'Datasource/Field_1.pqd',
    'Symbol/Harbour_1.sym',
    'Template/Survey_1.xml',
  ]
  expect(await Promise.all(texts.map((each) => files.readText(`${ben}/Data/${each}`)))).toEqual([
    'anna’s data',
    'copies',
    'posts',
    '<t/>',
  ])
  // What ben had is neither overwritten nor renamed.
  expect(await files.readText(`${ben}/Data/Datasource/field.pqb`)).toBe('ben’s data')
  expect(await readSavedMap(files, `${ben}/Data/Map/Harbour.xml`)).toEqual(own)
})

test('maps of one package that share data still share them', async () => {
  const first = await mapOf('First', 'Field', 'data')
  // Both documents name the same server, so the import must make one copy of that file, not Field
  // and Field_1.
  const maps = [first, { ...first, name: 'Second' }].map((document) => ({ document, sidecar: {} }))
  await exportPackage(files, maps, target, false)
  expect(await importPackage(files, target, ben, 'Copy')).toEqual(['Copy', 'Copy_1'])
  expect((await files.list(`${ben}/Data/Datasource`)).map(({ name }) => name)).toEqual(['Field.pqb'])
})

test('marks that a map brings along leave their alias to those that the account will have', async () => {
  const document = await mapOf('Map', 'Label_ben#', 'photos')
  await exportPackage(files, [{ document, sidecar: {} }], target, false)
  await importPackage(files, target, ben)
  const { datasources } = await readSavedMap(files, `${ben}/Data/Map/Map.xml`)
  // No file of ben's clashes here: the name alone brings the suffix.
  expect(datasources[0].alias).toBe('Label_ben#_1')
})

test.each([
  ['once, where they are as they were', true, 'Label/Label_ben#'],
  ['beside a copy of those that came, where something has changed', false, 'Datasource/Label_ben#_1'],
])('marks come back with a map to whoever made them %s', async (_, isSame, place) => {
  const maps = await Promise.all(['Map', 'Plan'].map((name) => mapOf(name, 'Label_ben#', 'a gate')))
  await exportPackage(
    files,
    maps.map((document) => ({ document, sidecar: {} })),
    target,
    false,
  )
  const own = `${ben}/Data/Label/Label_ben#.pqb`
  await files.write(own, 'a gate and a pump')
  // This tells whether the marks that came are still in ben's own file. It says yes for that file
  // alone, and when their text is the one exported.
  const still = vi.fn(
    async (came: string, present: string) =>
      isSame && present === own && (await files.readText(came)) === 'a gate',
  )
  await importPackage(files, target, ben, undefined, undefined, still)
  // Both maps use the same marks, yet these are compared once for the whole package.
  expect(still).toHaveBeenCalledOnce()
  const { datasources, layers } = await readSavedMap(files, `${ben}/Data/Map/Map.xml`)
  const server = `${ben}/Data/${place}.pqb`
  expect([datasources[0].server, layers[0]]).toEqual([
    server,
    expect.objectContaining({ alias: datasources[0].alias }),
  ])
  // If the marks were found, nothing is copied and ben has no Datasource folder; otherwise a copy
  // lies there.
  expect([await files.exists(server), await files.exists(`${ben}/Data/Datasource`)]).toEqual([true, !isSame])
})

test('data keep their name beside their road network, which knows them by it', async () => {
  const document = await mapOf('Plan', 'Town', 'roads')
  await exportPackage(files, [{ document, sidecar: {} }], target, false)
  // The network file has the name Town without any Town.pqb beside it, and must not push the data
  // to Town_1.
  await files.write(`${ben}/Data/Datasource/Town.onm`, 'ways')
  await importPackage(files, target, ben)
  expect(await files.readText(`${ben}/Data/Datasource/Town.pqb`)).toBe('roads')
})

test('an export never writes over files unless told to', async () => {
  const maps = [{ document: await mapOf('Map', 'Field', 'data'), sidecar: {} }]
  await files.write(`${anna}/Data/Temp/Out/Field.pqb`, 'another’s')
  await expect(exportPackage(files, maps, target, false)).rejects.toThrow('there already')
  // The check comes before the first write: the folder holds the foreign file and nothing of the
  // package.
  expect((await files.listDeep(`${anna}/Data/Temp`)).map(({ name }) => name)).toEqual(['Out', 'Field.pqb'])
  await exportPackage(files, maps, target, true)
  expect(await files.readText(`${anna}/Data/Temp/Out/Field.pqb`)).toBe('data')
})

test('a package that lacks a file, or names one outside, changes nothing in the account', async () => {
  await exportPackage(files, [{ document: await mapOf('Map', 'Field', 'data'), sidecar: {} }], target, false)
  const text = await files.readText(target)
  await files.write(`${ben}/Data/Datasource/Secret.pqb`, 'ben’s')
  // In turn: a file that isn't there, data outside the package, a template outside it, and a text
  // that is cut off.
  const changes = [
    text.replace('Field.pqb', 'Gone.pqb'),
    text.replace('Field.pqb', '../../../../ben/Data/Datasource/Secret.pqb'),
    text.replace('<entry', '<entry template="../../../ben/Data/Datasource/Secret.pqb"'),
    text.slice(0, -20),
  ]
  for (const changed of changes) {
    // If a replacement found nothing to replace, the import would be tested with an intact
    // package; this notices.
    expect(changed).not.toBe(text)
    await files.write(target, changed)
    await expect(importPackage(files, target, ben)).rejects.toThrow()
  }
  // The import has to check the package before it writes into the account: ben's own file is all
  // that may be there.
  expect(
    (await files.listDeep(ben)).filter(({ isDirectory }) => !isDirectory).map(({ name }) => name),
  ).toEqual(['Secret.pqb'])
})
