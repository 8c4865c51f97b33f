import { separation } from '../geometry/nearest'
import type { Geometry } from '../geometry/types'
import { type DrawnKind, drawnGeometry, drawnParts } from './drawing'
import { drawTool } from './drawTool'
import type { Editor, Tool } from './Editor'

/**
 * Draws a line or region that is used at once instead of being kept: with one stroke, or tap by tap. `use`
 * answers whether it was of use; a line tapped so far that wasn't can go on. A tapped region is complete when
 * its first corner is tapped again.
 */
export function shapeTool(
  editor: Editor,
  kind: Exclude<DrawnKind, 'point'>,
  use: (shape: Geometry) => Promise<boolean>,
): Tool {
  const drawing = drawTool(editor, kind, true)
  const { steps } = drawing
  const finish = async (isStroke: boolean) => {
    const shape = drawnGeometry(kind, steps.done)
    if (shape && ((await use(shape)) || isStroke)) steps.clear()
  }
  return {
    ...drawing,
    snaps: true,
    shows: 'outline',
    tap({ map, tolerance }) {
      const corners = drawnParts(steps.done).at(-1) ?? []
      const isClosed = kind === 'region' && corners.length > 2 && separation(corners[0], map) <= 2 * tolerance
      if (!isClosed) steps.add({ positions: [map] })
      if (kind === 'line' || isClosed) finish(false)
    },
    dragStart(touch) {
      steps.clear()
      return drawing.dragStart!(touch)
    },
    dragEnd(touch) {
      drawing.dragEnd!(touch)
      finish(true)
    },
  }
}
