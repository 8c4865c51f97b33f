import { addVertex } from '../geometry/addVertex'
import { nearestOn } from '../geometry/nearest'
import type { Editor, Tool } from './Editor'

/** A tap on an edge puts a vertex there; the shape stays as it is until somebody moves it. */
export function addVertexTool(editor: Editor): Tool {
  return {
    shows: 'vertices',
    tap({ map, tolerance }) {
      editor.reshape((geometry, layer) => {
        if (geometry.type === 'Point' || geometry.type === 'MultiPoint') return null
        const { position, away } = nearestOn(layer.toMap(geometry), map)
        return away <= 2 * tolerance ? addVertex(geometry, layer.toData(position)) : null
      })
    },
  }
}
