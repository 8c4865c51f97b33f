/** The one way of a map, or a layer of it, to text and back. Saving, cancelling, sharing and exporting all use it. */
import { cleanPath, isInside, resolvePath } from '@/platform/files/path'
import { DatasetType } from '../codes/DatasetType'
import { EngineType } from '../codes/EngineType'
import type { Bounds, CoordinateSystem, DatumTransformation } from '../geometry/types'
import { gridTheme, objectTheme } from '../theme/themeXml'
import { marksFirst } from './layerOrder'
import { newMap } from './newMap'
import {
  bygone,
  code,
  color,
  flag,
  type Kind,
  list,
  number,
  numbers,
  numberTable,
  optional,
  orNull,
  readRecord,
  record,
  records,
  type Shape,
  since,
  text,
  word,
  writeRecord,
} from './shape'
import { styleShape } from './styleShape'
import type { TileLevel, TileSource } from './tileSources'
import type {
  DatasourceLink,
  LayerGroup,
  MapDocument,
  MapLayer,
  MapSettings,
  MapViewState,
  RasterLayer,
  TileLayer,
  VectorLayer,
} from './types'
import { damaged, readXml, writeXml, type XmlElement } from './xml'

/**
 * Teams come to a new application device by device. One that doesn't know an entry of a record does without it and keeps it
 * in the file; only what it must not do without needs another number here, which it refuses.
 */
const version = '1'

/** File datasources are named from the account's folder on, so that the map opens in any account that has them. */
export function documentToXml(document: MapDocument, account: string): string {
  return writeXml(versioned(writeDocument(document, account)))
}

/**
 * Refuses files outside the account. Only what is in `open` may lie elsewhere: then the text names nothing that
 * the user hasn't opened already.
 */
export function documentFromXml(
  text: string,
  account: string,
  open: ReadonlyMap<string, string> = new Map(),
): MapDocument {
  return readDocument(readVersioned(text, 'map'), account, open)
}

/** As part of a larger file; files are named from `folder` on. */
export function writeDocument(document: MapDocument, folder: string): XmlElement {
  const datasources = document.datasources.map((link) => mapFile(link, (path) => pathFrom(folder, path)))
  const settings = { ...document.settings, transformation: document.crs.transformation ?? null }
  return writeRecord({ ...document, datasources, settings }, documentShape, 'map')
}

export function readDocument(
  element: XmlElement,
  folder: string,
  open: ReadonlyMap<string, string> = new Map(),
): MapDocument {
  const {
    settings: { transformation, ...settings },
    ...document
  } = readRecord(element, documentShape)
  const datasources = document.datasources.map((link) =>
    mapFile(link, (path) => (open.get(link.alias) === path ? path : resolvePath(folder, path))),
  )
  const crs = transformation ? { ...document.crs, transformation } : document.crs
  return { ...document, crs, settings, datasources, layers: marksFirst(document.layers) }
}

/** A layer with the online sources that it and its like need. Data files are known by their aliases alone. */
export interface SharedLayer {
  layer: MapLayer
  datasources: readonly DatasourceLink[]
}

export function layerToXml({ layer, datasources }: SharedLayer): string {
  const online = datasources.filter(({ engineType }) => engineType !== EngineType.PQB)
  return writeXml(versioned(writeRecord({ datasources: online, layers: [layer] }, sharedShape, 'layer')))
}

export function layerFromXml(text: string): SharedLayer {
  const { layers, datasources } = readRecord(readVersioned(text, 'layer'), sharedShape)
  if (layers.length !== 1) throw damaged('it holds no single layer')
  if (datasources.some(({ engineType }) => engineType === EngineType.PQB)) throw damaged('it names a file')
  return { layer: layers[0], datasources }
}

export function versioned(element: XmlElement): XmlElement {
  return { ...element, attributes: { version, ...element.attributes } }
}

/** The root of a file of ours, if it is what it should be. */
export function readVersioned(text: string, name: string): XmlElement {
  const root = readXml(text)
  if (root.name !== name) throw damaged(`it holds a <${root.name}>, not a <${name}>`)
  const { version: found, ...attributes } = root.attributes
  if (found !== version) throw damaged(`it was written by another version (${found})`)
  return { ...root, attributes }
}

function mapFile(link: DatasourceLink, change: (path: string) => string): DatasourceLink {
  return link.engineType === EngineType.PQB ? { ...link, server: change(link.server) } : link
}

function pathFrom(folder: string, path: string): string {
  const clean = cleanPath(path)
  return isInside(clean, folder) ? clean.slice(folder.length + 1) : clean
}

const bounds: Shape<Bounds> = { left: number, bottom: number, right: number, top: number }
const crs: Shape<Pick<CoordinateSystem, 'name' | 'code' | 'definition'>> = {
  name: text,
  code: optional(number),
  definition: text,
}

const common = {
  name: text,
  caption: text,
  visible: flag,
  minScale: number,
  maxScale: number,
  opacity: number,
}
const datasetKind = code([...new Set(Object.values(DatasetType))])

const layers: Kind<readonly MapLayer[]> = list(writeLayer, readLayer)

const group: Shape<Omit<LayerGroup, 'kind'>> = { ...common, layers }
const vector: Shape<Omit<VectorLayer, 'kind'>> = {
  ...common,
  alias: text,
  dataset: text,
  type: datasetKind,
  editable: flag,
  selectable: flag,
  snapable: flag,
  style: record(styleShape),
  filter: text,
  theme: optional(objectTheme),
}
const raster: Shape<Omit<RasterLayer, 'kind'>> = {
  ...common,
  alias: text,
  dataset: text,
  type: datasetKind,
  brightness: number,
  contrast: number,
  displayMode: number,
  stretchType: number,
  noData: orNull(color),
  theme: optional(gridTheme),
}
const tileLevel: Shape<TileLevel> = { name: text, pixel: number, left: number, top: number, side: number }
const tileSource: Shape<TileSource> = {
  address: text,
  grid: word(['mercator', 'degrees']),
  deepest: optional(number),
  credit: optional(text),
  levels: optional(records(tileLevel, 'level')),
  bounds: optional(record(bounds)),
  isObjects: optional(flag),
}
const tiles: Shape<Omit<TileLayer, 'kind'>> = {
  ...common,
  alias: text,
  dataset: text,
  source: optional(record(tileSource)),
}

function writeLayer(layer: MapLayer): XmlElement {
  switch (layer.kind) {
    case 'group':
      return writeRecord(layer, group, layer.kind)
    case 'vector':
      return writeRecord(layer, vector, layer.kind)
    case 'raster':
      return writeRecord(layer, raster, layer.kind)
    case 'tiles':
      return writeRecord(layer, tiles, layer.kind)
  }
}

function readLayer(element: XmlElement): MapLayer {
  const kind = element.name
  if (kind === 'group') return { kind, ...readRecord(element, group) }
  if (kind === 'vector') return { kind, ...readRecord(element, vector) }
  if (kind === 'raster') return { kind, ...readRecord(element, raster) }
  if (kind === 'tiles') return { kind, ...readRecord(element, tiles) }
  throw damaged(`<${kind}> is no kind of layer known to this version`)
}

const link: Shape<DatasourceLink> = {
  alias: text,
  server: text,
  engineType: number,
  driver: optional(text),
}
const viewState: Shape<MapViewState> = {
  center: numbers as Kind<number[]>,
  scale: number,
  angle: number,
  slant: number,
}

const transformation: Shape<DatumTransformation> = { method: number, parameters: numbers }

/** The transformation is part of the map's system, but has always been kept among the settings. */
interface KeptDocument extends MapDocument {
  settings: MapSettings & { transformation: DatumTransformation | null; magnifier?: undefined }
}

const usual = newMap().settings
const settings: Shape<KeptDocument['settings']> = {
  background: since(color, usual.background),
  colorMode: since(code([0, 1, 2, 3, 4]), usual.colorMode),
  fixedColors: since(numberTable, usual.fixedColors),
  antialias: since(flag, usual.antialias),
  overlap: since(flag, usual.overlap),
  fixedMarkerAngle: since(flag, usual.fixedMarkerAngle),
  fixedTextAngle: since(flag, usual.fixedTextAngle),
  fixedTextOrientation: since(flag, usual.fixedTextOrientation),
  magnifier: bygone,
  visibleScalesEnabled: since(flag, usual.visibleScalesEnabled),
  visibleScales: since(numbers, usual.visibleScales),
  dynamicProjection: since(flag, usual.dynamicProjection),
  transformation: orNull(record(transformation)),
  clip: orNull(record(bounds)),
}

const datasources = records(link, 'datasource')
const sharedShape: Shape<Pick<MapDocument, 'datasources' | 'layers'>> = { datasources, layers }

const documentShape: Shape<KeptDocument> = {
  name: text,
  crs: record(crs),
  view: record(viewState),
  settings: record(settings),
  datasources,
  layers,
}
