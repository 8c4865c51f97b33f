import Layer from 'ol/layer/Layer'
import { Moved, type Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef } from '../data/types'
import type { RasterLayer, VectorLayer } from '../document/types'
import { sameSystem } from '../geometry/crs'
import type { Bounds, CoordinateSystem, Position } from '../geometry/types'
import { perMillimetre } from '../symbols/paths'
import { askShown } from '../theme/askShown'
import { shownCondition } from '../theme/shownCondition'
import { fieldsOf, kindOf } from '../theme/themeKinds'
import { askCounts } from './askCounts'
import { askRaster } from './askRaster'
import { boundsOf, type Camera, contains, covers, placing, widened } from './camera'
import { type FlatLayer, seenAt } from './flatLayers'
import { sampleOf } from './legend'
import type { Look, PaintedBlock, PaintedHits, PaintedLayer, Painter, Picture } from './paint/picture'
import { scaleAt } from './projection'

/** The packaged map of the world, as a layer of a pane. */
export interface WorldLayer {
  kind: 'world'
  name: string
  folder: string
  language: string
}

export interface PaneLayer extends Omit<FlatLayer, 'layer'> {
  layer: VectorLayer | RasterLayer | WorldLayer
}

/** What a pane shows, from the bottom to the top. */
export interface PaneContent {
  crs: CoordinateSystem
  /** The system that the data come in. */
  dataSystem: CoordinateSystem
  layers: readonly PaneLayer[]
  look: Look
  antialias: boolean
  /** Objects not to be drawn, by layer name. */
  hidden: ReadonlyMap<string, number[]>
}

/** Neighbouring layers of data in one picture, kept and moved while a finger moves the map. */
export interface PicturePane {
  /** The pane as the map library stacks it. */
  readonly layer: Layer
  /** Together with where the map is looked at, in its system; null while there is nothing to paint on. */
  show(content: PaneContent, camera: Camera | null): void
  /** The data of this dataset have changed, or of all. */
  forget(ref?: DatasetRef): void
  /** Something else than data has changed: symbols. */
  repaint(): void
  /** Looks whether the picture still serves; at rest it must be exact. */
  follow(camera: Camera, resting: boolean): void
  readonly busy: boolean
  /** What lies around a position in each layer of the picture, from the bottom to the top. */
  hitsAt(place: Position, reach: number): Promise<(PaintedHits & { name: string })[]>
  end(): void
}

interface Loaded {
  ref: DatasetRef
  /** The one that its numbers are of. */
  system: CoordinateSystem
  bounds: Bounds
  pixel: number
  /** Everything else that the answer depends on. */
  terms: string
}

/** Layers that answer later than this, in ms, don't hold up the others. */
const lateAfter = 200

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
  Object.assign(canvas.style, { position: 'absolute', left: '0', top: '0', transformOrigin: 'top left' })
  const screen = canvas.getContext('bitmaprenderer')!

  const id = ++lastPane
  const loaded = new Map<string, Loaded>()
  const complaints = new Set<string>()
  let content: PaneContent | null = null
  let camera: Camera | null = null
  let resting = true
  let painted: { camera: Camera; content: PaneContent; names: string } | null = null
  let stale = false
  /** How often data have changed: an answer that was under way meanwhile may be of before. */
  let changes = 0
  let working = false
  /** What is in view isn't all painted yet. */
  let incomplete = true
  let ended = false

  /** A picture of another system stays where it is seen until the next one comes. */
  const place = (view: Camera) => {
    if (painted && content && sameSystem(painted.content.crs, content.crs))
      canvas.style.transform = placing(painted.camera, view)
  }
  const layer = new Layer({
    render: (frame) => {
      if (frame) {
        const [width, height] = frame.size
        const { center, resolution, rotation } = frame.viewState
        place({ center, resolution, rotation, width, height })
      }
      return element
    },
  })

  const blockOf = (name: string) => `${id}:${name}`
  const seen = (from: PaneContent, view: Camera) => {
    const scale = scaleAt(view.resolution, from.crs)
    return from.layers.filter((each) => seenAt(each, scale))
  }
  const namesOf = (layers: readonly PaneLayer[]) => layers.map((each) => each.layer.name).join('\n')

  async function load({ layer }: PaneLayer, from: PaneContent, view: Camera): Promise<void> {
    if (layer.kind === 'world') return
    const path = pathOf(layer.alias)
    if (!path) throw new Error(`"${layer.alias}" isn't open`)
    const ref = { path, dataset: layer.dataset }
    const bounds = boundsOf(view)
    const pixel = view.resolution
    const needs = layer.theme && kindOf(layer.theme).needs
    const wanted =
      layer.kind === 'vector'
        ? { filter: layer.filter, fields: fieldsOf(layer.theme), width: widthOf(layer), ratio: ratioOf(from) }
        : {}
    const condition = shownCondition(layer.theme)
    const terms = JSON.stringify([from.dataSystem, wanted, needs, condition])
    const present = loaded.get(layer.name)
    const next: Loaded = { ref, system: from.dataSystem, bounds, pixel, terms }
    if (present && serves(present, next)) return
    const asked = changes
    const query = { bounds, crs: from.dataSystem, pixel, ...wanted }
    const block: PaintedBlock =
      layer.kind === 'raster'
        ? await askRaster(data, ref, { bounds, pixel }, from.dataSystem)
        : needs === 'counts'
          ? await askCounts(data, ref, query)
          : {
              kind: 'vector',
              block: await askShown(layer, (filter) => data.view(ref, { ...query, filter, thinning: needs })),
            }
    if (ended) return
    loaded.set(layer.name, { ...next, terms: asked === changes ? terms : '' })
    if (block.kind === 'vector' && block.block.provisional)
      data.renewed(ref).then(
        () => forget(ref),
        () => undefined,
      )
    await painter.keep(blockOf(layer.name), handedOver(block))
  }

  function complain(name: string, error: Error): void {
    const complaint = `${name} can't be drawn: ${error.message}`
    if (!complaints.has(complaint)) console.warn(complaint)
    complaints.add(complaint)
  }

  async function work(): Promise<void> {
    if (working) return
    working = true
    while (!ended && content && camera && (outdated(camera) || isNarrow(camera))) {
      const now = content
      // The first picture is of the screen alone: it comes in half the time, and its margin right after.
      const view = widened(camera, painted ? margin(camera) : 0)
      const { width, height } = camera
      incomplete ||= outdated(camera)
      const layers = seen(now, view)
      stale = false
      let waiting = layers.length
      const all = Promise.all(
        layers.map((each) =>
          load(each, now, view)
            .catch((error: Error) => complain(each.layer.name, error))
            .finally(() => waiting--),
        ),
      )
      await Promise.race([all, new Promise((resolve) => setTimeout(resolve, lateAfter))])
      try {
        await paint(now, layers, view, { width, height })
        if (waiting) {
          await all
          await paint(now, layers, view, { width, height })
        }
        incomplete = false
        onIdle()
      } catch (error) {
        // Painting the same again would fail again: the next change of map or view tries anew.
        console.error('The map could not be painted', error)
        break
      }
    }
    working = false
    incomplete = false
    onIdle()
  }

  const isNarrow = (view: Camera) => painted !== null && painted.camera.width <= view.width

  async function paint(
    from: PaneContent,
    layers: PaneLayer[],
    view: Camera,
    seen: Picture['screen'],
  ): Promise<void> {
    const ratio = ratioOf(from)
    const bitmap = await painter.paint({
      camera: view,
      screen: seen,
      crs: from.crs,
      ratio,
      look: from.look,
      layers: layers.flatMap((each) => paintedLayer(each, from)),
    })
    if (ended || !content || !sameSystem(from.crs, content.crs)) return bitmap.close()
    canvas.width = bitmap.width
    canvas.height = bitmap.height
    canvas.style.width = `${view.width}px`
    canvas.style.height = `${view.height}px`
    canvas.style.imageRendering = from.antialias ? '' : 'pixelated'
    screen.transferFromImageBitmap(bitmap)
    painted = { camera: view, content: from, names: namesOf(layers) }
    if (camera) place(camera)
  }

  function paintedLayer({ layer, opacity }: PaneLayer, from: PaneContent): PaintedLayer[] {
    if (layer.kind === 'world')
      return [{ kind: 'world', folder: layer.folder, language: layer.language, opacity }]
    const own = loaded.get(layer.name)
    if (!own || !sameSystem(own.system, from.dataSystem)) return []
    const block = blockOf(layer.name)
    if (layer.kind === 'raster') return [{ kind: 'raster', block, look: layer, opacity }]
    const { style, theme } = layer
    return [{ kind: 'vector', block, style, theme, opacity, hidden: from.hidden.get(layer.name) ?? [] }]
  }

  function outdated(view: Camera): boolean {
    if (!painted || stale || painted.content !== content || !covers(painted.camera, view)) return true
    const zoom = painted.camera.resolution / view.resolution
    if (!resting) return zoom > 1.6 || zoom < 0.7
    return (
      Math.abs(zoom - 1) > 1e-6 ||
      painted.camera.rotation !== view.rotation ||
      (painted.content.layers.some(namesRegions) && String(painted.camera.center) !== String(view.center)) ||
      painted.names !== namesOf(seen(content!, view))
    )
  }

  function forget(ref?: DatasetRef): void {
    const changed = ({ layer }: PaneLayer) =>
      layer.kind !== 'world' && (!ref || (layer.dataset === ref.dataset && pathOf(layer.alias) === ref.path))
    const names = content?.layers.filter(changed).map(({ layer }) => layer.name) ?? []
    if (!names.length) return
    for (const name of names) {
      const own = loaded.get(name)
      if (own) own.terms = ''
    }
    changes++
    stale = true
    work()
  }

  return {
    layer,
    show(next, view) {
      if (content && sameContent(content, next)) return
      content = next
      camera = view
      for (const name of loaded.keys())
        if (!next.layers.some((each) => each.layer.name === name)) {
          loaded.delete(name)
          painter.drop(blockOf(name))
        }
      work()
    },
    forget,
    repaint() {
      stale = true
      work()
    },
    follow(next, atRest) {
      camera = next
      resting = atRest
      if (outdated(next)) work()
    },
    get busy() {
      return working && (incomplete || (camera !== null && outdated(camera)))
    },
    async hitsAt(place, reach) {
      const names = painted?.names ? painted.names.split('\n') : []
      const found = await painter.hitsAt(names.map(blockOf), place, reach)
      return found.map((hits, at) => ({ ...hits, name: names[at] }))
    },
    end() {
      ended = true
      for (const name of loaded.keys()) painter.drop(blockOf(name))
    },
  }
}

let lastPane = 0

/** The painter takes the numbers themselves: a copy of so many would hold up the finger. The channel unwraps them. */
function handedOver(block: PaintedBlock): PaintedBlock {
  if (block.kind !== 'vector') return block
  const { ids, objects, parts, coordinates, shapes, grains } = block.block
  const numbers = [ids, objects, parts, coordinates, shapes, ...(grains ? [grains] : [])]
  const buffers = numbers.map((array) => array.buffer as ArrayBuffer)
  return new Moved(block, buffers) as unknown as PaintedBlock
}

/** Pixels of the device in a layout unit, as far as pictures are made of them. */
const ratioOf = ({ antialias }: PaneContent) => (antialias ? Math.min(window.devicePixelRatio || 1, 2) : 1)

/** In layout units; that of a region's border makes no difference. */
function widthOf({ type, style }: VectorLayer): number | undefined {
  const millimetres = { marker: style.marker.size, line: style.line.width, fill: undefined, text: undefined }
  const width = millimetres[sampleOf(type)]
  return width && width * perMillimetre
}

/** Share of the view that is drawn beyond each edge; a slanted stage reaches beyond the screen anyway. */
const margin = (camera: Camera) => (camera.width * camera.height > 2_500_000 ? 0.05 : 0.2)

/** Their names stand in the seen part of each, so they move along with the screen. */
const namesRegions = ({ layer }: PaneLayer) =>
  layer.kind === 'vector' &&
  layer.theme !== undefined &&
  'label' in layer.theme &&
  sampleOf(layer.type) === 'fill'

function serves(present: Loaded, wanted: Loaded): boolean {
  return (
    present.pixel === wanted.pixel &&
    present.terms === wanted.terms &&
    present.ref.path === wanted.ref.path &&
    present.ref.dataset === wanted.ref.dataset &&
    contains(present.bounds, wanted.bounds)
  )
}

function sameContent(one: PaneContent, other: PaneContent): boolean {
  return (
    one.layers.length === other.layers.length &&
    one.layers.every(({ layer, opacity, limits }, place) => {
      const match = other.layers[place]
      return layer === match.layer && opacity === match.opacity && String(limits) === String(match.limits)
    }) &&
    one.crs === other.crs &&
    one.antialias === other.antialias &&
    one.dataSystem === other.dataSystem &&
    one.hidden === other.hidden &&
    JSON.stringify(one.look) === JSON.stringify(other.look)
  )
}
