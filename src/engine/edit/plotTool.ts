import { controlPoints, plotGeometry } from '../plot/plotGeometry'
import type { PlotStyle } from '../plot/plotStyle'
import { type DrawTool, drawTool } from './drawTool'
import type { Editor, Tool } from './Editor'

/**
 * Draws plot symbols, which show from the least of their points on. Once there are as many as a symbol takes, a further tap
 * moves the last one. `layer` answers the path of the layer that keeps them.
 */
export function plotTool(
  editor: Editor,
  style: PlotStyle,
  layer: () => Promise<string>,
  mapName?: () => string,
): Tool {
  const { plot } = style
  const drawing = drawTool(editor, plot.shape ? 'line' : 'point', false, {
    look: () => style,
    onChange: () => editor.keepSafe(),
  })
  const { steps } = drawing
  const creates: DrawTool = {
    ...drawing,
    style,
    mapName,
    take() {
      const { done } = steps
      const drawn = drawing.take()
      if (!drawn) return null
      const geometry = plotGeometry(plot, controlPoints(drawn.geometry))
      // In place of what was begun since: points of two symbols would make neither.
      return { geometry, style, layer, giveBack: () => steps.load(done) }
    },
  }
  return {
    ...creates,
    tap(touch) {
      if (plot.shape && steps.done.length === plot.points[1]) void steps.undo()
      drawing.tap?.(touch)
    },
    creates,
  }
}
