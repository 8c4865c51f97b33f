/*
 * Builds layers for datasets and online maps with their starting properties. Both constructors
 * first ask for a name that is free in the whole map, which then also serves as the caption. The
 * document is only read: until the caller adds the new layer, another call can give the same name
 * again.
 */
import { DatasetType } from '../codes/DatasetType'
import type { DatasetInfo } from '../data/types'
import { defaultStyle } from './defaultStyle'
import { allLayers } from './layerTree'
import type { TileSource } from './tileSources'
import type { DataLayer, MapDocument, RasterLayer, TileLayer } from './types'

const pictures: number[] = [DatasetType.IMAGE, DatasetType.GRID, DatasetType.DEM, DatasetType.MBImage]

const shown = { visible: true, minScale: 0, maxScale: 0, opacity: 1 }

/** A layer that shows a dataset, under a name that the map doesn't have yet. */
export function newLayer(
  document: MapDocument,
  alias: string,
  { name: dataset, type }: Pick<DatasetInfo, 'name' | 'type'>,
): DataLayer {
  if (type === DatasetType.TABULAR) throw new Error(`"${dataset}" is a table without shapes, not a layer`)
  const name = freeLayerName(document, `${dataset}@${alias}`)
  const common = { ...shown, name, caption: name, alias, dataset, type }
  if (pictures.includes(type)) return { ...common, ...plainPicture }
  // Vector layers inside groups count too; the first one of a map gets defaultStyle(0).
  const place = allLayers(document.layers).filter(({ layer }) => layer.kind === 'vector').length
  return {
    ...common,
    kind: 'vector',
    editable: false,
    selectable: true,
    snapable: true,
    style: defaultStyle(place),
    filter: '',
  }
}

const plainPicture: Pick<
  RasterLayer,
  'kind' | 'brightness' | 'contrast' | 'displayMode' | 'stretchType' | 'noData'
> = { kind: 'raster', brightness: 0, contrast: 0, displayMode: 0, stretchType: 0, noData: null }

export function newTileLayer(
  document: MapDocument,
  alias: string,
  dataset: string,
  source?: TileSource,
): TileLayer {
  // A source that is one map alone says its name once.
  const name = freeLayerName(document, dataset === alias ? dataset : `${dataset}@${alias}`)
  return { ...shown, kind: 'tiles', name, caption: name, alias, dataset, ...(source && { source }) }
}

/** "Roads@Field", then "Roads#1@Field": the ending stays, and no dataset can have such a name. */
export function freeLayerName(document: MapDocument, wanted: string): string {
  // Names inside groups are taken as well, since findLayer also accepts a name without its path.
  const taken = new Set(allLayers(document.layers).map(({ layer }) => layer.name))
  const at = wanted.lastIndexOf('@')
  const [start, end] = at < 0 ? [wanted, ''] : [wanted.slice(0, at), wanted.slice(at)]
  let name = wanted
  // With "Roads@Field" and "Roads#1@Field" taken, the result is "Roads#2@Field".
  for (let number = 1; taken.has(name); number++) name = `${start}#${number}${end}`
  return name
}
