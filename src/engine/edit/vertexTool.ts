import { bendPlotTool } from './bendPlotTool'
import type { Editor, Tool } from './Editor'
import { moveVertexTool } from './moveVertexTool'

/** Moves the vertices of the edited object; a plot symbol follows with all of its form. */
export function vertexTool(editor: Editor): Tool {
  const plain = moveVertexTool(editor)
  const plots = bendPlotTool(editor)
  const fitting = () => (editor.subject?.feature.style?.plot ? plots : plain)
  return {
    ...plain,
    /** A corner does; a point of its own lies where it was let go. */
    get snaps() {
      return !editor.subject?.feature.geometry?.type.endsWith('Point')
    },
    dragStart: (touch) => fitting().dragStart!(touch),
    drag: (touch) => fitting().drag!(touch),
    dragEnd: (touch) => fitting().dragEnd!(touch),
    end() {
      plain.end!()
      plots.end!()
    },
  }
}
