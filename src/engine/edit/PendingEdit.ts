import type { Feature } from '../data/types'
import type { ObjectStyle } from '../document/style'
import type { EditLayer } from './EditLayer'
import { Steps } from './Steps'

/** What an edit does to one object. An addition has no `before`, a deletion no `after`. */
export interface Change {
  layer: EditLayer
  id: number
  before: Feature | null
  after: Feature | null
  /** What counts of a changed object: the rest stays as others may have written it meanwhile. */
  part?: 'geometry' | 'style'
}

/** Changes that are shown but not yet written: steps of one or several changes each. */
export class PendingEdit extends Steps<readonly Change[]> {
  #lastNew = 0

  /** Ids of objects that no dataset knows yet. */
  newId(): number {
    return --this.#lastNew
  }

  /** What the steps come to: one change for each object that is not what it was. */
  get changes(): Change[] {
    return netChanges(this.done.flat())
  }

  /** Lets go of what has been written to a datasource. */
  forget(datasource: string): void {
    const left = this.done
      .map((step) => step.filter(({ layer }) => layer.ref.path !== datasource))
      .filter((step) => step.length > 0)
    this.clear()
    for (const step of left) this.add(step)
  }

  /** An object that got another look elsewhere is shown with it. */
  restyle({ ref }: EditLayer, id: number, style: ObjectStyle | undefined): void {
    if (this.count === 0) return
    this.rewrite((step) =>
      step.map((change) =>
        change.id === id && change.layer.ref === ref && change.after
          ? { ...change, after: { ...change.after, style } }
          : change,
      ),
    )
  }

  touches({ ref }: EditLayer, id: number): boolean {
    return this.done.some((step) => step.some((change) => change.id === id && change.layer.ref === ref))
  }

  /** The layer's objects, whichever layer they were touched in, as the edit leaves them, the newest first. */
  features({ ref }: EditLayer): Feature[] {
    const here = this.changes.filter(({ layer }) => layer.ref === ref)
    return here.flatMap(({ after }) => after ?? []).reverse()
  }
}

function netChanges(changes: readonly Change[]): Change[] {
  const net = new Map<string, Change>()
  for (const change of changes) {
    const { path, dataset } = change.layer.ref
    const key = `${change.id} ${dataset} ${path}`
    const first = net.get(key)
    net.set(key, first ? { ...change, before: first.before } : change)
  }
  return [...net.values()].filter(({ before, after }) => before !== after)
}
