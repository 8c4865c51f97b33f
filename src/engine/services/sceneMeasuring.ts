import { createQueue } from '@/platform/queue'
import type { Position } from '../geometry/types'
import type { SceneSession } from '../scene/types'
import type { DeviceSession } from '../session'
import type { SceneTools } from './SceneTools'

/** A measured point, and what all points up to it come to: metres or square metres. */
export interface MeasuredPoint {
  /** 0: no new point, only a new result. */
  x: number
  y: number
  z: number
  length?: number
  totalArea?: number
}
interface Report {
  callback(point: MeasuredPoint): void
}

const color = '#E5533D'

/** Lengths and areas on the ground, point by point. */
export function createSceneMeasuringOperations(
  { data }: DeviceSession,
  scene: SceneSession,
  tools: SceneTools,
) {
  let kind: 'length' | 'totalArea' | null = null
  let positions: readonly Position[] = []
  let tell: (point: MeasuredPoint) => void = () => {}
  /** Grows with every change that isn't one more point: results of before aren't told any longer. */
  let turn = 0
  const inOrder = createQueue()

  const result = async (line: Position[]): Promise<number> => {
    const { groundLength, groundArea } = await import('../scene/groundSize')
    const { groundBelow } = await import('../scene/groundBelow')
    const ground = line.length > 1 ? await groundBelow(data, scene.document, line) : null
    return (kind === 'length' ? groundLength : groundArea)(line, ground)
  }
  const draw = (text = '') => {
    const last = positions.length - 1
    const shape = { kind: kind === 'length' ? 'line' : 'region', positions, color } as const
    const dots = positions.map((place, n) => ({
      ...({ kind: 'dot', positions: [place], color } as const),
      ...(n === last && { text }),
    }))
    tools.draw('measured', positions.length > 1 ? [shape, ...dots] : dots)
  }
  const show = (reported: Pick<MeasuredPoint, 'x' | 'y' | 'z'>) => {
    const [now, line, named] = [turn, [...positions], kind]
    draw()
    return inOrder(async () => {
      if (now !== turn || !named) return
      const value = await result(line)
      if (now !== turn) return
      if (line.length === positions.length) draw(labelOf(value, named))
      tell({ ...reported, [named]: value })
    })
  }
  const empty = async () => {
    turn++
    positions = []
    tools.draw('measured', [])
    return true
  }
  const start =
    (next: NonNullable<typeof kind>) =>
    async ({ callback }: Report) => {
      if (!scene.document) throw new Error('No scene is open')
      await empty()
      kind = next
      tell = callback
      return true
    }
  const stop = async () => {
    kind = null
    return empty()
  }

  tools.onTap.startMeasure = (hands, point) => {
    const place = kind && hands.placeAt(point)
    if (!place) return
    const [x, y] = place
    const z = hands.groundAt(place)
    positions = [...positions, [x, y, z]]
    // On the very meridian of Greenwich a point would pass for none.
    return show({ x: x || 1e-12, y, z })
  }
  tools.onEnd(() => void stop())

  return {
    setMeasureLineAnalyst: start('length'),
    setMeasureSquareAnalyst: start('totalArea'),
    /** Measures these reported points in place of the present ones. One report follows, also when none are left. */
    async displayDistanceOrArea(points: readonly string[]) {
      if (!kind) return false
      turn++
      positions = points.map((text) => {
        const { x, y, z = 0 } = JSON.parse(text) as MeasuredPoint
        return [x, y, z]
      })
      await show({ x: 0, y: 0, z: 0 })
      return true
    },
    clearLineAnalyst: empty,
    clearSquareAnalyst: empty,
    closeAnalysis: stop,
  }
}

/** As short as it can be read at a glance; the exact number stands beside the scene. */
function labelOf(value: number, kind: 'length' | 'totalArea'): string {
  if (!value) return ''
  const [unit, large, factor] = kind === 'length' ? ['m', 'km', 1000] : ['m²', 'km²', 1e6]
  const isLarge = value >= (factor as number)
  const number = isLarge ? value / (factor as number) : value
  return `${number.toFixed(isLarge ? 2 : number < 100 ? 1 : 0)} ${isLarge ? large : unit}`
}
