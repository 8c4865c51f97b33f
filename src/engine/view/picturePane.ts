import Layer from 'ol/layer/Layer'
import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef } from '../data/types'
import type { RasterLayer, VectorLayer } from '../document/types'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import { boundsOf, type Camera, contains, covers, placing, widened } from './camera'
import type { PaintedLayer, Painter, Picture } from './paint/picture'

export type PictureLayer = VectorLayer | RasterLayer

/** What a pane shows: layers from the bottom to the top, with the opacity of their groups worked in. */
export interface PaneContent {
  layers: readonly { layer: PictureLayer; opacity: number }[]
  crs: CoordinateSystem
  look: Omit<Picture, 'camera' | 'ratio' | 'layers'>
  hidden: ReadonlyMap<string, number[]>
}

/** Neighbouring layers of data in one picture, kept and moved while a finger moves the map. */
export interface PicturePane {
  /** The pane as the map library stacks it. */
  readonly layer: Layer
  show(content: PaneContent): void
  /** The data of this dataset have changed. */
  forget(ref: DatasetRef): void
  /** Looks whether the picture still serves; `resting` asks for an exact one. */
  follow(camera: Camera, resting: boolean): void
  readonly busy: boolean
  end(): void
}

interface Loaded {
  ref: DatasetRef
  bounds: Bounds
  pixel: number
  crs: string
}

/** Share of the view that is drawn beyond each edge. */
const margin = 0.2
/** Layers that answer later than this don't hold up the others. */
const patience = 200

export function createPicturePane(
  data: Remote<DataService>,
  pathOf: (alias: string) => string | undefined,
  painter: Painter,
  onIdle: () => void,
): PicturePane {
  const canvas = document.createElement('canvas')
  const element = document.createElement('div')
  element.append(canvas)
  Object.assign(element.style, { position: 'absolute', inset: '0', overflow: 'hidden' })
  Object.assign(canvas.style, { position: 'absolute', left: '0', top: '0', willChange: 'transform' })
  const screen = canvas.getContext('bitmaprenderer')!

  const id = nextPane++
  const loaded = new Map<string, Loaded>()
  let content: PaneContent | null = null
  let camera: Camera | null = null
  let resting = true
  let painted: { camera: Camera; content: PaneContent } | null = null
  let stale = false
  let working = false
  let ended = false

  const layer = new Layer({
    render: (frame) => {
      if (frame && painted) {
        const [width, height] = frame.size
        const { center, resolution, rotation } = frame.viewState
        canvas.style.transform = placing(painted.camera, { center, resolution, rotation, width, height })
      }
      return element
    },
  })

  const blockOf = (name: string) => `${id}:${name}`

  async function load({ layer }: PaneContent['layers'][number], from: PaneContent, view: Camera) {
    const path = pathOf(layer.alias)
    if (!path || layer.kind !== 'vector') return
    const ref = { path, dataset: layer.dataset }
    const wanted: Loaded = { ref, bounds: boundsOf(view), pixel: view.resolution, crs: from.crs.definition }
    const present = loaded.get(layer.name)
    if (present && serves(present, wanted)) return
    const block = await data.view(ref, { bounds: wanted.bounds, crs: from.crs, pixel: wanted.pixel })
    if (ended) return
    loaded.set(layer.name, wanted)
    await painter.keep(blockOf(layer.name), block)
  }

  async function work(): Promise<void> {
    if (working || ended) return
    working = true
    while (!ended && content && camera && outdated(camera)) {
      const now = content
      const view = widened(camera, margin)
      stale = false
      let waiting = now.layers.length
      const loads = now.layers.map((entry) =>
        load(entry, now, view)
          .catch((error: Error) => console.warn(`${entry.layer.name} can't be drawn: ${error.message}`))
          .finally(() => waiting--),
      )
      const all = Promise.all(loads)
      await Promise.race([all, new Promise((resolve) => setTimeout(resolve, patience))])
      await paint(now, view)
      if (waiting) {
        await all
        await paint(now, view)
      }
    }
    working = false
    onIdle()
  }

  async function paint(from: PaneContent, view: Camera): Promise<void> {
    const layers = from.layers.flatMap(({ layer, opacity }): PaintedLayer[] => {
      if (!loaded.has(layer.name) || layer.kind !== 'vector') return []
      const block = blockOf(layer.name)
      return [
        { kind: 'vector', block, style: layer.style, opacity, hidden: from.hidden.get(layer.name) ?? [] },
      ]
    })
    const ratio = Math.min(window.devicePixelRatio || 1, 2)
    const bitmap = await painter.paint({ ...from.look, camera: view, ratio, layers })
    if (ended) return bitmap.close()
    canvas.style.width = `${view.width}px`
    canvas.style.height = `${view.height}px`
    canvas.width = bitmap.width
    canvas.height = bitmap.height
    screen.transferFromImageBitmap(bitmap)
    painted = { camera: view, content: from }
    if (camera) canvas.style.transform = placing(view, camera)
    layer.changed()
  }

  function outdated(view: Camera): boolean {
    if (!painted || stale || painted.content !== content || !covers(painted.camera, view)) return true
    const zoom = painted.camera.resolution / view.resolution
    if (!resting) return zoom > 1.6 || zoom < 0.7
    return Math.abs(zoom - 1) > 1e-6 || painted.camera.rotation !== view.rotation
  }

  return {
    layer,
    show(next) {
      content = next
      for (const name of loaded.keys())
        if (!next.layers.some((entry) => entry.layer.name === name)) {
          loaded.delete(name)
          painter.drop(blockOf(name))
        }
      work()
    },
    forget(ref) {
      for (const [name, { ref: own }] of loaded)
        if (own.path === ref.path && own.dataset === ref.dataset) {
          loaded.get(name)!.pixel = 0
          stale = true
        }
      work()
    },
    follow(next, atRest) {
      camera = next
      resting = atRest
      if (outdated(next)) work()
    },
    get busy() {
      return working
    },
    end() {
      ended = true
      for (const name of loaded.keys()) painter.drop(blockOf(name))
    },
  }
}

let nextPane = 1

function serves(present: Loaded, wanted: Loaded): boolean {
  return (
    present.pixel === wanted.pixel &&
    present.crs === wanted.crs &&
    present.ref.path === wanted.ref.path &&
    present.ref.dataset === wanted.ref.dataset &&
    contains(present.bounds, wanted.bounds)
  )
}
