/*
 * A tap becomes one change of two objects: the edited region grows by the touched one, which is
 * deleted. An empty list means that nothing changes.
 */
import { seenFrom, worldWidth } from '../geometry/aroundEarth'
import { boundsOf } from '../geometry/bounds'
import { isRegion, type Region } from '../geometry/region'
import { uniteRegions } from '../geometry/uniteRegions'
import type { Editor, Tool } from './Editor'
import { otherRegionAt } from './otherRegionAt'

/** A tap on another region of the same layer takes it into the edited one, which keeps its own fields. */
export function uniteTool(editor: Editor): Tool {
  return {
    shows: 'outline',
    tap: (touch) =>
      editor.change(async ({ layer, feature }) => {
        const other = await otherRegionAt(editor, touch, layer.ref)
        if (!other || !feature.geometry || !isRegion(feature.geometry)) return []
        // Regions may meet at the edge of the world: with a width of 360, a neighbour from -180 to
        // -178 moves to 180 to 182 beside an edited region starting at 179.
        const beside = seenFrom(other.geometry, boundsOf(feature.geometry).left, worldWidth(layer.crs))
        const geometry = await uniteRegions(feature.geometry, beside as Region)
        return [
          { layer, id: feature.id, before: feature, after: { ...feature, geometry } },
          { layer, id: other.feature.id, before: other.feature, after: null },
        ]
      }),
  }
}
