import { fileNameOf } from '@/platform/files/safeName'
import { DatasetType } from '../codes/DatasetType'
import { EngineType } from '../codes/EngineType'
import { boundsIn } from '../data/boundsIn'
import { movedBounds } from '../data/viewBlock'
import { layerFromXml, layerToXml } from '../document/documentXml'
import { withLayerAt } from '../document/layerOrder'
import { layerRecord } from '../document/layerRecord'
import { layerSystem } from '../document/layerSystem'
import {
  allLayers,
  changeLayer,
  findLayer,
  type PlacedLayer,
  usedDatasources,
  withoutLayers,
  withProperties,
} from '../document/layerTree'
import { type Move, moveLayer } from '../document/moveLayer'
import { styledBy } from '../document/styleRecord'
import type { DatasourceLink, MapLayer, RasterLayer, VectorLayer } from '../document/types'
import { withoutGroup } from '../document/withoutGroup'
import { showLayer } from '../edit/EditLayer'
import { transformer, webMercator, wgs84 } from '../geometry/crs'
import type { Bounds } from '../geometry/types'
import { mapsOfService } from '../mapServices/mapsOfService'
import type { Session } from '../session'
import { type DataArea, dataArea } from '../session/dataArea'
import { documentOf, lookAt } from '../session/place'
import { flatLayers, zoomFor } from '../view/flatLayers'
import { addDatasetLayer, addTileLayer } from '../workspace/addLayer'
import { withFreeNames } from '../workspace/appendMap'
import { atTruePlace } from '../workspace/atTruePlace'

/** The layers of the open map. They are named by path ("Works/Roads@Field") or by name alone. */
export function createLayerOperations(session: Session) {
  const find = (path: string): PlacedLayer => findLayer(documentOf(session), path)

  const set = async (path: string, properties: Partial<MapLayer>): Promise<boolean> => {
    documentOf(session)
    session.change((document) => changeLayer(document, path, (layer) => withProperties(layer, properties)))
    return true
  }
  const setVector = async (path: string, properties: Partial<VectorLayer>, silent = false) => {
    if (find(path).layer.kind !== 'vector') return false
    session.change(
      (document) => changeLayer(document, path, (layer) => withProperties(layer as VectorLayer, properties)),
      { silent },
    )
    return true
  }
  const move = (step: Move) => async (path: string, past?: string) => {
    const before = documentOf(session)
    session.change((document) => moveLayer(document, path, step, past))
    return session.document !== before
  }
  const picture = (path: string): RasterLayer => {
    const { layer } = find(path)
    if (layer.kind !== 'raster') throw new Error(`"${path}" is no picture`)
    return layer
  }
  const setPicture = async (path: string, properties: Partial<RasterLayer>) => {
    picture(path)
    return set(path, properties)
  }
  const scale = (value: number): number => {
    if (!(value >= 0 && value < Number.POSITIVE_INFINITY))
      throw new Error('A scale limit is a number from 0 on')
    return value
  }

  /** The datasource's file; one that nobody opened yet is looked for among the account's data. */
  const openFile = async (alias: string): Promise<DatasourceLink> => {
    await session.openDatasource(alias)
    return { alias, server: session.path(alias)!, engineType: EngineType.PQB }
  }

  const fileLater = (alias: string): DatasourceLink => ({
    alias,
    server: `${session.account}/Data/Datasource/${fileNameOf(alias)}.pqb`,
    engineType: EngineType.PQB,
  })

  return {
    /** From the top to the bottom; with a kind of dataset also those inside groups. */
    getLayersByType: async (type = -1) => {
      const all = allLayers(session.document?.layers ?? [])
      const wanted = type === -1 ? all.filter(({ group }) => !group) : all
      return wanted.map(layerRecord).filter((record) => type === -1 || record.type === type)
    },
    getLayersByGroupPath: async (path: string) => {
      const group = find(path)
      if (group.layer.kind !== 'group') throw new Error(`"${path}" is no group`)
      return allLayers(documentOf(session).layers)
        .filter((each) => each.group === group.path)
        .map(layerRecord)
    },
    getLayersNames: async () => documentOf(session).layers.map(({ name }) => name),

    async addLayer(alias: string, index = 0) {
      const online = session.onlineSources.get(alias)
      if (online) {
        const map = (await mapsOfService(online))[index]
        if (!map) return false
        addTileLayer(session, { link: online, dataset: map.name, source: map.source }, 'top')
        return true
      }
      const link = await openFile(alias)
      const dataset = (await session.data.datasource(link.server)).datasets[index]
      if (!dataset) return false
      addDatasetLayer(session, link, await atTruePlace(session, link.server, dataset))
      return true
    },
    /**
     * The first dataset lies on top, pictures below all that came with them, and grids below these. That may be from other
     * datasources, too: `companions` are the names of such layers. Answers what was added, with the dataset's own description.
     */
    async addLayers(names: string[], alias: string, companions: readonly string[] = []) {
      const link = await openFile(alias)
      const { datasets } = await session.data.datasource(link.server)
      const chosen = names.map((name) => {
        const dataset = datasets.find((each) => each.name === name)
        if (!dataset) throw new Error(`The datasource ${alias} has no dataset ${name}`)
        if (dataset.type === DatasetType.TABULAR) throw new Error(`"${name}" is a table without shapes`)
        return dataset
      })
      const shown = await Promise.all(chosen.map((dataset) => atTruePlace(session, link.server, dataset)))
      const together = [...companions]
      const added = shown.toReversed().map((dataset) => {
        const { name } = addDatasetLayer(session, link, dataset, { with: together })
        together.push(name)
        return { ...layerRecord(find(name)), layerName: name, description: dataset.description || 'NULL' }
      })
      return added.reverse()
    },
    async removeLayer(path: string) {
      const layer = find(path)
      session.change((document) => withoutLayers(document, [layer.path]))
      return true
    },
    async removeAllLayer() {
      if (session.document?.layers.length)
        session.change((document) => ({ ...document, layers: [], datasources: [] }))
      return true
    },

    /** The layers of a group take its place. */
    async ungroupLayer(path: string) {
      session.change((document) => withoutGroup(document, path))
      return true
    },
    renameLayer: (path: string, caption: string) => set(path, { caption }),
    moveUpLayer: move('up'),
    moveDownLayer: move('down'),
    moveToTop: move('top'),
    moveToBottom: move('bottom'),
    setLayerVisible: (path: string, visible: boolean) => set(path, { visible }),
    /** For a layer that something new is to come into: it is shown, and the groups that it is in. */
    async showLayer(path: string) {
      showLayer(session, path)
      return true
    },
    /** Which way to zoom until the scale shows a layer; nothing where it does. */
    async getZoomToLayer(path: string) {
      const { layer } = find(path)
      const seen = flatLayers(documentOf(session).layers).find((each) => each.layer === layer)
      return seen && session.view ? zoomFor(seen, session.view.scale()) : undefined
    },
    /** A layer becomes editable by being tapped in the list: that is nothing to undo or to save. */
    setLayerEditable: (path: string, editable: boolean) => setVector(path, { editable }, true),
    setLayerSelectable: (path: string, selectable: boolean) => setVector(path, { selectable }),
    setLayerSnapable: (path: string, snapable: boolean) => setVector(path, { snapable }),
    async setLayerStyle(path: string, style: string) {
      const { layer } = find(path)
      return layer.kind === 'vector' && setVector(path, { style: styledBy(layer.style, style) })
    },

    /** False when there is nothing in the layer to look at. */
    async setLayerFullView(path: string) {
      const { layer, path: full } = find(path)
      const inside =
        layer.kind === 'group' ? allLayers(layer.layers, full).map((each) => each.layer) : [layer]
      const areas = await Promise.all(inside.map((each) => areaOf(session, each)))
      const found = areas.filter((area) => area !== null)
      if (!found.length) return false
      const crs = layerSystem(documentOf(session))
      const boxes = found.map(({ bounds, crs: from }) => boundsIn(bounds, from, crs))
      lookAt(session, aroundAll(boxes), crs)
      return true
    },

    getMinVisibleScale: async (path: string) => find(path).layer.minScale,
    getMaxVisibleScale: async (path: string) => find(path).layer.maxScale,
    setMinVisibleScale: async (path: string, value: number) => set(path, { minScale: scale(value) }),
    setMaxVisibleScale: async (path: string, value: number) => set(path, { maxScale: scale(value) }),

    getImageDisplayMode: async (path: string) => picture(path).displayMode,
    getImageStretchType: async (path: string) => picture(path).stretchType,
    setImageDisplayMode: (path: string, displayMode: number) => setPicture(path, { displayMode }),
    setImageStretchType: (path: string, stretchType: number) => setPicture(path, { stretchType }),

    getLayerAsXML: async (path: string) => {
      const { layer } = find(path)
      const datasources = usedDatasources({ ...documentOf(session), layers: [layer] })
      return layerToXml({ layer, datasources })
    },
    /** What a layer that was shared as text shows, as its sender calls it. */
    getXMLLayerData: async (text: string): Promise<DataName | undefined> => {
      const { layer } = layerFromXml(text)
      return layer.kind === 'group' ? undefined : { alias: layer.alias, dataset: layer.dataset }
    },
    /**
     * `data` is what its data are called here, if they came along. Else it may come before them: it shows them as soon as there is
     * a datasource of its alias.
     */
    async insertXMLLayer(index: number, text: string, data?: DataName) {
      const { layer: sent, ...others } = layerFromXml(text)
      const shared = { ...others, layer: sent.kind === 'group' ? sent : { ...sent, ...data } }
      const linked = new Map(documentOf(session).datasources.map((link) => [link.alias, link]))
      for (const { layer } of allLayers([shared.layer])) {
        if (layer.kind === 'group' || linked.has(layer.alias)) continue
        const online = shared.datasources.find(({ alias }) => alias === layer.alias)
        if (online) session.onlineSources.set(online.alias, online)
        linked.set(layer.alias, online ?? (await openFile(layer.alias).catch(() => fileLater(layer.alias))))
      }
      session.change((document) => {
        // Whoever gets a layer sees it, also when its sender has hidden it.
        const layer = withFreeNames(document, { ...shared.layer, visible: true })
        return {
          ...document,
          datasources: [...linked.values()],
          layers: withLayerAt(document.layers, layer, index),
        }
      })
      return true
    },
  }
}

interface DataName {
  alias: string
  dataset: string
}

const world: DataArea = {
  bounds: { left: -20037508, bottom: -20037508, right: 20037508, top: 20037508 },
  crs: webMercator,
}

/** null for a layer without objects, and for one whose data aren't there. */
async function areaOf(session: Session, layer: MapLayer): Promise<DataArea | null> {
  if (layer.kind === 'group') return null
  if (layer.kind === 'tiles') {
    if (layer.source?.bounds) return { bounds: layer.source.bounds, crs: wgs84 }
    const { crs } = documentOf(session)
    return { bounds: movedBounds(world.bounds, transformer(world.crs, crs)), crs }
  }
  const path = session.path(layer.alias)
  if (path === undefined) return null
  return dataArea(session.data, { path, dataset: layer.dataset }).catch((error: Error) => {
    if (error.name === 'NotFound') return null
    throw error
  })
}

function aroundAll(boxes: Bounds[]): Bounds {
  return {
    left: Math.min(...boxes.map(({ left }) => left)),
    bottom: Math.min(...boxes.map(({ bottom }) => bottom)),
    right: Math.max(...boxes.map(({ right }) => right)),
    top: Math.max(...boxes.map(({ top }) => top)),
  }
}
