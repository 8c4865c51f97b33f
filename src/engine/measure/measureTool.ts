import { drawnParts } from '../edit/drawing'
import { drawTool } from '../edit/drawTool'
import type { Editor, Tool } from '../edit/Editor'
import { transformer, wgs84 } from '../geometry/crs'
import { type Measured, measure } from './measure'

/** Taps measure on the ellipsoid, whatever the map's system. What is drawn meanwhile is never kept. */
export function measureTool(editor: Editor, kind: Measured): Tool {
  const { session } = editor
  const drawing = drawTool(editor, kind === 'area' ? 'region' : 'line', false, {
    onChange() {
      const [line = []] = drawnParts(drawing.steps.done)
      if (line.length === 0 || !session.document) return
      const way = transformer(session.document.crs, wgs84)
      editor.onMeasured(measure(kind, way ? line.map(way) : line))
    },
  })
  return drawing
}
