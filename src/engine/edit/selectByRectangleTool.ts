/*
 * Turns a dragged rectangle into a selection across the touchable layers. The drag keeps its start
 * in screen coordinates and redraws the rectangle as an overlay; the end converts it to a map
 * region, collects what meets it layer by layer, and sets the selection. A single object then
 * becomes the edited one, while several leave none being edited, and a different event tells
 * listeners which case it was.
 */
import { EventConst } from '../codes/EventConst'
import type { Feature } from '../data/types'
import { layerSystem } from '../document/layerSystem'
import { boundsOf } from '../geometry/bounds'
import { meets } from '../geometry/meets'
import type { Region } from '../geometry/region'
import { selectedLayer, selectedObject } from '../selection'
import { askShown } from '../theme/askShown'
import type { DrawnMap, ScreenPoint } from '../view/types'
import { type EditLayer, editLayer } from './EditLayer'
import type { Editor, Tool } from './Editor'
import { touchableLayers } from './touchableLayers'

/** Far more than anybody can look through, and what a tablet still holds. */
const most = 100_000

/** A dragged rectangle selects everything that it touches, in all layers. */
export function selectByRectangleTool(editor: Editor): Tool {
  const { session } = editor
  let from: ScreenPoint = { x: 0, y: 0 }
  // Null takes the rectangle off the map.
  const show = (to: ScreenPoint | null) => {
    const { view } = session
    const items = view && to ? [{ geometry: rectangle(view, from, to), style: {} }] : []
    view?.setOverlay('rectangle', items)
  }
  return {
    // Any place will do as a start, since nothing has to lie under the finger.
    dragStart({ screen }) {
      from = screen
      return true
    },
    drag: ({ screen }) => show(screen),
    async dragEnd({ screen }) {
      show(null)
      const found = await objectsIn(editor, rectangle(session.view!, from, screen))
      // An empty rectangle leaves the selection and the edited object as they were.
      if (found.length === 0) return
      editor.selection.set(found.map(({ layer, features }) => [layer.path, features.map(({ id }) => id)]))
      const [{ layer, features }] = found
      // One object in all is meant: one in each of two layers already counts as several.
      if (found.length === 1 && features.length === 1) {
        editor.edit({ layer, feature: features[0] })
        session.events.emit(EventConst.MAP_GEOMETRY_SELECTED, selectedObject(layer, features[0]))
        return
      }
      const geometries = found.map((each) => ({
        layerInfo: selectedLayer(each.layer),
        ids: each.features.map(({ id }) => id),
      }))
      editor.edit(null)
      session.events.emit(EventConst.MAP_GEOMETRY_MULTI_SELECTED, { geometries })
    },
    end: () => show(null),
  }
}

/** On a turned map the finger's rectangle lies askew. */
function rectangle(view: DrawnMap, a: ScreenPoint, b: ScreenPoint): Region {
  // The first corner is repeated to close the ring. From (10, 10) to (50, 40) it runs through (50,
  // 10), (50, 40) and (10, 40) back to (10, 10).
  const corners = [a, { x: b.x, y: a.y }, b, { x: a.x, y: b.y }, a]
  return { type: 'Polygon', coordinates: [corners.map((corner) => view.toMap(corner))] }
}

/**
 * Goes through the layers one after another, so the result keeps their order, and leaves out those
 * without a match. The limit `most` holds for each layer, not for all together.
 */
async function objectsIn(editor: Editor, area: Region): Promise<{ layer: EditLayer; features: Feature[] }[]> {
  const { data, document, view } = editor.session
  const found: { layer: EditLayer; features: Feature[] }[] = []
  for (const { name } of touchableLayers(document!, view!.scale())) {
    // A layer that can't be opened is passed over, so that the others can still be selected from.
    const layer = await editLayer(editor.session, name).catch(() => null)
    if (!layer) continue
    const near = await askShown(layer.layer, (filter) =>
      data.featuresIn(layer.ref, boundsOf(area), layerSystem(document!), most, filter),
    )
    // The query went by the bounds of the area, which on a turned map reach beyond the rectangle,
    // so each shape is tested against the rectangle itself, in map coordinates.
    const features = near.filter(({ geometry }) => geometry && meets(layer.toMap(geometry), area))
    if (features.length > 0) found.push({ layer, features })
  }
  return found
}
