import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { fileNameOf } from '@/platform/files/safeName'
import { platform } from '@/platform/platform'
import type { Cut } from '../analysis/clipDatasets'
import { EngineType } from '../codes/EngineType'
import { DataError } from '../data/DataError'
import type { DatasetRef } from '../data/types'
import { isNamed } from '../document/isNamed'
import { layerSystem } from '../document/layerSystem'
import { allLayers, changeSiblings, findLayer, usedDatasources } from '../document/layerTree'
import { freeLayerName } from '../document/newLayer'
import type { DataLayer, MapDocument, MapLayer } from '../document/types'
import type { Line } from '../geometry/types'
import type { AnimationNode } from '../plot/animation/types'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import { documentOf, mapPlace } from '../session/place'
import type { ScreenPoint } from '../view/types'
import { createSideWork, type LongWorkOptions } from '../worker/sideWork'
import { withLayer } from '../workspace/addLayer'
import { copyFittingAnimations, copySymbols, makeRoom } from '../workspace/copyBelongings'
import { type MapSidecar, writeSavedMap } from '../workspace/savedMap'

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

/** What was cut out of a layer: a dataset, and the alias of the datasource that gets it. */
interface Piece {
  layer: DataLayer
  dataset: string
  target: string
}

/** Cuts the open map along an area that was drawn over it. What is cut lies in new datasets; the old ones stay. */
export function createClipOperations(
  session: Session,
  files: FileService = deviceFiles,
  sideWork = createSideWork(session.data, files),
) {
  const { data } = session

  /** Nothing when the dataset, or the datasource that it lay in, has been deleted. */
  const find = async ({ alias, dataset }: DataLayer): Promise<DatasetRef | undefined> => {
    try {
      const ref = await openedDataset(session, alias, dataset)
      await data.fields(ref)
      return ref
    } catch (error) {
      if ((error as Error).name !== 'NotFound') throw error
    }
  }

  /** Cuts all layers into a datasource aside, which `takeHome` gets. Nothing is left of those whose data were deleted. */
  const cutLayers = async (
    orders: ClipLayer[],
    ring: Line,
    options: LongWorkOptions,
    takeHome: (from: string, pieces: Piece[]) => Promise<void>,
  ): Promise<void> => {
    const order = allLayers(documentOf(session).layers).map(({ layer }) => layer)
    const chosen = orders
      .flatMap((order) => {
        const { layer } = findLayer(documentOf(session), order.LayerName)
        if (layer.kind === 'group') throw new Error(`${layer.name} has no data of its own`)
        // Online maps have nothing to cut.
        return layer.kind === 'tiles' ? [] : [{ order, layer }]
      })
      .sort((one, other) => order.indexOf(one.layer) - order.indexOf(other.layer))
    const inputs = new Map<DataLayer, DatasetRef>()
    for (const { layer } of chosen) {
      const ref = await find(layer)
      if (ref) inputs.set(layer, ref)
    }
    const found = chosen.filter(({ layer }) => inputs.has(layer))
    const cuts = found.map(({ order, layer }): Cut => {
      const side = order.IsClipInRegion === order.IsErase ? 'outside' : 'inside'
      return { side, isExact: order.IsExactClip ?? true, filter: layer.kind === 'vector' ? layer.filter : '' }
    })
    await sideWork({
      ...{ ...options, job: 'clip', inputs: [...inputs.values()] },
      order: { ring, crs: layerSystem(documentOf(session)), cuts },
      takeHome: (from, datasets) => {
        const pieces = chosen.map((each) => ({
          ...{ layer: each.layer, dataset: datasets[found.indexOf(each)] ?? '' },
          target: each.order.DatasourceTarget || each.layer.alias,
        }))
        return takeHome(from, pieces)
      },
    })
  }

  /**
   * Each piece goes into the datasource that its layer was given: all of them, or none. The map shows them above all
   * others, as their layers look: what belongs to a group stays in it, since that says when and how it is seen.
   */
  const handOut = async (from: string, pieces: Piece[]) => {
    const made = new Map<Piece, DatasetRef>()
    const { datasets } = await data.openDatasource(from)
    // Of a layer without objects there, nothing is to be shown.
    const filled = datasets.filter(({ raster, count }) => raster || count > 0).map(({ name }) => name)
    const cut = pieces.filter(({ dataset }) => filled.includes(dataset))
    try {
      if (!cut.length) throw new DataError('NotFound', 'There is nothing to cut')
      for (const target of new Set(cut.map((piece) => piece.target))) {
        await session.openDatasource(target)
        const path = session.path(target)!
        const some = cut.filter((piece) => piece.target === target)
        const datasets = some.map(({ dataset }) => dataset)
        const names = await data.copyDatasets(from, datasets, path)
        for (const [place, piece] of some.entries()) made.set(piece, { path, dataset: names[place] })
      }
    } catch (error) {
      for (const { path, dataset } of made.values()) await data.deleteDataset(path, dataset).catch(() => {})
      throw error
    } finally {
      await data.closeDatasource(from)
    }
    for (const { path, dataset } of made.values()) session.dataChanged(path, dataset)
    session.change((document) =>
      cut.reduceRight((map, piece) => withPiece(map, piece, made.get(piece)!), document),
    )
  }

  /** An animation goes along with a symbol that it moves. `path` is where a new map has what was cut. */
  const takeAnimations = async (from: string, { name, layers }: MapDocument, path: string) => {
    const placed = allLayers(layers)
    const isThere = async ({ layerName, geoId }: AnimationNode) => {
      const layer = placed.find((each) => [each.path, each.layer.name].includes(layerName))?.layer
      if (layer?.kind !== 'vector' || layer.alias !== name) return false
      return (await data.features({ path, dataset: layer.dataset }, [geoId])).length > 0
    }
    await data.openDatasource(path, true)
    try {
      await copyFittingAnimations(files, session.account, from, name, async (nodes) => {
        for (const node of nodes) if (await isThere(node)) return true
        return false
      })
    } finally {
      await data.closeDatasource(path)
    }
  }

  /**
   * The chosen layers become a map of their own, with their data in a datasource of its name. The user's own marks,
   * `filterLayers`, are shown on every map: there is no copy of them.
   */
  const saveCut = async (
    orders: ClipLayer[],
    ring: Line,
    options: LongWorkOptions,
    wanted: string,
    addition: Pick<MapSidecar, 'filterLayers'>,
  ) => {
    const { account } = session
    const folder = `${account}/Data/Datasource`
    const maps = await namesIn(files, `${account}/Data/Map`)
    const taken = [...maps, ...(await namesIn(files, folder)), ...session.datasources.keys()]
    const name = freeName(fileNameOf(wanted.trim()), taken)
    const server = `${folder}/${name}.pqb`
    const cut = orders.filter(({ LayerName }) => !addition.filterLayers?.includes(LayerName))
    await cutLayers(cut, ring, options, async (from, pieces) => {
      const names = new Map(pieces.map(({ layer, dataset }) => [layer.name, dataset]))
      const chosen = new Set(
        orders.map(({ LayerName }) => findLayer(documentOf(session), LayerName).layer.name),
      )
      const shown = documentOf(session)
      const link = { alias: name, server, engineType: EngineType.PQB }
      const document: MapDocument = {
        ...shown,
        name,
        view: mapPlace(session),
        layers: keptLayers(shown.layers, chosen, names, name),
        datasources: [...shown.datasources, link],
      }
      if (!document.layers.length) throw new DataError('NotFound', 'There is nothing to cut')
      await data.renameDatasource(from, server)
      try {
        await makeRoom(files, account, shown.name, name)
        await copySymbols(files, account, shown.name, name)
        await takeAnimations(shown.name, document, server)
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
      addition: Pick<MapSidecar, 'filterLayers'> = {},
      _flag = true,
      options: LongWorkOptions = {},
    ): Promise<boolean> {
      const { view } = session
      if (!view) throw new Error('No map is on the screen')
      if (points.length < 3) throw new DataError('BadValue', 'An area needs three corners')
      const ratio = platform.os === 'android' ? (globalThis.devicePixelRatio ?? 1) : 1
      const corners = points.map(({ x, y }) => view.toMap({ x: x / ratio, y: y / ratio }))
      const ring = [...corners, corners[0]]
      if (saveAs?.trim()) await saveCut(layers, ring, options, saveAs, addition)
      else await cutLayers(layers, ring, options, handOut)
      return true
    },
  }
}

function withPiece(
  document: MapDocument,
  { layer, target: alias }: Piece,
  { path: server, dataset }: DatasetRef,
): MapDocument {
  const name = freeLayerName(document, `${dataset}@${alias}`)
  const caption = isNamed(layer) ? numbered(document, layer.caption) : name
  const shown = { ...layer, ...{ name, caption, alias, dataset } }
  const piece = shown.kind === 'vector' ? { ...shown, editable: false, filter: '' } : shown
  const link = { alias, server, engineType: EngineType.PQB }
  const home = allLayers(document.layers).find((each) => each.layer.name === layer.name)
  if (!home?.group) return withLayer(document, piece, link, 'top')
  const datasources = [...document.datasources.filter((each) => each.alias !== alias), link]
  return changeSiblings({ ...document, datasources }, home.path, (siblings) => [piece, ...siblings])
}

/** The layer that was cut is still there: beside it, the piece bears its name with a number. */
function numbered({ layers }: MapDocument, caption: string): string {
  const taken = allLayers(layers).map(({ layer }) => layer.caption)
  let number = 1
  while (taken.includes(`${caption}_${number}`)) number++
  return `${caption}_${number}`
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
    if (!chosen.has(layer.name) || dataset === '') return []
    if (dataset === undefined) return [layer]
    return [{ ...layer, alias, dataset, caption: isNamed(layer) ? layer.caption : layer.name }]
  })
}

/** Names of the files in a folder, without their endings. */
async function namesIn(files: FileService, folder: string): Promise<string[]> {
  const entries = (await files.isDirectory(folder)) ? await files.list(folder) : []
  return entries.map(({ name }) => name.replace(/\.[^.]*$/, ''))
}
