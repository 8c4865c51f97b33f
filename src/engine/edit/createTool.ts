import type { DrawnKind } from './drawing'
import { drawTool } from './drawTool'
import type { Editor, Tool } from './Editor'

/** Draws a new object, which is written with the edit. */
export const createTool =
  (kind: DrawnKind, free: boolean) =>
  (editor: Editor): Tool => {
    const drawing = drawTool(editor, kind, free, { onChange: () => editor.keepSafe() })
    return { ...drawing, creates: drawing }
  }
