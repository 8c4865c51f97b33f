import type { FileService } from '@/platform/files/files'
import { Action } from '../codes/Action'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { OVCollectorType } from '../codes/OVCollectorType'
import type { Collector } from '../collect/Collector'
import { DataError } from '../data/DataError'
import { plainField } from '../data/plainField'
import type { DatasetRef } from '../data/types'
import { layersShowing, withoutDataset } from '../document/layersShowing'
import { changeLayer, withProperties } from '../document/layerTree'
import type { MapLayer } from '../document/types'
import { editorOf } from '../edit/Editor'
import { sameSystem } from '../geometry/crs'
import { indoor } from '../roads/building'
import { floorsOf } from '../roads/Floors'
import { ownRoads } from '../roads/ownRoads'
import { roadName } from '../roads/roadName'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import { changeMapsWherePossible } from '../workspace/changeMaps'
import { giveName } from '../workspace/newNames'
import { removeDataset } from '../workspace/removeDataset'
import { shownLayer } from '../workspace/shownLayer'

/** A dataset of lines that takes roads. */
export interface RoadDataset {
  datasourceName: string
  datasetName: string
}

/** One that is taken into another; the picked field holds the names of its roads. */
export interface MergedDataset extends RoadDataset {
  selectedFieldInfo?: string
}

const { LINE_GPS_PATH, LINE_GPS_POINT } = OVCollectorType

/** Roads collected by position and by finger into one dataset of lines, and what becomes of such datasets. */
export function createRoadCollecting(session: Session, collector: Collector, files: FileService) {
  const { data } = session
  const editor = editorOf(session)

  const refOf = ({ datasourceName, datasetName }: RoadDataset): Promise<DatasetRef> =>
    openedDataset(session, datasourceName, datasetName)

  /** What is drawn and walked goes into this layer from now on, and fingers select nothing else. */
  const collectInto = async (path: string): Promise<void> => {
    await collector.carryOver()
    const open = { visible: true, editable: true, selectable: true }
    const opened = (layer: MapLayer) => (layer.kind === 'vector' ? withProperties(layer, open) : layer)
    session.change((document) => changeLayer(document, path, opened), { silent: true })
    editor.onlyLayer = path
  }

  const intoOwnDataset = async (title = ''): Promise<RoadDataset> => {
    const layer = await collector.setTarget({
      datasourceName: ownRoads + session.account.slice(session.account.lastIndexOf('/') + 1),
      datasetName: 'Roads',
      datasetType: DatasetType.LINE,
      fields: [plainField(roadName, FieldType.WTEXT)],
      style: '{}',
    })
    if (layer.layer.kind !== 'vector') throw new DataError('WrongKind', 'Roads are lines')
    await collectInto(layer.path)
    const { alias, dataset, caption } = layer.layer
    if (title && caption === `${dataset}@${alias}`)
      session.change(
        (document) => changeLayer(document, layer.path, (each) => withProperties(each, { caption: title })),
        { silent: true },
      )
    return { datasourceName: alias, datasetName: dataset }
  }

  const end = async (): Promise<boolean> => {
    collector.stop()
    await editor.setAction(Action.PAN)
    editor.onlyLayer = ''
    editor.values = {}
    // What is on its way into a layer still needs it.
    await editor.hasUnsaved()
    collector.giveBackLayers()
    return true
  }

  const take = async (mode: number): Promise<boolean> => {
    await collector.start(mode)
    return collector.addPosition()
  }

  return {
    /**
     * The dataset that takes roads when nobody has chosen another one. It is made, and shown under a title that people
     * understand, where it is missing.
     */
    createDefaultDataset: intoOwnDataset,
    async setCurrentDataset({ datasourceName, datasetName }: RoadDataset): Promise<boolean> {
      const { path } = await refOf({ datasourceName, datasetName })
      const layer = await shownLayer(session, { path, alias: datasourceName, dataset: datasetName })
      await collector.setTarget({ layerPath: layer.path })
      await collectInto(layer.path)
      return true
    },

    /** Adds the device's position to the road. Rejects with "inexact" where it is too rough to be taken unasked. */
    startGpsIncrement: () => take(LINE_GPS_POINT),
    undoIncrement: () => collector.undo(),
    redoIncrement: () => collector.redo(),
    async clearIncrementPoints(): Promise<boolean> {
      await collector.cancel()
      return true
    },
    /** False when there is no line yet. */
    submitIncrement: () => collector.submit(),
    /** What was walked and not stored stays on the device, to be taken up again. */
    cancelIncrement: (_dataset?: Partial<RoadDataset>) => end(),

    async getLineDataset(): Promise<RoadDataset[]> {
      const found = [...session.datasources].map(async ([datasourceName, path]) => {
        const { datasets } = await data.datasource(path)
        const lines = datasets.filter(({ type, readOnly }) => type === DatasetType.LINE && !readOnly)
        return lines.map(({ name }) => ({ datasourceName, datasetName: name }))
      })
      return (await Promise.all(found)).flat()
    },
    /** Refused when the name is taken. All maps and scenes of the account go on showing it. */
    async modifyDatasetName(dataset: RoadDataset & { newDatasetName: string }): Promise<boolean> {
      const { newDatasetName: name } = dataset
      const ref = await refOf(dataset)
      const move = { from: ref, to: { dataset: name } }
      await giveName(session, files, { move }, () => data.renameDataset(ref, name))
      session.dataChanged(ref.path, name)
      return true
    },
    /** No map of the account goes on showing it. */
    async deleteDatasetAndLayer(dataset: RoadDataset): Promise<boolean> {
      const ref = await refOf(dataset)
      await removeDataset(session, files, ref)
      await changeMapsWherePossible(session, files, (document) => withoutDataset(document, ref))
      return true
    },
    /** Takes datasets into another one, all or none. Answers the names of those that lie in another system. */
    async mergeDataset(into: RoadDataset, datasets: readonly MergedDataset[]): Promise<true | string[]> {
      const target = await refOf(into)
      const { crs } = await data.dataset(target)
      const sources = await Promise.all(datasets.map(refOf))
      const systems = await Promise.all(sources.map((source) => data.dataset(source)))
      const refused = systems.filter((source) => !sameSystem(source.crs, crs)).map(({ name }) => name)
      if (refused.length > 0) return refused
      await data.appendDatasets(
        target,
        sources.map((source, place) => ({
          ...source,
          fields: { [roadName]: datasets[place].selectedFieldInfo ?? roadName },
        })),
      )
      session.dataChanged(target.path, target.dataset)
      return true
    },

    /** What is drawn and walked becomes ways on the shown floor of a building. False where none is in view. */
    async addNetWorkDataset(): Promise<boolean> {
      const floors = floorsOf(session)
      const house = floors.shown ? await floors.house() : undefined
      if (!house) return false
      const ref = await openedDataset(session, house.alias, indoor.ways)
      const isLent = !session.document || layersShowing(session.document, ref).length === 0
      const layer = await shownLayer(session, { ...ref, alias: house.alias }, { silent: true })
      const values = { floor: floors.shown }
      await collector.setTarget({ layerPath: layer.path, values, isLent })
      await collectInto(layer.path)
      editor.values = values
      return true
    },
    /** Ways inside a building are read anew for each route, so all that was stored is part of them. */
    buildNetwork: async (): Promise<boolean> => true,
    gpsBegin: () => take(LINE_GPS_PATH),
    addGPSRecordset: () => collector.submit(),
    /** What was stored stays. */
    removeNetworkDataset: end,
  }
}
