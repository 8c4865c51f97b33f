import { type ClipBox, OScene } from '@/bridge/EngineBridge'
import { createListeners } from '@/platform/listeners'

export type BoxValue = keyof ClipBox

export interface ClipLayer {
  name: string
  /** It is cut. */
  selected: boolean
}

/** `X` and `Y` go from 0 to 360. */
export interface ClipSetting extends ClipBox {
  /** What is inside stays. */
  clipInner: boolean
  layers: readonly ClipLayer[]
}

interface Limit {
  least: number
  most?: number
  /** One press of a button. */
  step: number
  /** What a finger that leans to one side changes in a tenth of a second. */
  pace: number
  decimals: number
}

const angle = { least: 0, most: 360, step: 0.00001, pace: 0.000002, decimals: 6 }
const metres = { least: 1, step: 1, pace: 0.1, decimals: 0 }
export const limits: Record<BoxValue, Limit> = {
  length: metres,
  width: metres,
  height: metres,
  X: angle,
  Y: angle,
  Z: { least: 0, step: 0.5, pace: 0.05, decimals: 1 },
  zRot: { least: 0, most: 360, step: 1, pace: 1, decimals: 0 },
}

/** Fit to be read and typed. */
export function rounded<Box extends ClipBox>(box: Box): Box {
  const values = Object.entries(limits).map(([name, { decimals }]) => [
    name,
    Number(box[name as BoxValue].toFixed(decimals)),
  ])
  return { ...box, ...Object.fromEntries(values) }
}

export function within(name: BoxValue, value: number): number {
  const { least, most = Number.POSITIVE_INFINITY } = limits[name]
  return Number(Math.min(most, Math.max(least, value)).toFixed(6))
}

let present: ClipSetting | undefined
let following: Promise<void> | undefined
let timer: ReturnType<typeof setTimeout> | undefined
const listeners = createListeners()

function set(next?: ClipSetting): void {
  present = next
  listeners.tell()
}

/** The scene shows the latest setting as soon as it can, and leaves out what has passed meanwhile. */
function follow(): void {
  following ??= (async () => {
    for (let shown: ClipSetting | undefined; present && shown !== present; ) {
      shown = present
      await OScene.clipByBox(shown)
    }
  })()
    .catch((error: unknown) => console.warn(`The scene can't be cut: ${error}`))
    .finally(() => {
      following = undefined
    })
}

/** How the scene is cut now. Nothing: it is whole. */
export const clipSetting = {
  now: () => present,
  subscribe: listeners.add,
  /** The scene is cut so already. */
  begin: set,
  /** The scene follows at once, or after so many ms without another change. */
  change(changes: Partial<ClipSetting>, delay = 0): void {
    if (!present) return
    set({ ...present, ...changes })
    clearTimeout(timer)
    if (delay) timer = setTimeout(follow, delay)
    else follow()
  },
  async end(): Promise<void> {
    clearTimeout(timer)
    set()
    await following
    await OScene.clipSenceClear()
  },
}
