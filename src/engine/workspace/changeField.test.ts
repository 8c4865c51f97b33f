/*
 * Each test builds a map with two datasets, Wells and Springs, through begin, which leaves it open
 * in a session and saved in an in-memory file store. The test then renames, removes or looks up a
 * field or dataset and compares what the open document and the saved one say afterwards. Both
 * datasets have a DEPTH field, but the changes are aimed at Wells, so the Springs layer shows
 * whether a change reaches too far. The last test does the same with an open and a saved scene.
 */
import { expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { Collector } from '../collect/Collector'
import { plainField } from '../data/plainField'
import { defaultStyle } from '../document/defaultStyle'
import type { MapDocument, VectorLayer } from '../document/types'
import { editorOf } from '../edit/Editor'
import { fieldPath, openTestMap } from '../edit/testMap'
import type { SceneDocument, SceneStage } from '../scene/types'
import { createRoadCollecting } from '../services/roadCollecting'
import { createSceneFileOperations } from '../services/sceneFiles'
import { createSceneSession } from '../session/createSceneSession'
import type { ObjectTheme } from '../theme/types'
import { changeField, removeField } from './changeField'
import { readSavedMap, writeSavedMap } from './savedMap'
import { addScenes, findScene, writeScene } from './sceneShelf'
import { mapsShowing, usesOfField } from './usesOfData'

/**
 * The dataset is part of the reference because DEPTH alone is ambiguous here: Springs in the same
 * file has a field of that name.
 */
const ref = { path: fieldPath, dataset: 'Wells' }
const scheme = { kind: 'distinct', colors: ['#112233'] } as const
const classes = { scheme, items: [] }
const label = { style: defaultStyle(0).text, back: 'none', backColor: null } as const
const graph = { form: 'bar', growth: 'constant', size: 5, greatest: 9, scheme } as const

/** A map, open and saved, whose layers tell of the wells' fields. */
async function begin(looks: { theme?: ObjectTheme; filter?: string }[]) {
  const map = await openTestMap([
    {
      name: 'Wells',
      type: DatasetType.POINT,
      fields: [plainField('DEPTH', FieldType.INT16), plainField('OWNER', FieldType.TEXT)],
      objects: [{ geometry: { type: 'Point', coordinates: [0, 0] }, values: { DEPTH: 7, OWNER: 'Li' } }],
    },
    { name: 'Springs', type: DatasetType.POINT, fields: [plainField('DEPTH', FieldType.INT16)] },
  ])
  const { session } = map
  const [wells, springs] = session.document!.layers as VectorLayer[]
  // Each look becomes its own layer over Wells, numbered from 0, so two looks give Wells#0@Field
  // and Wells#1@Field. Springs comes last with a filter on its own DEPTH, which has to read the
  // same after any change to Wells.
  const layers = [
    ...looks.map((look, place): VectorLayer => ({ ...wells!, ...look, name: `Wells#${place}@Field` })),
    { ...springs!, filter: 'DEPTH = 1' },
  ]
  const datasources = [{ alias: 'Field', server: fieldPath, engineType: 219 }]
  session.replace({ ...session.document!, datasources, layers })
  // A new store for each call keeps the maps and scenes saved by one test out of the lists another
  // test reads.
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  const saved = await writeSavedMap(files, session.account, session.document!)
  // Reduces a document to the theme and filter of each layer in order, so that the comparisons
  // don't depend on names, views or settings.
  const told = ({ layers }: MapDocument) =>
    (layers as VectorLayer[]).map(({ theme, filter }) => (theme ? { theme, filter } : { filter }))
  return {
    ...{ map, session, files },
    /** What both maps say now. */
    both: async () => [told(session.document!), told(await readSavedMap(files, saved))],
  }
}

test('open and saved maps, undo and what was deleted know a field by its new name', async () => {
  // The field stands in a different spot in each look: as the theme's own field, as the label's
  // field, and second in a list. The last filter has 'depth' as quoted text, which is a value and
  // must survive the renaming.
  const looks = (field: string, other: string, filter: string) => [
    { theme: { kind: 'uniqueLabel', field, classes, label: { ...label, field: other } } as const, filter },
    { theme: { kind: 'label', label: { ...label, field } } as const, filter: '' },
    { theme: { kind: 'graph', fields: [other, field], ...graph } as const, filter: "OWNER <> 'depth'" },
  ]
  const { map, session, files, both } = await begin(looks('Depth', 'OWNER', 'DEPTH > 5'))
  session.change((document) => ({ ...document, settings: { ...document.settings, overlap: true } }))
  // An edit is left in the history before the renaming. The deleted object has its value under
  // DEPTH, and undo has to bring it back into a dataset that no longer has that field.
  await editorOf(session).remove('Wells#0@Field', [1])
  // From here the session counts as unmodified, so the later check on modified can tell whether
  // the renaming itself marked the map as changed.
  session.markSaved('/Map.xml')

  // The name is given as depth, the dataset has DEPTH and the themes say Depth: changeField looks
  // up the dataset's spelling first, and references must be found whatever their case.
  await changeField(session, files, ref, 'depth', { name: 'Metres', caption: 'Metres', required: false })
  // In a filter the new name comes out in double quotes, so DEPTH > 5 turns into "Metres" > 5,
  // while themes take the bare name.
  const after = [...looks('Metres', 'OWNER', '"Metres" > 5'), { filter: 'DEPTH = 1' }]
  expect(await both()).toEqual([after, after])
  expect(session.modified).toBe(false)
  // Two steps are taken back, the deletion and the overlap setting. The renaming is no step of its
  // own, so the layers still say Metres and the restored object has its 7 under that name.
  await session.history.undo()
  await session.history.undo()
  expect((await both())[0]).toEqual(after)
  expect(await map.objects('Wells')).toMatchObject([{ values: { Metres: 7, OWNER: 'Li' } }])
})

test('a layer whose field has gone keeps its theme, and no condition hides its objects for ever', async () => {
  const theme: ObjectTheme = { kind: 'unique', field: 'DEPTH', classes }
  const { session, files, both } = await begin([{ theme, filter: 'depth > 5' }, { filter: "OWNER = 'Li'" }])
  await removeField(session, files, ref, 'DEPTH')
  // The theme still names the missing field, but the filter that used it is emptied as a whole.
  // Filters on OWNER and on the DEPTH of Springs stay.
  const after = [{ theme, filter: '' }, { filter: "OWNER = 'Li'" }, { filter: 'DEPTH = 1' }]
  expect(await both()).toEqual([after, after])
})

test('whoever deletes a dataset or a field is told what saved maps and the open one do with it', async () => {
  const theme: ObjectTheme = {
    kind: 'uniqueLabel',
    field: 'OWNER',
    classes,
    label: { ...label, field: 'DEPTH' },
  }
  const { session, files } = await begin([{ theme, filter: "depth > 5 and OWNER = 'Li'" }, {}])
  // The open map now differs from the saved one in name and lacks Wells#0@Field, so each answer
  // shows which of the two maps it came from.
  session.change((document) => ({ ...document, name: 'Harbour', layers: document.layers.slice(1) }))
  const uses = async (field: string) =>
    (await usesOfField(session, files, ref, field)).map(({ map, layer, as }) => [map, layer.name, as])
  // One layer can be listed more than once, here for its label and for its filter. The theme's
  // main field is OWNER and adds no entry for DEPTH.
  const saved = ['label', 'filter'].map((as) => ['Field', 'Wells#0@Field', as])
  expect(await uses('Depth')).toEqual(saved)
  expect(await uses('NOTE')).toEqual([])
  session.change(
    (document) =>
      ({
        ...document,
        layers: document.layers.map((layer) => ({
          ...layer,
          theme: { kind: 'graph', fields: ['DEPTH'], ...graph },
        })),
      }) as MapDocument,
  )
  // Springs got the same graph theme but isn't listed, since its DEPTH belongs to another dataset.
  // Uses in the open map come before those in saved ones.
  expect(await uses('DEPTH')).toEqual([['Harbour', 'Wells#1@Field', 'theme'], ...saved])
  expect(await mapsShowing(session, files, fieldPath, ['Wells'])).toEqual(['Harbour', 'Field'])
  session.replace(null)
  // With no map open the saved ones still count, and one shown dataset of those asked for is
  // enough: Springs is there, Lakes isn't.
  expect(await mapsShowing(session, files, fieldPath, ['Springs', 'Lakes'])).toEqual(['Field'])
  expect(await mapsShowing(session, files, fieldPath, ['Lakes'])).toEqual([])
})

test('open and saved scenes know a dataset and the heights of its houses by their new names', async () => {
  const { session, files } = await begin([])
  const scene = createSceneSession()
  const { openScence } = createSceneFileOperations(session, scene, files)
  const houses = (dataset: string, height: string): SceneDocument => ({
    ...{ name: 'Quay', camera: { x: 0, y: 0, z: 0, heading: 0, pitch: 0 }, base: 0, marks: [], routes: [] },
    layers: [
      {
        ...{ kind: 'regions', name: 'Houses', visible: true, selectable: true, color: '#112233' },
        ...{ height, floorHeight: 3, source: { data: { path: fieldPath, dataset } } },
      },
    ],
  })
  // The scene is first shelved without layers, because writeScene needs the workspace that
  // findScene answers for it. The houses are written into that afterwards.
  await addScenes(files, [{ ...houses('', ''), layers: [] }], session.account, 'Quay.oxwu')
  const saved = async () => (await findScene(files, session.account, 'Quay'))!
  await writeScene(files, (await saved()).workspace, houses('Wells', 'depth'))
  scene.setStage({ built: async () => {} } as SceneStage)
  await openScence('Quay')

  // The field goes first, while ref still names the dataset Wells; after the next step that name
  // is gone.
  await changeField(session, files, ref, 'DEPTH', { name: 'Floors', caption: '', required: false })
  const collector = new Collector(session, { position: {} as never, files })
  const dataset = { datasourceName: 'Field', datasetName: 'Wells' }
  await createRoadCollecting(session, collector, files).modifyDatasetName({
    ...dataset,
    newDatasetName: 'Houses',
  })
  // Both renamings must have added up in the open scene and in the saved one: Wells with depth has
  // become Houses with Floors.
  expect([scene.document, (await saved()).document]).toEqual(Array(2).fill(houses('Houses', 'Floors')))
  expect(scene.modified).toBe(false)
})
