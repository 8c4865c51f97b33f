import { eraseRegion } from '../geometry/eraseRegion'
import { isRegion } from '../geometry/region'
import type { Editor, Tool } from './Editor'
import { otherRegionAt } from './otherRegionAt'

/** A tap on another region cuts what it covers out of the edited one. The other one stays. */
export function eraseTool(editor: Editor): Tool {
  return {
    shows: 'outline',
    tap: (touch) =>
      editor.change(async ({ layer, feature }) => {
        const other = await otherRegionAt(editor, touch)
        if (!other || !feature.geometry || !isRegion(feature.geometry)) return []
        const eraser = layer.fromMap(other.layer.toMap(other.geometry))
        const geometry = isRegion(eraser) ? await eraseRegion(feature.geometry, eraser) : null
        return geometry ? [{ layer, id: feature.id, before: feature, after: { ...feature, geometry } }] : []
      }),
  }
}
