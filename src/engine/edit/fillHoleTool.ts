import { holeAt } from '../geometry/holeAt'
import { isRegion } from '../geometry/region'
import type { Editor, Tool } from './Editor'

/** A tap into a hole of the edited region puts a new region there that fits exactly. */
export function fillHoleTool(editor: Editor): Tool {
  return {
    shows: 'outline',
    tap: ({ map }) =>
      editor.change(({ layer, feature: { geometry } }) => {
        const hole = geometry && isRegion(geometry) ? holeAt(geometry, layer.toData(map)) : null
        const id = editor.pending.newId()
        return hole ? [{ layer, id, before: null, after: { id, geometry: hole, values: {} } }] : []
      }),
  }
}
