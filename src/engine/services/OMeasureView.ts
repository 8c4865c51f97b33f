import { createQueue } from '@/platform/queue'
import type { ArStage } from '../ar/ArStage'
import { Draft, type DraftFiles, storeDrafts } from '../ar/Draft'
import { areaOf, lengthOf } from '../ar/measures'
import { type Drawn, PictureDrawing } from '../ar/PictureDrawing'
import { inDataset, shapesOf, storeShapes } from '../ar/storePlaces'
import { supportsAr } from '../ar/supportsAr'
import { middleOfRoom } from '../ar/tapsIn'
import { ArEvent } from '../codes/ArEvent'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import type { DatasetPlace } from '../workspace/shownLayer'

const modes: Record<string, Drawn> = {
  MEASURE_LINE: 'line',
  MEASURE_AREA: 'area',
  MEASURE_HEIGHT: 'height',
  DRAW_LINE: 'line',
  DRAW_AREA: 'area',
  DRAW_POINT: 'points',
}

/** Where the user is asked to look when a place is confirmed. */
const south = 180

/** In ms: how often the distance to what the device points at is told. */
const rhythm = 250

/**
 * Measures in the camera's picture and draws into datasets. Taps place points. What is drawn for a dataset is safe from the
 * first one on, and gets there also when the session ends before somebody saves it.
 */
function createMeasuring(session: Session, stage: ArStage, files: DraftFiles, tellsAim: boolean) {
  const { events } = session
  let drawn: Drawn = 'line'
  let target: DatasetPlace | undefined
  let draft: Draft | undefined
  let drawing: PictureDrawing | undefined
  let isFixed = false
  let isOn = true
  let leaving = Promise.resolve()
  const inTurn = createQueue()
  let aiming: ReturnType<typeof setInterval> | undefined

  /** Made when a page needs it: only one page at a time has the picture. */
  const tool = () => {
    drawing ??= new PictureDrawing(stage, {
      onChange() {
        keep()
        if (!tellsAim) return
        const { spots } = tool()
        events.emit(ArEvent.TOTAL_LENGTH, { total: lengthOf(spots) })
        events.emit(ArEvent.TOTAL_AREA, { totalArea: spots.length > 2 ? areaOf(spots) : 0 })
      },
      onHeight: (metres) => events.emit(ArEvent.HEIGHT, { currentHeight: `${metres.toFixed(2)}m` }),
      onMiss: () => events.emit(ArEvent.SEARCHING, undefined),
      onEnd() {
        isFixed = false
        save().catch((error: Error) => console.error(`A drawing waits to be stored: ${error.message}`))
      },
    })
    drawing.isOn = isOn
    return drawing
  }
  /** How far away the device points, and how far that is from the last point. */
  const tellAim = async () => {
    const { session: here } = stage
    const spot = await here?.pointAt(...middleOfRoom(here.room))
    if (!here || !spot) return events.emit(ArEvent.SEARCHING, undefined)
    events.emit(ArEvent.FOUND, undefined)
    events.emit(ArEvent.DISTANCE, { current: here.here().distanceTo(spot) })
    const last = drawing?.spots.at(-1)
    events.emit(ArEvent.TO_LAST, { tolast: last ? last.distanceTo(spot) : 0 })
  }
  const keep = () => {
    const { places, isPlaced } = tool()
    if (!target || drawn === 'height' || !isPlaced) return
    if (places.length === 0) return void draft?.remove()
    draft ??= new Draft(session, files, { ...target, shape: drawn })
    draft.keep({ all: [...places] })
  }
  const store = async (): Promise<boolean> => {
    if (!target || !drawing?.isPlaced || drawn === 'height') return false
    const shapes = await inDataset(session, target, shapesOf(drawn, drawing.places))
    if (shapes.length === 0) return false
    await storeShapes(session, target, shapes)
    drawing.reset()
    await draft?.remove()
    draft = undefined
    return true
  }
  /** A second tap on the button waits, and finds nothing left. */
  const save = () => inTurn(store)

  return {
    isSupportedARCore: async () => (await supportsAr()).kind !== undefined,
    async setMeasureMode(mode: string): Promise<void> {
      const known = modes[mode]
      if (!known) throw new Error(`There is no way to measure "${mode}"`)
      await leaving
      drawn = known
      tool().drawn = drawn
      if (tellsAim) aiming ??= setInterval(tellAim, rhythm)
    },
    /** What is drawn goes there. Answers how many drawings came out of earlier sessions that nobody could end. */
    async initMeasureCollector(alias: string, dataset: string): Promise<number> {
      await inTurn(() => {})
      const { path } = await openedDataset(session, alias, dataset)
      target = { path, alias, dataset }
      return storeDrafts(session, files)
    },
    /** Of the first place the device's compass says where it looks. Whoever confirms another one looks south. */
    async fixedPosition(_flag: boolean, lon: number, lat: number, _height: number): Promise<void> {
      tool().fix({ lon, lat, heading: isFixed ? south : undefined })
      isFixed = true
    },
    async setFlagType(type: 'PIN_BOWLING' | 'RED_FLAG'): Promise<void> {
      tool().mark = type === 'RED_FLAG' ? 'flag' : 'pin'
    },
    /** Sets a point where the middle of the picture points. */
    addNewRecord: () => tool().add(),
    undoDraw: async () => tool().undo(),
    clearAll: async () => tool().clear(),
    /** The next figure begins where this one ends. */
    continueFigure: async () => tool().goOn(),
    /** Whether something would be lost that was drawn for a dataset. */
    hasDrawing: async () => target !== undefined && tool().spots.length > 0,
    /** False when there is nothing to store yet. */
    saveDataset: save,

    /** While it is off, nothing can be drawn. What is there stays. */
    async setEnableSupport(next: boolean): Promise<void> {
      isOn = next
      if (drawing) drawing.isOn = next
    },
    startARSession: async () => stage.session?.resume(),
    endARSession: async () => stage.session?.pause(),
    /** Whatever nobody has saved or cleared is stored first. */
    dispose(): Promise<void> {
      clearInterval(aiming)
      aiming = undefined
      const end = () => {
        drawing?.end()
        drawing = target = draft = undefined
        isOn = true
      }
      leaving = save().then(end, (error: Error) => {
        // Its draft stays on the device.
        console.error(`A drawing waits to be stored: ${error.message}`)
        end()
      })
      return leaving
    },
  }
}

/** Lengths, areas and heights, and what is drawn for datasets. */
export function createOMeasureAreaView(session: Session, stage: ArStage, files: DraftFiles) {
  const { continueFigure, ...operations } = createMeasuring(session, stage, files, false)
  return { ...operations, continuousDraw: continueFigure }
}

/** Lengths and areas from point to point, with the distance to what the device points at. */
export function createOMeasureView(session: Session, stage: ArStage, files: DraftFiles) {
  const { continueFigure: _, ...operations } = createMeasuring(session, stage, files, true)
  return operations
}
