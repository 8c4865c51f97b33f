import * as Cesium from '@cesium/engine'
import { files } from '@/platform/files/files'
import type { Remote } from '@/platform/worker/channel'
import { DataError } from '../data/DataError'
import type { DataService, DatasetRef } from '../data/types'
import { type Built, buildLayer } from './buildLayer'
import { reasonOf } from './reasonOf'
import type { SceneDocument, SceneFault, SceneLayer, SceneThing, Tinted } from './types'

interface Standing {
  layer: SceneLayer
  built?: Built
  isMade: boolean
  worn: Cesium.ImageryLayer[]
  /** The colour that was laid over it. */
  painted: Tinted
  /** Settled when it stands, or has failed. */
  made: Promise<void>
}

/** Brings the layers of a document onto the stage, touching only what differs. */
export class SceneLayers {
  readonly things = new Map<string, SceneThing>()
  readonly #widget: Cesium.CesiumWidget
  readonly #data: Remote<DataService>
  readonly #fail: (fault: SceneFault) => void
  readonly #standing = new Map<string, Standing>()
  /** Datasources that this scene has opened. */
  readonly #opened = new Map<string, Promise<unknown>>()
  readonly #flat: Cesium.TerrainProvider
  #document: SceneDocument | null = null
  /** What houses stand on. */
  #ground: DatasetRef | undefined
  #hasBodies = true

  constructor(widget: Cesium.CesiumWidget, data: Remote<DataService>, fail: (fault: SceneFault) => void) {
    this.#widget = widget
    this.#data = data
    this.#fail = fail
    this.#flat = widget.scene.terrainProvider
  }

  show(document: SceneDocument | null): void {
    this.#document = document
    const layers = document?.layers ?? []
    const ground = groundOf(layers)
    const isMoved = ground?.path !== this.#ground?.path || ground?.dataset !== this.#ground?.dataset
    this.#ground = ground
    for (const [name, standing] of this.#standing) {
      const next = layers.find((layer) => layer.name === name)
      const stays = next && isSameBuild(standing.layer, next) && !(isMoved && next.kind === 'regions')
      if (!stays) this.#take(name, standing)
    }
    for (const layer of layers) {
      const standing = this.#standing.get(layer.name)
      if (standing) standing.layer = layer
      else this.#put(layer, ground)
    }
    this.#arrange()
  }

  /** Or only the globe and what it wears. */
  showBodies(isShown: boolean): void {
    this.#hasBodies = isShown
    this.#arrange()
  }

  /** Layers that are still being made. */
  get pending(): number {
    return [...this.#standing.values()].filter(({ isMade }) => !isMade).length
  }

  /** What a layer covers, as the camera wants to know it. */
  reachOf(name: string): Cesium.BoundingSphere | Cesium.Rectangle | undefined {
    const built = this.#standing.get(name)?.built
    if (!built) return undefined
    if ('body' in built) return built.body.boundingSphere
    return built.pictures?.rectangle
  }

  /** Makes a layer anew out of its data as they are now. False when that fails. */
  async renew(name: string): Promise<boolean> {
    const standing = this.#standing.get(name)
    if (!standing) return false
    this.#take(name, standing)
    this.#put(standing.layer, this.#ground)
    await this.made(name)
    return this.#standing.get(name)?.built !== undefined
  }

  /** When this layer stands, or has failed. */
  made = (name: string): Promise<void> | undefined => this.#standing.get(name)?.made

  /** When all layers of the device stand, or have failed. */
  async built(): Promise<void> {
    const own = [...this.#standing.values()].filter(({ layer }) => !('url' in layer.source))
    await Promise.all(own.map(({ made }) => made))
  }

  async end(): Promise<void> {
    this.#document = null
    const opened = [...this.#opened]
    this.#opened.clear()
    // What is still being built reads them.
    await Promise.all([...this.#standing.values()].map(({ made }) => made))
    for (const [path, opening] of opened)
      await opening.then(() => this.#data.closeDatasource(path)).catch(() => {})
  }

  #put(layer: SceneLayer, ground: DatasetRef | undefined): void {
    const standing: Standing = { layer, isMade: false, worn: [], painted: {}, made: Promise.resolve() }
    this.#standing.set(layer.name, standing)
    const isWanted = () => !this.#widget.isDestroyed() && this.#standing.get(layer.name) === standing
    const make = async () => {
      await Promise.all([layer.source, ground && { data: ground }].map((source) => this.#open(source)))
      const built = await buildLayer(layer, { data: this.#data, ground })
      if (!isWanted()) return 'body' in built && built.body.destroy()
      standing.built = built
      this.#add(standing, built)
      this.#arrange()
    }
    const report = (error: Error) => {
      if (!isWanted()) return
      console.warn(`The layer ${layer.name} can't be shown: ${error?.message ?? error}`)
      this.#fail({ kind: 'layer', layer: layer.name, reason: reasonOf(error, layer) })
    }
    // What a busy device didn't come to may be there at the second look.
    const again = (error: Error) => {
      if (isWanted() && reasonOf(error, layer) === 'late') return make()
      throw error
    }
    standing.made = make()
      .catch(again)
      .catch(report)
      .finally(() => {
        standing.isMade = true
      }) as Promise<void>
  }

  async #open(source: SceneLayer['source'] | undefined): Promise<void> {
    if (source && 'path' in source && !(await files.exists(source.path)))
      throw new DataError('NotFound', `There is no ${source.path}`)
    if (!source || !('data' in source)) return
    const { path } = source.data
    const opening = this.#opened.get(path) ?? this.#data.openDatasource(path)
    this.#opened.set(path, opening)
    await opening.catch((error: unknown) => {
      this.#opened.delete(path)
      throw error
    })
  }

  #add({ layer, worn }: Standing, built: Built): void {
    const { scene } = this.#widget
    if ('body' in built) {
      scene.primitives.add(built.body)
      this.things.set(layer.name, { layer, ...built })
      const report = (error: Error) =>
        this.#fail({ kind: 'layer', layer: layer.name, reason: reasonOf(error, layer) })
      if (built.body instanceof Cesium.Model) built.body.errorEvent.addEventListener(report)
      else built.body.tileFailed.addEventListener(once(({ message }) => report(new Error(message))))
    } else if (built.pictures) worn.push(scene.imageryLayers.addImageryProvider(built.pictures))
  }

  #take(name: string, { built, worn }: Standing): void {
    const { scene } = this.#widget
    this.#standing.delete(name)
    this.things.delete(name)
    if (built && 'body' in built) scene.primitives.remove(built.body)
    for (const pictures of worn) scene.imageryLayers.remove(pictures)
  }

  /** What is seen, and in which order pictures lie on each other. */
  #arrange(): void {
    const { scene } = this.#widget
    let terrain = this.#flat
    for (const { name } of this.#document?.layers ?? []) {
      const standing = this.#standing.get(name)
      if (!standing?.built) continue
      const { layer, built, worn } = standing
      for (const pictures of worn) {
        pictures.show = layer.visible
        scene.imageryLayers.raiseToTop(pictures)
      }
      if ('terrain' in built && layer.visible) terrain = built.terrain
      const thing = this.things.get(name)
      if (!thing) continue
      thing.layer = layer
      thing.body.show = layer.visible && this.#hasBodies
      const { tint, opacity } = layer as Tinted
      // Who has touched it may have given it another colour for a while.
      if (tint === standing.painted.tint && opacity === standing.painted.opacity) continue
      standing.painted = { tint, opacity }
      paint(thing.body, standing.painted)
    }
    if (scene.terrainProvider !== terrain) scene.terrainProvider = terrain
    scene.requestRender()
  }
}

/** Lays a layer's colour over those that its model brings; without one these are seen again. */
function paint(body: SceneThing['body'], { tint, opacity = 1 }: Tinted): void {
  if (body instanceof Cesium.Model)
    body.color = tint ? Cesium.Color.fromCssColorString(tint).withAlpha(opacity) : Cesium.Color.WHITE
  else body.style = tint ? new Cesium.Cesium3DTileStyle({ color: `color("${tint}", ${opacity})` }) : undefined
}

/** The grid that is seen; the last one where all are hidden. */
function groundOf(layers: readonly SceneLayer[]): DatasetRef | undefined {
  const grids = layers.flatMap(({ kind, source, visible }) =>
    kind === 'terrain' && 'data' in source ? [{ ...source, visible }] : [],
  )
  return (grids.findLast(({ visible }) => visible) ?? grids.at(-1))?.data
}

/** Whether it can stay as it stands: what is seen and, but for models, what can be touched is changed in place. */
function isSameBuild(before: SceneLayer, after: SceneLayer): boolean {
  const plain = (layer: SceneLayer) =>
    JSON.stringify({
      ...layer,
      ...{ visible: true, tint: undefined, opacity: undefined },
      selectable: layer.kind === 'model' && layer.selectable,
    })
  return before === after || plain(before) === plain(after)
}

function once<T>(listener: (value: T) => void): (value: T) => void {
  let isTold = false
  return (value) => {
    if (!isTold) listener(value)
    isTold = true
  }
}
