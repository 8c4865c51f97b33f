/*
 * Maps action codes to functions that make the tool for a given editor, so loading the table makes
 * no tool yet. Some entries are such functions themselves, while `createTool` is called here with
 * a kind and a way of drawing and returns one. Codes may share an entry, as the two for free lines
 * do, and then behave alike. Looking up a code that isn't listed gives undefined, which the caller
 * has to expect.
 */
import { Action } from '../codes/Action'
import { measureTool } from '../measure/measureTool'
import { addVertexTool } from './addVertexTool'
import { createTool } from './createTool'
import { deleteVertexTool } from './deleteVertexTool'
import { drawHoleTool } from './drawHoleTool'
import type { Editor, Tool } from './Editor'
import { eraseByShapeTool } from './eraseByShapeTool'
import { eraseTool } from './eraseTool'
import { fillHoleTool } from './fillHoleTool'
import { moveTool } from './moveTool'
import { patchHoleTool } from './patchHoleTool'
import { selectByRectangleTool } from './selectByRectangleTool'
import { selectTool } from './selectTool'
import { splitTool } from './splitTool'
import { uniteTool } from './uniteTool'
import { vertexTool } from './vertexTool'

/** What fingers do for each action. An action without a tool leaves the map to panning. */
export const actionTools: Readonly<Record<number, (editor: Editor) => Tool>> = {
  [Action.SELECT]: selectTool,
  [Action.SELECT_BY_RECTANGLE]: selectByRectangleTool,

  [Action.CREATEPOINT]: createTool('point', false),
  [Action.CREATEPOLYLINE]: createTool('line', false),
  [Action.CREATEPOLYGON]: createTool('region', false),
  [Action.DRAWLINE]: createTool('line', true),
  [Action.FREEDRAW]: createTool('line', true),
  [Action.DRAWPLOYGON]: createTool('region', true),

  [Action.VERTEXEDIT]: vertexTool,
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

  // `measureTool` wants the editor and the kind in one call, so an arrow function holds the kind
  // until an editor is there.
  [Action.MEASURELENGTH]: (editor) => measureTool(editor, 'length'),
  [Action.MEASUREAREA]: (editor) => measureTool(editor, 'area'),
  [Action.MEASUREANGLE]: (editor) => measureTool(editor, 'angle'),
}
