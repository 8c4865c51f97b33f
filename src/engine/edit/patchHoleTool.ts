import { patchHole } from '../geometry/patchHole'
import { isRegion } from '../geometry/region'
import type { Editor, Tool } from './Editor'

/** A tap into a hole of the edited region closes it: the region covers that place too. */
export function patchHoleTool(editor: Editor): Tool {
  return {
    shows: 'outline',
    tap: ({ map }) =>
      editor.reshape((geometry, layer) =>
        isRegion(geometry) ? patchHole(geometry, layer.toData(map)) : null,
      ),
  }
}
