import type { Feature } from '../data/types'
import type { Selection } from '../selection'
import type { Session } from '../session'
import { type EditLayer, editLayer } from './EditLayer'
import { lookBy, selectedLook } from './looks'
import type { Touched } from './objectAt'
import type { PendingEdit } from './PendingEdit'
import { markedItems } from './shownEdit'

/** Beyond this many a map is one colour anyway, and a tablet has better things to do. */
const mostShown = 2000

/** In mm: callers ask for thinner lines, which nobody would see on a mark in the sun. */
const leastWidth = 0.2

/** Shows which objects are selected. */
export class Highlight {
  readonly #session: Session
  readonly #selection: Selection
  readonly #pending: PendingEdit
  /** Looks by layer path; the empty path stands for all others. */
  readonly #styles = new Map<string, string>()
  #selected: { layer: EditLayer; features: Feature[] }[] = []
  #loading = 0

  constructor(session: Session, selection: Selection, pending: PendingEdit) {
    this.#session = session
    this.#selection = selection
    this.#pending = pending
    selection.onChange(() => this.#load())
    session.events.on('dataChanged', ({ path, dataset }) => {
      if (this.#selected.some(({ layer: { ref } }) => ref.path === path && ref.dataset === dataset))
        this.#load()
    })
  }

  setStyle(layerPath: string, styleText: string): void {
    this.#styles.set(layerPath, styleText)
    this.show()
  }

  /** `but` is shown by somebody else. */
  show(but: Touched | null = null): void {
    const items = this.#selected.flatMap(({ layer, features }) => {
      const record = this.#styles.get(layer.path) ?? this.#styles.get('') ?? ''
      const { line, ...rest } = lookBy(selectedLook, record)
      const style = { ...rest, line: { ...line, width: Math.max(leastWidth, line.width) } }
      const changed = this.#pending.features(layer)
      return features
        .filter(({ id }) => id !== but?.feature.id || layer.path !== but.layer.path)
        .map((feature) => changed.find(({ id }) => id === feature.id) ?? feature)
        .flatMap((feature) => markedItems(layer, feature, style))
    })
    this.#session.view?.setOverlay('selection', items)
  }

  async #load(): Promise<void> {
    const loading = ++this.#loading
    const selected = await Promise.all(
      [...this.#selection.layers].map(async ([path, ids]) => {
        const layer = await editLayer(this.#session, path)
        const features = await this.#session.data.features(layer.ref, ids.slice(0, mostShown))
        return { layer, features }
      }),
    )
    if (loading !== this.#loading) return
    this.#selected = selected
    for (const { layer, features } of selected) {
      const there = new Set(features.map(({ id }) => id))
      const asked = this.#selection.ids(layer.path).slice(0, mostShown)
      const gone = asked.filter((id) => !there.has(id))
      if (gone.length > 0) this.#selection.drop(layer.path, gone)
    }
    this.show()
  }
}
