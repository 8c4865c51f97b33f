import TileLayer from 'ol/layer/Tile'
import { get } from 'ol/proj'
import XYZ from 'ol/source/XYZ'
import { createXYZ } from 'ol/tilegrid'
import TileGrid from 'ol/tilegrid/TileGrid'
import type { TileSource } from '../document/tileSources'
import type { ColorMode } from '../document/types'

/** Two tiles side by side make the world on level 1. */
const degreeGrid = new TileGrid({
  extent: [-180, -90, 180, 90],
  origin: [-180, 90],
  resolutions: Array.from({ length: 20 }, (_, level) => 360 / 256 / 2 ** level),
  minZoom: 1,
})
const mercatorGrid = createXYZ({ maxZoom: 22 })

/** How pictures from a server follow the map's colour mode. */
const filters: Record<ColorMode, string> = {
  0: '',
  1: 'grayscale(1) contrast(8)',
  2: 'grayscale(1)',
  3: 'grayscale(1) contrast(8) invert(1)',
  4: 'invert(1) hue-rotate(180deg)',
}

export interface TilePane {
  readonly layer: TileLayer<XYZ>
  readonly busy: boolean
  color(mode: ColorMode): void
  /** Asks again, also for what couldn't be fetched. */
  refresh(): void
}

/** An online map. Where a tile can't be fetched the pane stays open and what lies below is seen. */
export function createTilePane({ address, grid }: TileSource, onIdle: () => void): TilePane {
  const tileGrid = grid === 'degrees' ? degreeGrid : mercatorGrid
  const source = new XYZ({
    projection: get(grid === 'degrees' ? 'EPSG:4326' : 'EPSG:3857')!,
    tileGrid,
    tileUrlFunction: ([z, x, y]) =>
      address
        .replace('{z}', String(z))
        .replace('{x}', String(x))
        .replace('{-y}', String(2 ** z - 1 - y))
        .replace('{y}', String(y))
        .replace('{bbox}', tileGrid.getTileCoordExtent([z, x, y]).join(',')),
    transition: 150,
  })
  let loading = 0
  source.on('tileloadstart', () => loading++)
  source.on(['tileloadend', 'tileloaderror'], () => {
    loading--
    if (!loading) onIdle()
  })
  // Its own class keeps the map library from drawing another layer on the same canvas, which the filter would colour.
  const layer = new TileLayer({ source, className: `tiles-${++lastPane}`, preload: 1 })
  let filter = ''
  layer.on('postrender', ({ context }) => {
    if (context instanceof CanvasRenderingContext2D) context.canvas.style.filter = filter
  })
  return {
    layer,
    get busy() {
      return loading > 0
    },
    color(mode) {
      filter = filters[mode]
      layer.changed()
    },
    refresh: () => source.refresh(),
  }
}

let lastPane = 0
