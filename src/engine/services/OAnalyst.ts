import type { GisServer } from '@/platform/askGisServer'
import { files as deviceFiles, type FileService } from '@/platform/files/files'
import type { HttpErrorCode } from '@/platform/http'
import type { BufferOrder } from '../analysis/bufferDataset'
import type { InterpolationParams } from '../analysis/interpolateDataset'
import type { OverlayName } from '../analysis/overlay'
import { BufferEndType } from '../codes/BufferEndType'
import { EngineType } from '../codes/EngineType'
import { EventConst } from '../codes/EventConst'
import { PixelFormat } from '../codes/PixelFormat'
import { RadiusUnit } from '../codes/RadiusUnit'
import { DataError } from '../data/DataError'
import type { DatasetRef } from '../data/types'
import { layerSystem } from '../document/layerSystem'
import { styledBy } from '../document/styleRecord'
import { drawnGeometry } from '../edit/drawing'
import { editorOf } from '../edit/Editor'
import { isRegion } from '../geometry/region'
import {
  type OnlineAnalysisResult,
  type ServerAnalysis,
  serverCatalogue,
  startOnServer,
} from '../online/serverAnalysis'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import { documentOf } from '../session/place'
import type { OrderOf, SideJobName } from '../worker/sideJobs'
import { createSideWork, intoDatasource, type LongWorkOptions } from '../worker/sideWork'
import { addDatasetLayer } from '../workspace/addLayer'

/** A dataset, by the alias of its datasource. */
export interface AnalysisDataset {
  datasource: string
  dataset: string
}

/** Where the result goes. A name that is taken there gets a number. */
export interface AnalysisResult extends AnalysisDataset {
  /** The datasource's file, when it isn't open yet. */
  server?: string
  datasetType?: number
}

/** How the result looks, and whether the map shows it: then above all but what the user has drawn. */
export interface AnalysisOption {
  showResult?: boolean
  /** As `setLayerStyle` takes it, but as a record. */
  geoStyle?: object
}

/** Distances in metres. Flat ends go with one side alone, too; round ones take either distance for both. */
export interface BufferParameter {
  leftDistance?: number
  rightDistance?: number
  /** A code of `BufferEndType`. */
  endType?: number
  semicircleSegments?: number
}

/** Limits the polygons to a region of a layer, or to the polygon that was drawn last. */
export interface ThiessenOption {
  selectRegion?: { layerPath: string; geoId: number }
  drawRegion?: boolean
}

/** Hears how far the work is and stops it at any moment. */
export type AnalysisWork = LongWorkOptions

/** Analyses of datasets. Each works aside and takes its result home as a whole. */
export function createOAnalyst(
  session: Session,
  files: FileService = deviceFiles,
  sideWork = createSideWork(session.data, files),
) {
  const { data } = session

  /** Makes one dataset out of others, and shows it with `option`. */
  const make = async <Name extends SideJobName>(
    job: Name,
    sources: AnalysisDataset[],
    order: OrderOf<Name>,
    result: AnalysisResult,
    option: AnalysisOption,
    work: AnalysisWork,
  ): Promise<void> => {
    const alias = result.datasource
    await session.openDatasource(alias, session.path(alias) ? undefined : result.server)
    const server = session.path(alias)!
    const inputs: DatasetRef[] = []
    for (const { datasource, dataset } of sources)
      inputs.push(await openedDataset(session, datasource, dataset))
    const [dataset] = await sideWork({
      ...{ ...work, job, inputs, order },
      takeHome: (from) => intoDatasource(data, from, server),
    })
    session.dataChanged(server, dataset)
    if (!option.showResult) return
    const info = await data.dataset({ path: server, dataset })
    const { geoStyle } = option
    addDatasetLayer(session, { alias, server, engineType: EngineType.PQB }, info, 'top', (layer) => {
      // Values of measurements are spread over all that a screen can show.
      if (layer.kind === 'raster') return { ...layer, displayMode: 1, stretchType: 2 }
      return geoStyle && layer.kind === 'vector'
        ? { ...layer, style: styledBy(layer.style, JSON.stringify(geoStyle)) }
        : layer
    })
  }

  /** Answers once the server has begun; an event tells what came out, unless the work was stopped. */
  const onServer =
    (analysis: ServerAnalysis) =>
    async (server: GisServer, order: object, work: AnalysisWork = {}): Promise<boolean> => {
      const end = await startOnServer(server, analysis, order, work)
      const failed = ({ code, message }: Error & { code?: HttpErrorCode }): OnlineAnalysisResult => {
        console.warn(`Nothing is known of an analysis on a server: ${message}`)
        return { result: false, datasources: [], error: '', code }
      }
      void end()
        .catch(failed)
        .then((outcome) => {
          if (!work.signal?.aborted) session.events.emit(EventConst.ONLINE_ANALYST_RESULT, outcome)
        })
      return true
    }

  const buffer = async (
    source: AnalysisDataset,
    result: AnalysisResult,
    order: Omit<BufferOrder, 'name'>,
    option: AnalysisOption = {},
    work: AnalysisWork = {},
  ) => {
    await make('buffer', [source], { ...order, name: nameOf(result) }, result, option, work)
    return { result: true }
  }

  const overlay =
    (kind: OverlayName) =>
    async (
      source: AnalysisDataset,
      over: AnalysisDataset,
      result: AnalysisResult,
      option: AnalysisOption = {},
      work: AnalysisWork = {},
    ): Promise<boolean> => {
      const order = { name: nameOf(result), overlay: kind }
      await make('overlay', [source, over], order, result, option, work)
      return true
    }

  return {
    createBuffer(
      source: AnalysisDataset,
      result: AnalysisResult,
      parameter: BufferParameter,
      isUnion = false,
      isAttributeRetained = true,
      option?: AnalysisOption,
      work?: AnalysisWork,
    ): Promise<{ result: boolean }> {
      const { leftDistance: left, rightDistance: right, endType, semicircleSegments = 100 } = parameter
      const isFlat = endType === BufferEndType.FLAT
      const both = left ?? right ?? 0
      const zone = isFlat ? { left: left ?? 0, right: right ?? 0 } : { left: both, right: both }
      const order = { zones: [zone], isFlat, segments: semicircleSegments, isRing: false }
      return buffer(source, result, { ...order, isUnion, isAttributeRetained }, option, work)
    },

    /** One zone for each distance; as rings, each without the smaller ones. */
    async createMultiBuffer(
      source: AnalysisDataset,
      result: AnalysisResult,
      radiuses: number[],
      /** A key of `RadiusUnit` or its code. */
      unit: string | number = 'Meter',
      semicircleSegments = 100,
      isUnion = false,
      isAttributeRetained = true,
      isRing = false,
      option?: AnalysisOption,
      work?: AnalysisWork,
    ): Promise<{ result: boolean }> {
      const size = typeof unit === 'number' ? unit : RadiusUnit[unit as keyof typeof RadiusUnit]
      if (!size) throw new DataError('BadValue', `There is no unit ${unit}`)
      const zones = [...new Set(radiuses)]
        .sort((one, other) => one - other)
        .map((radius) => ({ radius, left: radius * (size / 10_000), right: radius * (size / 10_000) }))
      const order = { zones, isFlat: false, segments: semicircleSegments, isRing }
      return buffer(source, result, { ...order, isUnion, isAttributeRetained }, option, work)
    },

    clip: overlay('clip'),
    erase: overlay('erase'),
    identity: overlay('identity'),
    intersect: overlay('intersect'),
    union: overlay('union'),
    update: overlay('update'),
    xOR: overlay('xOR'),

    /** The result is always shown. */
    async thiessenAnalyst(
      source: AnalysisDataset,
      result: AnalysisResult,
      option: ThiessenOption = {},
      work: AnalysisWork = {},
    ): Promise<boolean> {
      const order = { name: nameOf(result), region: await chosenRegion(session, option) }
      await make('thiessen', [source], order, result, { showResult: true }, work)
      return true
    },

    /** The result is a grid, and always shown. */
    async interpolate(
      source: AnalysisDataset,
      result: AnalysisResult,
      params: InterpolationParams,
      field: string,
      /** Multiplies the values. */
      scale = 1,
      /** A code of `PixelFormat`. */
      pixelFormat: number = PixelFormat.DOUBLE,
      work: AnalysisWork = {},
    ): Promise<boolean> {
      const order = { name: nameOf(result), field, scale, pixelFormat, params }
      await make('interpolate', [source], order, result, { showResult: true }, work)
      return true
    },

    /** What there is to analyse on a GIS server that somebody has logged in to. */
    getOnlineAnalysisData: (ip: string, port: string | number, _kind = 0) => serverCatalogue({ ip, port }),
    densityOnline: onServer('density'),
    aggregatePointsOnline: onServer('aggregatepoints'),
  }
}

async function chosenRegion(session: Session, { selectRegion, drawRegion }: ThiessenOption) {
  const editor = editorOf(session)
  if (selectRegion) {
    const found = await editor.find(selectRegion.layerPath, selectRegion.geoId)
    const shape = found?.feature.geometry
    if (!shape || !isRegion(shape)) throw new DataError('WrongKind', 'Only a region can be the limit')
    return { shape, crs: found.layer.crs }
  }
  if (!drawRegion) return undefined
  const { drawing } = editor
  const shape = drawing && drawnGeometry(drawing.kind, drawing.steps.done)
  if (!shape || !isRegion(shape)) throw new DataError('NotFound', 'No region was drawn')
  return { shape, crs: layerSystem(documentOf(session)) }
}

function nameOf({ dataset }: AnalysisResult): string {
  const name = dataset?.trim()
  if (!name) throw new DataError('BadName', 'The result needs a name')
  return name
}
