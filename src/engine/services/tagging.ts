import { safeName } from '@/platform/files/safeName'
import { DatasetType } from '../codes/DatasetType'
import type { Feature } from '../data/types'
import { layerRecord } from '../document/layerRecord'
import { allLayers, type PlacedLayer } from '../document/layerTree'
import { editLayer, refuseNew } from '../edit/EditLayer'
import { editorOf } from '../edit/Editor'
import { drawnLook } from '../edit/looks'
import { transformer, unknownSystem, wgs84 } from '../geometry/crs'
import { isLocalPlane, isOnEarth } from '../geometry/localPlane'
import type { Session } from '../session'
import type { ScreenPoint } from '../view/types'
import { fileDatasets } from '../workspace/openDatasource'
import { showMarks } from '../workspace/showMarks'
import { searchedPlace } from './display'
import { createMarkStyleOperations } from './markStyles'

/** New marks go there, unless somebody chooses others. */
export const isDefault = /^Default_Tagging(_\d+)?$/
const searchResults = 'search results'

const datasetOf = (layer: PlacedLayer['layer']) => (layer.kind === 'vector' ? layer.dataset : '')

export interface SearchResult {
  pointName: string
  /** Longitude and latitude. */
  x: number
  y: number
}

/**
 * The user's own marks: points, lines, regions and texts, each with a look of its own, in a datasource that
 * belongs to the account and is shown on every map.
 */
export function createTaggingOperations(session: Session) {
  const editor = editorOf(session)
  const { data } = session
  const aliasOf = (user: string) => `Label_${user}#`
  /** The user's datasource, made when it is missing. */
  const open = async (user: string) => {
    const alias = aliasOf(user)
    const path = `${session.account}/Data/Label/${safeName(`${alias}.pqb`)}`
    if (!session.path(alias)) {
      await data.createDatasource(path, 'Label').catch((error: Error) => {
        if (error.name !== 'Exists') throw error
      })
      await session.openDatasource(alias, path)
    }
    return { alias, path, datasets: (await data.datasource(path)).datasets }
  }
  /** Marks on a plan that nobody has placed lie on its own plane; no other map knows where that is. */
  const isPlan = () => session.document !== null && isLocalPlane(session.document.crs)
  /** Datasets of marks that the open map can take. */
  const fitting = async (user: string) => {
    const { datasets } = await open(user)
    const isShown = (name: string) => layersOf(user).some(({ layer }) => datasetOf(layer) === name)
    return datasets.filter(({ name, crs }) => isOnEarth(crs) !== isPlan() && (isShown(name) || !isPlan()))
  }
  const layersOf = (user: string): PlacedLayer[] =>
    allLayers(session.document?.layers ?? []).filter(
      ({ layer }) => layer.kind === 'vector' && layer.alias === aliasOf(user),
    )
  /** Writes an object where the screen was touched. */
  const addAt = async (
    alias: string,
    dataset: string,
    { x, y }: ScreenPoint,
    what: Pick<Feature, 'values' | 'text'>,
  ): Promise<boolean> => {
    const { view } = session
    const placed = allLayers(session.document?.layers ?? []).find(
      ({ layer }) => layer.kind === 'vector' && layer.alias === alias && layer.dataset === dataset,
    )
    if (!placed || !view) throw new Error(`The map doesn't show "${dataset}"`)
    const layer = await editLayer(session, placed.path)
    refuseNew(session, layer)
    const coordinates = layer.toData(view.toMap({ x, y }))
    await editor.add(placed.path, { ...what, geometry: { type: 'Point', coordinates } })
    return true
  }

  return {
    async hasDefaultTagging(user: string): Promise<boolean> {
      return (await fitting(user)).some(({ name }) => isDefault.test(name))
    },
    /** A name that is taken gets a number. `kind` is "normal" for marks, "tour" for the stops of a tour. */
    async newTaggingDataset(name: string, user: string, addToMap = true, kind = 'normal') {
      const { alias, path, datasets } = await open(user)
      const taken = new Set(datasets.map((dataset) => dataset.name.toLowerCase()))
      let datasetName = name
      for (let number = 1; taken.has(datasetName.toLowerCase()); number++) datasetName = `${name}_${number}`
      const crs = isPlan() ? unknownSystem : wgs84
      const spec = { name: datasetName, type: DatasetType.CAD, crs, description: kind }
      await data.createDataset(path, spec)
      const layerName = addToMap ? showMarks(session, alias, path, datasetName) : `${datasetName}@${alias}`
      if (addToMap) editor.target = layerName
      return { datasetName, layerName }
    },
    /** Shows all of the user's marks on the open map. */
    async openTaggingDataset(user: string): Promise<boolean> {
      if (!session.document) return false
      const { alias, path } = await open(user)
      for (const { name, type } of await fitting(user))
        if (type === DatasetType.CAD) showMarks(session, alias, path, name)
      return true
    },
    /** The layer that takes new marks; nothing while the map has none. */
    async getCurrentTaggingLayer(user: string) {
      const taking = (await fitting(user)).map(({ name }) => name)
      const layers = layersOf(user).filter(({ layer }) => taking.includes(datasetOf(layer)))
      const isNamed = ({ layer, path }: PlacedLayer) =>
        [path, layer.name, datasetOf(layer)].includes(editor.target)
      const current =
        layers.find(isNamed) ?? layers.find(({ layer }) => isDefault.test(datasetOf(layer))) ?? layers[0]
      return current && layerRecord(current)
    },
    getTaggingLayers: async (user: string) => layersOf(user).map(layerRecord),
    getTaggingLayerCount: async (user: string) => layersOf(user).length,
    /** New marks go there. Takes the name of a dataset or, where two have the same, that of a layer. */
    async setTaggingGrid(dataset: string, _user: string): Promise<boolean> {
      editor.target = dataset
      return true
    },
    getZOVNameOfLabel: async (path: string) =>
      (await fileDatasets(session, path)).map(({ name, type }) => ({
        name,
        datasetName: name,
        datasetType: type,
      })),
    /** What is drawn next looks like a mark. */
    async setLabelColor(): Promise<boolean> {
      session.view?.set({ draft: drawnLook })
      return true
    },

    /** Writes a text where the screen was touched. */
    addTextRecordset: async (alias: string, dataset: string, text: string, x: number, y: number) =>
      text !== '' && addAt(alias, dataset, { x, y }, { text, values: {} }),
    /** Writes a point where the screen was touched, with these values in its fields. */
    addRecordset: (alias: string, dataset: string, values: Feature['values'], x: number, y: number) =>
      addAt(alias, dataset, { x, y }, { values }),

    ...createMarkStyleOperations(session),

    /** `press` gets the place of the result in the list. */
    async addCallouts(results: readonly SearchResult[], press?: (index: number) => void): Promise<boolean> {
      const way = session.document && transformer(wgs84, session.document.crs)
      const callouts = results.map(({ x, y, pointName }, index) => {
        const place = [Number(x), Number(y)]
        return { place: way?.(place) ?? place, title: pointName, press: () => press?.(index) }
      })
      session.view?.setCallouts(searchResults, callouts)
      return true
    },
    async removeAllCallout(): Promise<boolean> {
      session.view?.setCallouts(searchResults, [])
      return true
    },
    async removePOICallout(): Promise<boolean> {
      session.view?.setOverlay(searchedPlace, [])
      return true
    },
  }
}
