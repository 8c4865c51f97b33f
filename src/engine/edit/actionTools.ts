import { Action } from '../codes/Action'
import { measureTool } from '../measure/measureTool'
import { addVertexTool } from './addVertexTool'
import { deleteVertexTool } from './deleteVertexTool'
import { drawHoleTool } from './drawHoleTool'
import { drawTool } from './drawTool'
import type { Editor, Tool } from './Editor'
import { eraseByShapeTool } from './eraseByShapeTool'
import { eraseTool } from './eraseTool'
import { fillHoleTool } from './fillHoleTool'
import { moveTool } from './moveTool'
import { moveVertexTool } from './moveVertexTool'
import { patchHoleTool } from './patchHoleTool'
import { selectByRectangleTool } from './selectByRectangleTool'
import { selectTool } from './selectTool'
import { splitTool } from './splitTool'
import { uniteTool } from './uniteTool'

/** What fingers do for each action. An action without a tool leaves the map to panning. */
export const actionTools: Readonly<Record<number, (editor: Editor) => Tool>> = {
  [Action.SELECT]: selectTool,
  [Action.SELECT_BY_RECTANGLE]: selectByRectangleTool,

  [Action.CREATEPOINT]: (editor) => drawTool(editor, 'point', false),
  [Action.CREATEPOLYLINE]: (editor) => drawTool(editor, 'line', false),
  [Action.CREATEPOLYGON]: (editor) => drawTool(editor, 'region', false),
  [Action.DRAWLINE]: (editor) => drawTool(editor, 'line', true),
  [Action.FREEDRAW]: (editor) => drawTool(editor, 'line', true),
  [Action.DRAWPLOYGON]: (editor) => drawTool(editor, 'region', true),

  [Action.VERTEXEDIT]: moveVertexTool,
  [Action.VERTEXADD]: addVertexTool,
  [Action.VERTEXDELETE]: deleteVertexTool,
  [Action.MOVE_GEOMETRY]: moveTool,

  [Action.ERASE_REGION]: eraseTool,
  [Action.UNION_REGION]: uniteTool,
  [Action.SPLIT_BY_LINE]: splitTool,
  [Action.DRAWREGION_ERASE_REGION]: eraseByShapeTool,
  [Action.DRAW_HOLLOW_REGION]: drawHoleTool,
  [Action.DRAWREGION_HOLLOW_REGION]: drawHoleTool,
  [Action.FILL_HOLLOW_REGION]: fillHoleTool,
  [Action.PATCH_HOLLOW_REGION]: patchHoleTool,

  [Action.MEASURELENGTH]: (editor) => measureTool(editor, 'length'),
  [Action.MEASUREAREA]: (editor) => measureTool(editor, 'area'),
  [Action.MEASUREANGLE]: (editor) => measureTool(editor, 'angle'),
}
