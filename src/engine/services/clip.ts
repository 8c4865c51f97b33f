import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { fileNameOf } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { platform } from '@/platform/platform'
import { EngineType } from '../codes/EngineType'
import { DataError } from '../data/DataError'
import type { CellWindow, DatasetInfo, DatasetRef, Feature } from '../data/types'
import { findLayer, usedDatasources } from '../document/layerTree'
import type { DataLayer, MapDocument, MapLayer } from '../document/types'
import { boundsOf } from '../geometry/bounds'
import { clipGeometry } from '../geometry/clipGeometry'
import { transformer } from '../geometry/crs'
import { geos } from '../geometry/geos'
import { pointInRegion } from '../geometry/pointInRegion'
import type { Region } from '../geometry/region'
import type { CoordinateSystem, Line } from '../geometry/types'
import type { Session } from '../session'
import { mapPlace, openMap } from '../session/place'
import type { ScreenPoint } from '../view/types'
import { writeSavedMap } from '../workspace/savedMap'
import { symbolEndings } from '../workspace/workspaceFile'

/** What happens to one layer. */
export interface ClipLayer {
  LayerName: string
  /** The part inside the drawn area is meant; otherwise what lies outside. */
  IsClipInRegion: boolean
  /** That part is left out instead of kept. */
  IsErase: boolean
  /** False: objects stay whole, and grids are cut along their cells. */
  IsExactClip?: boolean
  /** Alias of the datasource that gets the result. */
  DatasourceTarget: string
}

interface Cut {
  area: Region
  side: 'inside' | 'outside'
  isExact: boolean
}

/** What was cut out of a layer: a dataset, and the alias of the datasource that gets it. */
interface Piece {
  layer: string
  dataset: string
  target: string
}

/** Objects read and written at a time, and cells to a side. */
const atOnce = 500
const cellsAtOnce = 256
/** An edge that is straight on the map may bend in another system: it gets so many vertices more. */
const bends = 16

/** Cuts the open map along an area that was drawn over it. What is cut lies in new datasets; the old ones stay. */
export function createClipOperations(session: Session, files: FileService = deviceFiles) {
  const { data } = session

  const cutObjects = async (
    from: DatasetRef,
    to: DatasetRef,
    { area, side, isExact }: Cut,
    filter: string,
  ) => {
    const engine = await geos()
    const { crs } = await data.dataset(from)
    const cut = (feature: Feature): Feature[] => {
      const geometry = feature.geometry && clipGeometry(feature.geometry, area, side, engine)
      return geometry ? [{ ...feature, geometry: isExact ? geometry : feature.geometry }] : []
    }
    const take = async (ids: number[]) => {
      const kept = (await data.features(from, ids)).flatMap(cut)
      if (kept.length > 0) await data.append(to, kept)
    }
    if (side === 'inside') {
      const { ids } = await data.view(from, { bounds: boundsOf(area), crs, pixel: 0, filter })
      for (let at = 0; at < ids.length; at += atOnce) await take([...ids.subarray(at, at + atOnce)])
      return
    }
    for (let page = 0; ; page++) {
      const { rows } = await data.records(from, { page, size: atOnce, filter })
      if (rows.length === 0) return
      await take(rows.map(([id]) => Number(id)))
    }
  }

  const cutCells = async (
    { name, bounds, raster, crs, type }: DatasetInfo,
    from: DatasetRef,
    to: DatasetRef,
    { area, side, isExact }: Cut,
  ) => {
    if (!bounds || !raster) throw new DataError('Damaged', `${name} holds no cells`)
    const cell = {
      width: (bounds.right - bounds.left) / raster.width,
      height: (bounds.top - bounds.bottom) / raster.height,
    }
    const reach = boundsOf(area)
    const within = (place: number, most: number) => Math.min(most, Math.max(0, place))
    const first = {
      column: within(Math.floor((reach.left - bounds.left) / cell.width), raster.width),
      row: within(Math.floor((bounds.top - reach.top) / cell.height), raster.height),
    }
    const behind = {
      column: within(Math.ceil((reach.right - bounds.left) / cell.width), raster.width),
      row: within(Math.ceil((bounds.top - reach.bottom) / cell.height), raster.height),
    }
    const isInside = side === 'inside'
    const whole = { column: 0, row: 0, width: raster.width, height: raster.height }
    const box = { ...first, width: behind.column - first.column, height: behind.row - first.row }
    const window: CellWindow = isInside ? box : whole
    if (!(window.width > 0 && window.height > 0)) throw new DataError('NotFound', `${name} lies elsewhere`)
    const boundsOfWindow = ({ column, row, width, height }: CellWindow) => ({
      left: bounds.left + column * cell.width,
      right: bounds.left + (column + width) * cell.width,
      top: bounds.top - row * cell.height,
      bottom: bounds.top - (row + height) * cell.height,
    })
    await data.createRaster(to.path, {
      ...{ name: to.dataset, type, crs, bands: raster.bands, classes: raster.classes },
      ...{ width: window.width, height: window.height, bounds: boundsOfWindow(window) },
    })
    const isKept = (column: number, row: number) => {
      const x = bounds.left + (column + 0.5) * cell.width
      const y = bounds.top - (row + 0.5) * cell.height
      const isBoxed = x > reach.left && x < reach.right && y > reach.bottom && y < reach.top
      return (isExact ? isBoxed && pointInRegion([x, y], area) : isBoxed) === isInside
    }
    for (let row = 0; row < window.height; row += cellsAtOnce)
      for (let column = 0; column < window.width; column += cellsAtOnce) {
        const width = Math.min(cellsAtOnce, window.width - column)
        const height = Math.min(cellsAtOnce, window.height - row)
        const part = { column: window.column + column, row: window.row + row, width, height }
        const { bands } = await data.raster(from, { bounds: boundsOfWindow(part), crs, width, height })
        if (isExact || !isInside)
          for (let i = 0; i < width * height; i++)
            if (!isKept(part.column + (i % width), part.row + Math.floor(i / width)))
              for (const band of bands) band[i] = Number.NaN
        await data.writeRaster(to, { column, row, width, height }, bands)
      }
  }

  /** Cuts a layer into a new dataset there, and answers its name. */
  const cutLayer = async (layer: DataLayer, order: ClipLayer, ring: Line, path: string): Promise<string> => {
    await session.openDatasource(layer.alias)
    const from = { path: session.path(layer.alias)!, dataset: layer.dataset }
    const info = await data.dataset(from)
    const { datasets } = await data.datasource(path)
    const taken = datasets.map((dataset) => dataset.name)
    const to = { path, dataset: freeName(info.name, taken) }
    const cut: Cut = {
      area: { type: 'Polygon', coordinates: [inSystem(ring, openMap(session).crs, info.crs)] },
      side: order.IsClipInRegion === order.IsErase ? 'outside' : 'inside',
      isExact: order.IsExactClip ?? true,
    }
    if (info.raster) await cutCells(info, from, to, cut)
    else {
      const fields = (await data.fields(from)).slice(1)
      const { type, crs, description, multiPoint } = info
      await data.createDataset(path, { name: to.dataset, type, crs, description, fields, multiPoint })
      await cutObjects(from, to, cut, layer.kind === 'vector' ? layer.filter : '')
    }
    return to.dataset
  }

  /** Cuts all layers into a datasource that nobody sees. What `keep` doesn't take from there goes, whatever happens. */
  const cutAside = async (
    orders: ClipLayer[],
    ring: Line,
    keep: (side: string, pieces: Piece[]) => Promise<void>,
  ): Promise<void> => {
    const side = `${unfinishedFolder}/clip-${crypto.randomUUID()}.pqb`
    await data.createDatasource(side)
    try {
      await data.openDatasource(side)
      const pieces: Piece[] = []
      try {
        for (const order of orders) {
          const { layer } = findLayer(openMap(session), order.LayerName)
          // Online maps have nothing to cut.
          if (layer.kind === 'tiles') continue
          if (layer.kind === 'group') throw new Error(`${layer.name} has no data of its own`)
          const dataset = await cutLayer(layer, order, ring, side)
          pieces.push({ layer: layer.name, dataset, target: order.DatasourceTarget })
        }
      } finally {
        await data.closeDatasource(side)
      }
      await keep(side, pieces)
    } finally {
      await data.deleteDatasource(side)
    }
  }

  /** Each piece goes into the datasource that its layer was given: all of them, or none. */
  const handOut = async (side: string, pieces: Piece[]) => {
    const made: DatasetRef[] = []
    await data.openDatasource(side)
    try {
      for (const target of new Set(pieces.map((piece) => piece.target))) {
        await session.openDatasource(target)
        const path = session.path(target)!
        const datasets = pieces.filter((piece) => piece.target === target).map(({ dataset }) => dataset)
        for (const dataset of await data.copyDatasets(side, datasets, path)) made.push({ path, dataset })
      }
    } catch (error) {
      for (const { path, dataset } of made) await data.deleteDataset(path, dataset).catch(() => {})
      throw error
    } finally {
      await data.closeDatasource(side)
    }
    for (const { path, dataset } of made) session.dataChanged(path, dataset)
  }

  /** The chosen layers become a map of their own, with their data in a datasource of its name. */
  const saveCut = async (orders: ClipLayer[], ring: Line, wanted: string, addition: object) => {
    const { account } = session
    const folder = `${account}/Data/Datasource`
    const maps = await namesIn(files, `${account}/Data/Map`)
    const taken = [...maps, ...(await namesIn(files, folder)), ...session.datasources.keys()]
    const name = freeName(fileNameOf(wanted.trim()), taken)
    const server = `${folder}/${name}.pqb`
    await cutAside(orders, ring, async (side, pieces) => {
      const names = new Map(pieces.map(({ layer, dataset }) => [layer, dataset]))
      const chosen = new Set(orders.map(({ LayerName }) => findLayer(openMap(session), LayerName).layer.name))
      const shown = openMap(session)
      const link = { alias: name, server, engineType: EngineType.PQB }
      const document: MapDocument = {
        ...shown,
        name,
        view: mapPlace(session),
        layers: keptLayers(shown.layers, chosen, names, name),
        datasources: [...shown.datasources, link],
      }
      await data.renameDatasource(side, server)
      try {
        await copySymbols(files, account, shown.name, name)
        await writeSavedMap(files, account, { ...document, datasources: usedDatasources(document) }, addition)
      } catch (error) {
        await data.deleteDatasource(server)
        throw error
      }
    })
  }

  return {
    /** Points are physical pixels, but on iPhone and iPad layout units. With a name the result is a new map. */
    async clipMap(
      points: ScreenPoint[] = [],
      layers: ClipLayer[] = [],
      saveAs: string | null = null,
      _text = '',
      addition: object = {},
      _flag = true,
    ): Promise<boolean> {
      const { view } = session
      if (!view) throw new Error('No map is on the screen')
      if (points.length < 3) throw new DataError('BadValue', 'An area needs three corners')
      const ratio = platform.os === 'android' ? (globalThis.devicePixelRatio ?? 1) : 1
      const corners = points.map(({ x, y }) => view.toMap({ x: x / ratio, y: y / ratio }))
      const ring = [...corners, corners[0]]
      if (saveAs?.trim()) await saveCut(layers, ring, saveAs, addition)
      else await cutAside(layers, ring, handOut)
      return true
    },
  }
}

function inSystem(ring: Line, from: CoordinateSystem, to: CoordinateSystem): Line {
  const way = from.definition && to.definition ? transformer(from, to) : null
  if (!way) return ring
  const steps = ring.slice(1).flatMap(([bx, by], n) => {
    const [ax, ay] = ring[n]
    return Array.from({ length: bends }, (_, i) => [
      ax + ((bx - ax) * i) / bends,
      ay + ((by - ay) * i) / bends,
    ])
  })
  return [...steps, ring[0]].map(way)
}

/** Groups that nothing is left of go. */
function keptLayers(
  layers: readonly MapLayer[],
  chosen: ReadonlySet<string>,
  datasets: ReadonlyMap<string, string>,
  alias: string,
): MapLayer[] {
  return layers.flatMap((layer): MapLayer[] => {
    if (layer.kind === 'group') {
      const inner = keptLayers(layer.layers, chosen, datasets, alias)
      return inner.length > 0 ? [{ ...layer, layers: inner }] : []
    }
    const dataset = datasets.get(layer.name)
    if (!chosen.has(layer.name)) return []
    return [dataset === undefined ? layer : { ...layer, alias, dataset }]
  })
}

/** Names of the files in a folder, without their endings. */
async function namesIn(files: FileService, folder: string): Promise<string[]> {
  const entries = (await files.isDirectory(folder)) ? await files.list(folder) : []
  return entries.map(({ name }) => name.replace(/\.[^.]*$/, ''))
}

async function copySymbols(files: FileService, account: string, from: string, to: string): Promise<void> {
  for (const ending of symbolEndings) {
    const [library, copy] = [from, to].map(
      (name) => `${account}/Data/Symbol/${fileNameOf(name || 'Map')}.${ending}`,
    )
    if ((await files.exists(library)) && !(await files.exists(copy))) await files.copy(library, copy)
  }
}
