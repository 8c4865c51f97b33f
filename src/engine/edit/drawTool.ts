import type { Value } from '../data/types'
import { boundsAround } from '../geometry/bounds'
import { separation } from '../geometry/nearest'
import { simplify } from '../geometry/simplify'
import type { Geometry, Line } from '../geometry/types'
import type { PlotStyle } from '../plot/plotStyle'
import { contains } from '../view/camera'
import type { OverlayItem, Touch } from '../view/types'
import { DrawnSteps } from './DrawnSteps'
import { type DrawnKind, type DrawnStep, drawnGeometry, drawnObjects, drawnParts } from './drawing'
import type { Drawing, Editor, Tool } from './Editor'
import type { Steps } from './Steps'

export interface DrawTool extends Tool {
  readonly kind: DrawnKind
  readonly steps: Steps<DrawnStep>
  /** Of the plot symbol that it draws, if it does. */
  readonly style?: PlotStyle
  /** What the layer is named after that the first plot symbol of a map makes. */
  mapName?(): string
  /** What a drawing that goes on had for its fields when it was left behind. */
  values?: Record<string, Value>
  /** Goes on where a drawing ended that was left behind. */
  resume(steps: readonly DrawnStep[]): void
  /** Null while what is drawn is no object yet. */
  take(): Drawing | null
  end(): void
}

export interface DrawOptions {
  look?: () => OverlayItem['style']
  /** The group of overlay items that shows the drawing. */
  overlay?: string
  onChange?: () => void
}

/** How far a finger must move before its path gets another position, in layout units. */
const strokeStep = 2

/** Draws a point, line or region: tap by tap, or `free` along the finger's path. */
export function drawTool(
  editor: Editor,
  kind: DrawnKind,
  free: boolean,
  { look = () => ({}), overlay = 'drawing', onChange = () => {} }: DrawOptions = {},
): DrawTool {
  const view = () => editor.session.view
  let stroke: Line = []
  const steps = new DrawnSteps(editor.session, () => {
    view()?.setOverlay(overlay, drawnItems())
    editor.lendHistory()
    onChange()
  })
  const drawnItems = () => {
    const loose = drawnParts(steps.done).filter((part) => part.length < (kind === 'region' ? 3 : 2))
    const shapes: Geometry[] = [
      ...drawnObjects(kind, steps.done),
      ...(kind === 'point' ? [] : loose.map(looseEnd)),
    ]
    const style = look()
    return shapes.map((geometry) => ({ geometry, style, handles: !free && kind !== 'point' }))
  }
  const showStroke = () => {
    const line: Geometry = { type: 'LineString', coordinates: stroke }
    view()?.setOverlay('stroke', stroke.length > 1 ? [{ geometry: line, style: look() }] : [])
  }
  const endStroke = ({ tolerance }: Touch) => {
    const pixel = view()?.pixel() ?? 0
    const drawn = simplify(stroke, pixel)
    stroke = []
    showStroke()
    const length = drawn.slice(1).reduce((sum, position, n) => sum + separation(position, drawn[n]), 0)
    // A second finger on its way to a pinch leaves a short scratch that nobody meant.
    if (length < tolerance) return
    const before = drawnParts(steps.done).at(-1)?.at(-1)
    const goesOn = kind === 'line' && before && separation(before, drawn[0]) <= 2 * tolerance
    steps.add(goesOn ? { positions: drawn.slice(1) } : { positions: drawn, apart: true })
  }
  const byStroke: Tool = {
    dragStart(touch) {
      stroke = [touch.map]
      return true
    },
    drag({ map }) {
      if (separation(stroke[stroke.length - 1], map) < strokeStep * (view()?.pixel() ?? 0)) return
      stroke.push(map)
      showStroke()
    },
    dragEnd: endStroke,
  }
  const byTaps: Tool = {
    // Each single point lies where it was touched, however near another one is.
    snaps: kind !== 'point',
    tap({ map }) {
      const last = steps.done.at(-1)?.positions.at(-1)
      // A second tap on the same place would be a step that undo takes back without anybody seeing it.
      if (!last || separation(last, map) > 0) steps.add({ positions: [map] })
    },
  }
  return {
    ...(free ? byStroke : byTaps),
    kind,
    steps,
    resume(before) {
      steps.load(before)
      const end = before.at(-1)?.positions.at(-1)
      const map = view()
      if (end && map && !contains(map.bounds(), boundsAround(end, 0))) map.moveTo({ center: end })
    },
    take() {
      const geometry = drawnGeometry(kind, steps.done)
      if (!geometry) return null
      const { done } = steps
      steps.clear()
      const giveBack = () => {
        for (const step of done) steps.add(step)
      }
      return { geometry, giveBack }
    },
    end() {
      stroke = []
      showStroke()
      steps.clear()
    },
  }
}

/** One tap of a line, or two of a region: not an object yet, but to be seen. */
function looseEnd(part: Line): Geometry {
  return part.length === 1
    ? { type: 'Point', coordinates: part[0] }
    : { type: 'LineString', coordinates: part }
}
