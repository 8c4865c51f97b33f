/*
 * Measures lengths and areas in the scene, with undo and redo. The scene reports each result to
 * the callback that startMeasuring registers; the points are kept as JSON texts in the toolbar's
 * shared data. undo and redo move one text between two lists and have the scene draw the rest.
 * They then wait for the next report, so steps never overlap.
 */
import { OScene } from '@/bridge/EngineBridge'
import { setToolbarStatus, store } from '@/store'
import type { ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { measuredText } from '../measuredText'
import { isSceneOpen } from './sceneTouch'

/** A point as the scene reports it, with what all points up to it come to. */
interface Report {
  /** 0: no new point, only a new result. */
  x: number
  length?: number | string
  totalArea?: number | string
}

/**
 * One entry for each kind of measurement, keyed by its toolbar type. The keys also make up
 * MeasuringTool and decide what isMeasuring accepts, so a new kind starts here.
 */
const kinds = {
  MAP3D_TOOL_DISTANCEMEASURE: {
    start: OScene.setMeasureLineAnalyst,
    clear: OScene.clearLineAnalyst,
    result: ({ length }: Report) => measuredText(length, 'm'),
    nothing: '0m',
  },
  MAP3D_TOOL_SUERFACEMEASURE: {
    start: OScene.setMeasureSquareAnalyst,
    clear: OScene.clearSquareAnalyst,
    result: ({ totalArea }: Report) => measuredText(totalArea, '㎡'),
    nothing: '0㎡',
  },
}

export type MeasuringTool = keyof typeof kinds
export const isMeasuring = (type: ToolCode): type is MeasuringTool => type in kinds

/** Reported points as texts, in their order. */
interface Points {
  taken: readonly string[]
  /** Taken back, the last one last. */
  takenBack: readonly string[]
  /** The scene draws a step back or forth, and hasn't reported yet. */
  isMoving: boolean
}

const nothing: Points = { taken: [], takenBack: [], isMoving: false }
/**
 * The defaults fill in whatever the toolbar's data lacks, for instance after it has been emptied.
 */
const points = (): Points => ({ ...nothing, ...ToolbarDispatcher.getData<Points>() })

async function setPoints(next: Points): Promise<void> {
  // Runs before the first await, so the lists are up to date as soon as setPoints is called. The
  // callback relies on this when reports come in quick succession.
  ToolbarDispatcher.addData(next)
  await store.dispatch(
    setToolbarStatus({ canUndo: next.taken.length > 0, canRedo: next.takenBack.length > 0 }),
  )
}

const show = (result: string) => ToolbarDispatcher.getParams().showMeasureResult?.(true, result)

export async function startMeasuring(type: MeasuringTool): Promise<void> {
  if (!isSceneOpen()) return
  // Emptied before the scene can report, or the first point would join those of an earlier
  // measurement.
  await setPoints(nothing)
  await OScene.checkoutListener('startMeasure')
  await kinds[type].start({
    callback(report: Report) {
      const { taken, takenBack } = points()
      const text = JSON.stringify(report)
      // After an undo or redo the scene may report a point that is already listed. Comparing the
      // whole text keeps it from being added twice.
      const isNew = report.x !== 0 && !taken.includes(text)
      // Every report ends a pending step, even one without a new point. The points taken back are
      // kept, so redo still works after new ones.
      void setPoints({ taken: isNew ? [...taken, text] : taken, takenBack, isMoving: false })
      show(kinds[type].result(report))
    },
  })
  await ToolbarDispatcher.getParams().setToolbarVisible?.(true, type, {
    containerType: 'list',
    height: 0,
    isFullScreen: false,
  })
}

export async function undo(): Promise<void> {
  const { taken, takenBack, isMoving } = points()
  const last = taken.at(-1)
  // With a, b taken, b moves to the end of takenBack and only a is drawn. During a step, or with
  // nothing taken, the call is ignored.
  if (!isMoving && last) await move({ taken: taken.slice(0, -1), takenBack: [...takenBack, last] })
}

export async function redo(): Promise<void> {
  const { taken, takenBack, isMoving } = points()
  const last = takenBack.at(-1)
  if (!isMoving && last) await move({ taken: [...taken, last], takenBack: takenBack.slice(0, -1) })
}

/** The scene's report ends the step. */
async function move(next: Omit<Points, 'isMoving'>): Promise<void> {
  // isMoving is set before the scene is asked to draw, so its report can't come too early and be
  // overwritten.
  await setPoints({ ...next, isMoving: true })
  await OScene.displayDistanceOrArea(next.taken)
}

/** Begins anew with the same kind of measurement. */
export async function clearMeasure(type: ToolCode): Promise<void> {
  if (!isMeasuring(type)) return
  // The scene is cleared first, then the result returns to zero and both lists are emptied, which
  // also switches off undo and redo.
  await kinds[type].clear()
  show(kinds[type].nothing)
  await setPoints(nothing)
}

export async function endMeasuring(): Promise<void> {
  ToolbarDispatcher.getParams().showMeasureResult?.(false)
  await setPoints(nothing)
  await OScene.closeAnalysis()
}
