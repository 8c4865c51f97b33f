import { DatasetType } from '../codes/DatasetType'
import { layerSystem } from '../document/layerSystem'
import type { VectorLayer } from '../document/types'
import { transformer } from '../geometry/crs'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import { flatLayers } from '../view/flatLayers'
import type { Callout } from '../view/types'
import { fileNames } from './mediaFields'
import type { SmallPictures } from './smallPictures'

const hasFiles = "MediaFilePaths <> ''"

/** Photos and films of the open map stand where their objects are, as long as their layer is seen. */
export class MediaCallouts {
  readonly #session: Session
  readonly #pictures: SmallPictures
  readonly #press: (layer: string, id: number) => void
  /** Callouts by the layer's name. */
  readonly #shown = new Map<string, readonly Callout[]>()
  /** The last question for the callouts of each layer. */
  readonly #asked = new Map<string, object>()
  readonly #hidden = new Set<string>()
  /** The map's system, as text: every change of the map makes another record of it. */
  #crs = ''

  constructor(session: Session, pictures: SmallPictures, press: (layer: string, id: number) => void) {
    this.#session = session
    this.#pictures = pictures
    this.#press = press
    session.onDocument(() => void this.follow())
    session.events.on('viewReplaced', () => this.#show())
    session.events.on('dataChanged', ({ path, dataset }) => {
      for (const layer of this.#wanted())
        if (layer.dataset === dataset && session.path(layer.alias) === path) void this.#load(layer)
    })
  }

  /** Whether the photos of a layer are seen, beside the layer itself. */
  set(name: string, isShown: boolean): Promise<void> {
    if (isShown) this.#hidden.delete(name)
    else this.#hidden.add(name)
    return this.follow()
  }

  clear(): void {
    this.#hidden.clear()
    for (const name of [...this.#asked.keys()]) this.#drop(name)
  }

  async follow(): Promise<void> {
    const { document } = this.#session
    const seen = new Set(flatLayers(document?.layers ?? []).map(({ layer }) => layer.name))
    // A layer that comes back brings its photos, by whatever way it comes.
    for (const name of [...this.#hidden]) if (!seen.has(name)) this.#hidden.delete(name)
    const wanted = this.#wanted()
    for (const name of [...this.#asked.keys()])
      if (!wanted.some((layer) => layer.name === name)) this.#drop(name)
    const crs = document ? JSON.stringify(layerSystem(document)) : ''
    const isMoved = crs !== this.#crs
    this.#crs = crs
    const late = wanted.filter(({ name }) => isMoved || !this.#asked.has(name))
    await Promise.all(late.map((layer) => this.#load(layer)))
  }

  /** The layers that may have photos to be seen, from the top to the bottom. */
  #wanted(): VectorLayer[] {
    const layers = flatLayers(this.#session.document?.layers ?? []).reverse()
    return layers.flatMap(({ layer }) =>
      layer.kind === 'vector' && layer.type === DatasetType.CAD && !this.#hidden.has(layer.name)
        ? [layer]
        : [],
    )
  }

  #drop(name: string): void {
    this.#asked.delete(name)
    this.#shown.delete(name)
    this.#show()
  }

  /** Photos of all layers together, the upper ones first: where several stand at one place, a finger reaches each. */
  #show(): void {
    const callouts = this.#wanted().flatMap(({ name }) => this.#shown.get(name) ?? [])
    this.#session.view?.setCallouts('media', callouts)
  }

  async #load(layer: VectorLayer): Promise<void> {
    const { name } = layer
    const asked = {}
    this.#asked.set(name, asked)
    try {
      const callouts = await this.#calloutsOf(layer)
      // Whoever has asked again meanwhile gets the later answer.
      if (this.#asked.get(name) !== asked) return
      this.#shown.set(name, callouts)
      this.#show()
    } catch (error) {
      if (this.#asked.get(name) === asked) this.#asked.delete(name)
      console.warn(`The photos of ${name} can't be shown: ${error}`)
    }
  }

  async #calloutsOf({ name, alias, dataset, filter }: VectorLayer): Promise<Callout[]> {
    const { data, account, document } = this.#session
    const ref = await openedDataset(this.#session, alias, dataset)
    const [{ bounds, crs }, fields] = await Promise.all([data.dataset(ref), data.fields(ref)])
    if (!document || !bounds || !fields.some((field) => field.name === 'MediaFilePaths')) return []
    const block = await data.view(ref, {
      bounds,
      crs,
      pixel: 1e-9,
      fields: ['MediaFilePaths', 'MediaName'],
      filter: filter ? `(${filter}) and ${hasFiles}` : hasFiles,
      thinning: 'none',
    })
    const way = transformer(crs, layerSystem(document))
    const text = (field: string, place: number) => {
      const { numbers, texts } = block.values[field] ?? {}
      return texts?.[numbers?.[place] ?? -1] ?? ''
    }
    const callouts = [...block.ids].flatMap((id, place): Callout[] => {
      const names = fileNames(text('MediaFilePaths', place))
      if (names.length === 0) return []
      const at = 2 * block.parts[block.objects[place]!]!
      const position = [block.coordinates[at]!, block.coordinates[at + 1]!]
      return [
        {
          place: way?.(position) ?? position,
          title: text('MediaName', place) || names[0]!,
          picture: () => this.#pictures.address(account, names[0]!),
          press: () => this.#press(name, id),
        },
      ]
    })
    // What came last is most likely looked for.
    return callouts.reverse()
  }
}
