/*
 * Measures lengths, areas and angles on the map and keeps count of the points, so that undo and
 * redo stay within the measurement. The engine calls the listener with each result; the listener
 * updates the count and shows the text. The counts live in the toolbar's data and are mirrored in
 * the store as canUndo and canRedo. While a step back or forth is under way, a flag tells its
 * result apart from that of a new point.
 */
import { Action, OMap } from '@/bridge/EngineBridge'
import { setToolbarStatus, store } from '@/store'
import { angleTransfer } from '@/utils/dataUtil'
import { StyleUtils } from '../../../StyleUtils'
import type { ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { measuredText } from '../measuredText'

/**
 * Taken from the listener that OMap.measureLength accepts, so it follows the bridge when the shape
 * of a result changes there.
 */
type Measurement = Parameters<Parameters<typeof OMap.measureLength>[0]>[0]

interface Measuring {
  /**
   * What clearMeasure sets to begin again without registering another listener.
   */
  action: number
  start(listener: (measurement: Measurement) => void): Promise<unknown>
  /** The result while there is no point. */
  nothing: string
  result(measurement: Measurement): string
}

const kinds = {
  MAP_TOOL_MEASURE_LENGTH: {
    action: Action.MEASURELENGTH,
    start: OMap.measureLength,
    nothing: '0m',
    result: ({ curResult }) => measuredText(curResult, 'm'),
  },
  MAP_TOOL_MEASURE_AREA: {
    action: Action.MEASUREAREA,
    start: OMap.measureArea,
    nothing: '0㎡',
    result: ({ curResult }) => measuredText(curResult, '㎡'),
  },
  MAP_TOOL_MEASURE_ANGLE: {
    action: Action.MEASUREANGLE,
    start: OMap.measureAngle,
    nothing: '0°',
    result: ({ curAngle }) => angleTransfer(curAngle, 6),
  },
} satisfies Record<string, Measuring>

export type MeasuringTool = keyof typeof kinds
/**
 * Narrows the code to a key of kinds, which lets callers index kinds without a cast.
 */
export const isMeasuring = (type: ToolCode): type is MeasuringTool => type in kinds

/** Points on the map, and those taken back that can still return. */
interface Points {
  taken: number
  takenBack: number
  /** The next result comes from a step back or forth, not from a new point. */
  isMoving: boolean
}

const nothing: Points = { taken: 0, takenBack: 0, isMoving: false }
/**
 * The defaults fill in whatever the toolbar's data lacks, so the counts are numbers even before
 * the first point.
 */
const points = (): Points => ({ ...nothing, ...ToolbarDispatcher.getData<Points>() })

/**
 * Changes the counts and the state of the buttons together. Going past it would leave undo or redo
 * enabled with nothing behind it.
 */
async function setPoints(next: Points): Promise<void> {
  ToolbarDispatcher.addData(next)
  await store.dispatch(setToolbarStatus({ canUndo: next.taken > 0, canRedo: next.takenBack > 0 }))
}

const show = (result: string | number) => ToolbarDispatcher.getParams().showMeasureResult?.(true, result)

export async function startMeasuring(type: MeasuringTool): Promise<void> {
  const { setToolbarVisible, showFullMap } = ToolbarDispatcher.getParams()
  showFullMap?.(true)
  show(0)
  // The counts are reset before the listener is registered, as it adds to what it finds.
  await setPoints(nothing)
  await StyleUtils.setDefaultMapControlStyle()
  await kinds[type].start((measurement) => {
    const { taken, isMoving } = points()
    // A new point ends the chance to redo. With two points taken and one taken back, the next tap
    // gives three taken and none taken back.
    if (!isMoving) void setPoints({ ...nothing, taken: taken + 1 })
    show(kinds[type].result(measurement))
  })
  await setToolbarVisible?.(true, type, { containerType: 'table', isFullScreen: false })
}

/** Begins anew with the same kind of measurement. */
export async function clearMeasure(type: ToolCode): Promise<void> {
  if (!isMeasuring(type)) return
  await OMap.setAction(kinds[type].action)
  show(kinds[type].nothing)
  await setPoints(nothing)
}

/** Without a point of its own to take back, a measurement must leave the map's past alone. */
export async function undo(type: ToolCode): Promise<void> {
  const { taken, takenBack, isMoving } = points()
  if (isMoving || taken === 0) return
  // The last point of an angle is not undone by a step; the measurement begins anew, which also
  // sets the text to '0°'.
  if (taken === 1 && type === 'MAP_TOOL_MEASURE_ANGLE') return clearMeasure(type)
  // From three points and none taken back this leads to two and one, and redo leads back to three
  // and none.
  await move(OMap.undo, { taken: taken - 1, takenBack: takenBack + 1 })
}

export async function redo(): Promise<void> {
  const { taken, takenBack, isMoving } = points()
  if (isMoving || takenBack === 0) return
  await move(OMap.redo, { taken: taken + 1, takenBack: takenBack - 1 })
}

async function move(step: () => Promise<boolean>, next: Omit<Points, 'isMoving'>): Promise<void> {
  // Raised before the step, because its result may reach the listener while the step is still
  // running and would be counted as a point. Undo and redo also return at once while it is set.
  // The finally lowers it even if the step fails, and the counts move only when the step reports
  // success.
  ToolbarDispatcher.addData({ isMoving: true })
  const isDone = await step().finally(() => ToolbarDispatcher.addData({ isMoving: false }))
  if (isDone) await setPoints({ ...next, isMoving: false })
}

export async function endMeasuring(): Promise<false> {
  ToolbarDispatcher.getParams().showMeasureResult?.(false)
  await setPoints(nothing)
  return false
}
