import { createListeners } from '@/platform/listeners'
import { type TransformationKind, TransformationMode } from '../codes/TransformationMode'
import type { Position } from '../geometry/types'
import type { DeviceSession } from '../session'
import { fitPairs, type PointPair } from './fitPairs'
import type { HalfMap } from './halfMap'

export type Side = 'original' | 'target'

/** A pair while it is being placed: either side may still be missing. */
export type LoosePair = { readonly [Name in Side]: Position | null }

interface State {
  readonly pairs: readonly LoosePair[]
  readonly mode: TransformationKind
  /** The pair that alone can be moved; −1: all of them. */
  readonly current: number
  /** Both halves move together. */
  readonly isLinked: boolean
  /** The share that the first half takes. */
  readonly split: number
  readonly halves: { readonly [Name in Side]: HalfMap | null }
}

const empty: State = {
  pairs: [],
  mode: TransformationMode.OFFSET,
  current: -1,
  isLinked: false,
  split: 0.5,
  halves: { original: null, target: null },
}

const loose: LoosePair = { original: null, target: null }

/** A registration under way: both maps, and the pairs that bring one to the other. */
export class ControlPoints {
  #state = empty
  readonly #listeners = createListeners()
  readonly onChange = this.#listeners.add

  get now(): State {
    return this.#state
  }

  set(changes: Partial<State>): void {
    this.#state = { ...this.#state, ...changes }
    this.#listeners.tell()
  }

  clear(): void {
    this.set(empty)
  }

  place(index: number, side: Side, position: Position): void {
    const pairs = [...this.now.pairs]
    while (pairs.length <= index) pairs.push(loose)
    pairs[index] = { ...pairs[index], [side]: position }
    this.set({ pairs })
  }

  /** The pairs after it move up. */
  remove(index: number): void {
    this.set({ pairs: this.now.pairs.filter((_, place) => place !== index) })
  }

  /** Where a new point of one side goes. */
  nextOf(side: Side): number {
    const { pairs, current } = this.now
    if (current >= 0) return current
    const free = pairs.findIndex((pair) => !pair[side])
    return free < 0 ? pairs.length : free
  }

  /** How far each pair is off, as long as there are more than enough of them to say. */
  errors(pairs: readonly LoosePair[] = this.now.pairs): (number | null)[] {
    const { mode } = this.now
    const whole = pairs.filter(isWhole)
    try {
      const errors = fitPairs(mode, whole).errors ?? []
      return pairs.map((pair) => (isWhole(pair) ? (errors[whole.indexOf(pair)] ?? null) : null))
    } catch {
      return pairs.map(() => null)
    }
  }
}

export const isWhole = (pair: LoosePair): pair is PointPair => pair.original !== null && pair.target !== null

const underWay = new WeakMap<DeviceSession, ControlPoints>()

export function controlPointsOf(session: DeviceSession): ControlPoints {
  const points = underWay.get(session) ?? new ControlPoints()
  underWay.set(session, points)
  return points
}
