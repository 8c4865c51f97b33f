import { eraseRegion } from '../geometry/eraseRegion'
import { isRegion } from '../geometry/region'
import type { Editor, Tool } from './Editor'
import { shapeTool } from './shapeTool'

/** What a drawn region covers is cut out of the edited one. */
export function eraseByShapeTool(editor: Editor): Tool {
  return shapeTool(editor, 'region', async (drawn) => {
    await editor.reshape((geometry, layer) => {
      const eraser = layer.fromMap(drawn)
      return isRegion(geometry) && isRegion(eraser) ? eraseRegion(geometry, eraser) : null
    })
    return true
  })
}
