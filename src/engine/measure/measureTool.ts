/*
 * Measures a line or region while it is drawn, by listening to the drawing tool and telling the
 * editor each new result. Nothing is told while no point is left or no document is open.
 */
import { drawnParts } from '../edit/drawing'
import { drawTool } from '../edit/drawTool'
import type { Editor, Tool } from '../edit/Editor'
import { withinEdges, worldWidth } from '../geometry/aroundEarth'
import { transformer, wgs84 } from '../geometry/crs'
import { type Measured, measure } from './measure'

/** Taps measure on the ellipsoid, whatever the map's system. What is drawn meanwhile is never kept. */
export function measureTool(editor: Editor, kind: Measured): Tool {
  const { session } = editor
  const drawing = drawTool(editor, kind === 'area' ? 'region' : 'line', false, {
    onChange() {
      // `drawing` is still being assigned while `drawTool` runs, so this callback must not be
      // called before that returns.
      const [line = []] = drawnParts(drawing.steps.done)
      if (line.length === 0 || !session.document) return
      const { crs } = session.document
      const way = transformer(crs, wgs84)
      const places = line.map((position) => withinEdges(position, worldWidth(crs)))
      editor.onMeasured(measure(kind, way ? places.map(way) : places))
    },
  })
  return drawing
}
