/*
 * Takes the vertex nearest to a tap out of the edited shape, unless it is more than twice the
 * tolerance away.
 */
import { deleteVertex } from '../geometry/deleteVertex'
import { nearestVertex } from '../geometry/nearest'
import type { Editor, Tool } from './Editor'

export function deleteVertexTool(editor: Editor): Tool {
  return {
    shows: 'vertices',
    tap({ map, tolerance }) {
      editor.reshape((geometry, layer) => {
        // Sought in map coordinates, as the tap is; the place found also serves for the data's own
        // geometry.
        const place = nearestVertex(layer.toMap(geometry), map)
        return place.away <= 2 * tolerance ? deleteVertex(geometry, place) : null
      })
    },
  }
}
