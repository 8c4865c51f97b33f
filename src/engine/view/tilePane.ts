import { buffer, type Extent } from 'ol/extent'
import type ImageTile from 'ol/ImageTile'
import TileLayer from 'ol/layer/Tile'
import { get, transformExtent } from 'ol/proj'
import type { TileSourceEvent } from 'ol/source/Tile'
import XYZ from 'ol/source/XYZ'
import type Tile from 'ol/Tile'
import { createXYZ } from 'ol/tilegrid'
import TileGrid from 'ol/tilegrid/TileGrid'
import { getUid } from 'ol/util'
import { network } from '@/platform/network'
import type { TileSource } from '../document/tileSources'
import type { ColorMode } from '../document/types'
import type { Bounds } from '../geometry/types'
import { keptTile, NoTile } from './keptTiles'
import { objectPicture, objectReach } from './objectPicture'

/** Two tiles side by side make the world on level 1. */
const degreeGrid = new TileGrid({
  extent: [-180, -90, 180, 90],
  origin: [-180, 90],
  resolutions: Array.from({ length: 20 }, (_, level) => 360 / 256 / 2 ** level),
  minZoom: 1,
})
/** The last level of servers that don't say. */
const DEEPEST = 22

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
  /** Some of its pictures are on the screen. */
  readonly isSeen: boolean
  color(mode: ColorMode): void
  /** Asks again, also for what couldn't be fetched. */
  refresh(): void
  end(): void
}

/** Milliseconds until what couldn't be fetched is tried again; each failure doubles them, up to the greatest. */
const pauses = { first: 10_000, greatest: 300_000 }

/** An online map. Where a tile can't be fetched the pane stays open and what lies below is seen. */
export function createTilePane(tiles: TileSource): TilePane {
  const { address, grid, levels, isObjects } = tiles
  const tileGrid = gridOf(tiles)
  const source = new XYZ({
    projection: get(grid === 'degrees' ? 'EPSG:4326' : 'EPSG:3857')!,
    tileGrid,
    tileUrlFunction: ([z, x, y]) =>
      address
        .replace('{z}', levels?.[z]?.name ?? String(z))
        .replace('{x}', String(x))
        .replace('{-y}', String(levels ? -1 - y : 2 ** z - 1 - y))
        .replace('{y}', String(y))
        .replace('{bbox}', () => {
          const extent = tileGrid.getTileCoordExtent([z, x, y])
          return (isObjects ? buffer(extent, objectReach * tileGrid.getResolution(z)) : extent).join(',')
        }),
    transition: 150,
    tileLoadFunction: isObjects ? loadObjects(tileGrid) : load,
  })
  // Its own class keeps the map library from drawing another layer on the same canvas, which the filter would colour.
  const layer = new TileLayer({ source, className: `tiles-${++lastPane}`, preload: 1 })
  let filter = ''
  let isSeen = false
  layer.on('postrender', ({ context, frameState }) => {
    isSeen = getUid(source) in (frameState?.usedTiles ?? {})
    if (context instanceof CanvasRenderingContext2D) context.canvas.style.filter = filter
  })
  return {
    layer,
    get isSeen() {
      return isSeen
    },
    color(mode) {
      filter = filters[mode]
      layer.changed()
    },
    refresh: () => source.refresh(),
    end: retryFailed(source),
  }
}

/** Nothing is asked for outside of what the map covers. */
function gridOf({ grid, deepest = DEEPEST, levels, bounds }: TileSource): TileGrid {
  const usual = grid === 'degrees' ? degreeGrid : createXYZ({ maxZoom: deepest })
  if (!levels && !bounds) return usual
  const extent = bounds && extentOf(bounds, grid)
  if (!levels)
    return new TileGrid({
      ...{ extent, origin: usual.getOrigin(0), resolutions: usual.getResolutions() },
      minZoom: usual.getMinZoom(),
    })
  return new TileGrid({
    extent,
    resolutions: levels.map(({ pixel }) => pixel),
    origins: levels.map(({ left, top }) => [left, top]),
    tileSizes: levels.map(({ side }) => side),
  })
}

function extentOf({ left, bottom, right, top }: Bounds, grid: TileSource['grid']): Extent {
  if (grid === 'degrees') return [left, bottom, right, top]
  // The squares of web maps end there.
  const [south, north] = [Math.max(bottom, -85.0511), Math.min(top, 85.0511)]
  return transformExtent([left, south, right, north], 'EPSG:4326', 'EPSG:3857')
}

/** Whether a server gives its tiles to this page, so that they can be kept, or to pictures only. */
const isOpen = new Map<string, boolean>()

function loadObjects(grid: TileGrid) {
  return async (tile: Tile, address: string): Promise<void> => {
    const image = (tile as ImageTile).getImage() as HTMLImageElement
    const place = tile.getTileCoord()
    const [pixel, side] = [grid.getResolution(place[0]!), Number(grid.getTileSize(place[0]!))]
    try {
      const text = await (await keptTile(address)).text()
      showIn(image, await objectPicture(text, grid.getTileCoordExtent(place), pixel, side))
    } catch (error) {
      console.warn(`Objects can't be shown: ${error}`)
      image.dispatchEvent(new Event('error'))
    }
  }
}

function showIn(image: HTMLImageElement, picture: Blob): void {
  image.src = URL.createObjectURL(picture)
  const free = () => URL.revokeObjectURL(image.src)
  image.addEventListener('load', free, { once: true })
  image.addEventListener('error', free, { once: true })
}

function load(tile: Tile, address: string): void {
  const image = (tile as ImageTile).getImage() as HTMLImageElement
  const { origin } = new URL(address, location.href)
  if (isOpen.get(origin) === false) {
    image.src = address
    return
  }
  keptTile(address).then(
    (picture) => {
      isOpen.set(origin, true)
      showIn(image, picture)
    },
    (error) => {
      if (error instanceof NoTile) return image.dispatchEvent(new Event('error'))
      // One that has given some only couldn't be reached for a moment.
      image.addEventListener('load', () => isOpen.has(origin) || isOpen.set(origin, false), { once: true })
      image.src = address
    },
  )
}

/**
 * In the field the network comes and goes. A single failed tile is asked for again now and then; only when it comes
 * are the others fetched anew, so that nobody loses tiles that are on the screen. Answers how to stop.
 */
function retryFailed(source: XYZ): () => void {
  const failed = new Set<Tile>()
  let pause = pauses.first
  let timer: ReturnType<typeof setTimeout> | undefined
  let asked: Tile | undefined
  const ask = () => {
    clearTimeout(timer)
    timer = undefined
    // Another one each time: a tile that the server doesn't have says nothing about the network.
    ;[asked] = failed
    if (!asked) return
    failed.delete(asked)
    asked.load()
  }
  source.on('tileloaderror', ({ tile }: TileSourceEvent) => {
    // After a day without a network these few tell as much as all.
    if (failed.size < 50) failed.add(tile)
    if (tile === asked) pause = Math.min(2 * pause, pauses.greatest)
    timer ??= setTimeout(ask, pause)
  })
  source.on('tileloadend', ({ tile }: TileSourceEvent) => {
    if (tile !== asked) return
    asked = undefined
    failed.clear()
    pause = pauses.first
    source.refresh()
  })
  const unwatch = network.onChange((isReachable) => {
    if (isReachable) ask()
  })
  return () => {
    clearTimeout(timer)
    unwatch()
  }
}

let lastPane = 0
