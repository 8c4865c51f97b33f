import type OlMap from 'ol/Map'
import type OlView from 'ol/View'
import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef } from '../data/types'
import { layerSystem } from '../document/layerSystem'
import { type TileSource, tileSource } from '../document/tileSources'
import type { MapDocument, TileLayer } from '../document/types'
import type { Camera } from './camera'
import { type FlatLayer, flatLayers } from './flatLayers'
import type { Look, Painter } from './paint/picture'
import { createPicturePane, type PaneContent, type PaneLayer, type PicturePane } from './picturePane'
import { resolutionAt } from './projection'
import { createTilePane, type TilePane } from './tilePane'
import type { DrawnMap } from './types'

/** The layers of the shown document on the screen: as few pictures as their order allows, and online maps. */
export interface LayerStack {
  /** `camera` looks at the document, in its system; null while there is nothing to paint on. */
  show(
    document: MapDocument | null,
    camera: Camera | null,
    hidden: ReadonlyMap<string, number[]>,
    clearTexts: boolean,
  ): void
  follow(camera: Camera, resting: boolean): void
  /** Data have changed; without a name everything is fetched again. */
  refresh(ref?: DatasetRef): void
  /** Symbols have changed. */
  repaint(): void
  /** The providers of the online maps that are on the screen. */
  credits(view: OlView): string[]
  /** Data in view aren't all painted yet. Online maps count for nothing here: a network may never answer. */
  readonly busy: boolean
  hitsAt: DrawnMap['hitsAt']
}

export function createLayerStack(
  map: OlMap,
  data: Remote<DataService>,
  pathOf: (alias: string) => string | undefined,
  painter: Painter,
  onIdle: () => void,
): LayerStack {
  const pictures: PicturePane[] = []
  const tiles = new Map<string, TilePane & Pick<TileSource, 'address' | 'credit'>>()

  const remove = (pane: PicturePane | TilePane) => {
    map.removeLayer(pane.layer)
    pane.end()
  }
  const pictureAt = (place: number): PicturePane => {
    let pane = pictures[place]
    if (!pane) {
      pane = createPicturePane(data, pathOf, painter, onIdle)
      pictures.push(pane)
      map.addLayer(pane.layer)
    }
    return pane
  }
  const tilesOf = (name: string, source: TileSource): TilePane => {
    const present = tiles.get(name)
    if (present?.address === source.address) return present
    if (present) remove(present)
    const pane = Object.assign(createTilePane(source), { address: source.address, credit: source.credit })
    tiles.set(name, pane)
    map.addLayer(pane.layer)
    return pane
  }

  return {
    show(document, camera, hidden, clearTexts) {
      const parts = document ? partsOf(document, clearTexts) : []
      const online = new Set<string>()
      let used = 0
      for (const [place, part] of parts.entries()) {
        if ('source' in part) {
          online.add(part.flat.layer.name)
          const pane = tilesOf(part.flat.layer.name, part.source)
          pane.layer.setZIndex(place)
          adjust(pane, part.flat, document!)
          continue
        }
        const pane = pictureAt(used++)
        pane.layer.setZIndex(place)
        pane.show({ ...part, hidden }, camera)
      }
      pictures.splice(used).forEach(remove)
      for (const [name, pane] of tiles)
        if (!online.has(name)) {
          remove(pane)
          tiles.delete(name)
        }
      map.render()
    },
    follow(camera, resting) {
      for (const pane of pictures) pane.follow(camera, resting)
    },
    refresh(ref) {
      for (const pane of pictures) pane.forget(ref)
      if (!ref) for (const pane of tiles.values()) pane.refresh()
    },
    repaint() {
      for (const pane of pictures) pane.repaint()
    },
    credits: (view) =>
      [...tiles.values()].flatMap(({ layer, isSeen, credit }) =>
        credit && isSeen && layer.isVisible(view) ? [credit] : [],
      ),
    get busy() {
      return pictures.some((pane) => pane.busy)
    },
    async hitsAt(place, reach) {
      const found = (await Promise.all(pictures.map((pane) => pane.hitsAt(place, reach)))).flat()
      const top = found.findLastIndex(({ hides }) => hides)
      return new Map(
        found.map(({ name, hits, withoutRoom, isWords }, at) => [
          name,
          { hits, withoutRoom, isCovered: at < top && !isWords },
        ]),
      )
    },
  }
}

function adjust(pane: TilePane, { opacity, limits }: FlatLayer, { settings, crs }: MapDocument): void {
  const { clip, colorMode } = settings
  const greatest = Math.min(...limits.map(([limit]) => limit || Number.POSITIVE_INFINITY))
  const least = Math.max(0, ...limits.map(([, limit]) => limit))
  pane.layer.setOpacity(opacity)
  pane.layer.setExtent(clip ? [clip.left, clip.bottom, clip.right, clip.top] : undefined)
  pane.layer.setMaxResolution(greatest < Infinity ? resolutionAt(greatest * 1.000001, crs) : Infinity)
  pane.layer.setMinResolution(resolutionAt(least, crs))
  pane.color(colorMode)
}

export const lookOf = ({ settings }: MapDocument, clearTexts: boolean): Look => ({
  tone: { mode: settings.colorMode, fixed: settings.fixedColors },
  overlap: settings.overlap || !clearTexts,
  fixedMarkers: settings.fixedMarkerAngle,
  fixedTexts: settings.fixedTextAngle,
  readable: settings.fixedTextOrientation,
  clip: settings.clip,
})

type Part = Omit<PaneContent, 'hidden'> | { flat: FlatLayer; source: TileSource }

/**
 * The map from the bottom to the top: online maps by themselves, all neighbouring data in one picture. A map with an
 * online map has the packaged map of the world at its very bottom, for wherever tiles can't be had.
 */
function partsOf(document: MapDocument, clearTexts: boolean): Part[] {
  const common = {
    crs: document.crs,
    dataSystem: layerSystem(document),
    look: lookOf(document, clearTexts),
    antialias: document.settings.antialias,
  }
  const layers = flatLayers(document.layers)
  const online = layers.find(({ layer }) => layer.kind === 'tiles')
  const parts: Part[] = []
  let open: PaneLayer[] = online ? [{ ...online, layer: worldLayer() }] : []
  for (const each of layers) {
    const { layer } = each
    if (layer.kind !== 'tiles') {
      open.push({ ...each, layer })
      continue
    }
    const source = sourceOf(layer, document)
    if (!source) continue
    if (open.length) parts.push({ ...common, layers: open })
    open = []
    parts.push({ flat: each, source })
  }
  if (open.length) parts.push({ ...common, layers: open })
  return parts
}

function sourceOf(layer: TileLayer, { datasources }: MapDocument): TileSource | null {
  const link = datasources.find(({ alias }) => alias === layer.alias)
  return link ? tileSource(link, layer.dataset, layer.source) : null
}

let world: PaneLayer['layer'] | undefined

/** The same one as long as the language is, so that nobody takes it for a change. */
function worldLayer(): PaneLayer['layer'] {
  const language = document.documentElement.lang || navigator.language
  if (world?.kind !== 'world' || world.language !== language) {
    const folder = new URL(`${import.meta.env.BASE_URL}world`, location.href).href
    world = { kind: 'world', name: 'world', folder, language }
  }
  return world
}
