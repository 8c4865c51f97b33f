import { drawHole } from '../geometry/drawHole'
import { isRegion } from '../geometry/region'
import type { Editor, Tool } from './Editor'
import { shapeTool } from './shapeTool'

/** A region drawn inside the edited one becomes a hole. */
export function drawHoleTool(editor: Editor): Tool {
  return shapeTool(editor, 'region', async (drawn) => {
    await editor.reshape((geometry, layer) => {
      const hole = layer.fromMap(drawn)
      return isRegion(geometry) && isRegion(hole) ? drawHole(geometry, hole) : null
    })
    return true
  })
}
