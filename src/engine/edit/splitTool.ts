import type { Feature } from '../data/types'
import { linesOf } from '../geometry/lines'
import { isRegion } from '../geometry/region'
import { splitLineByLine } from '../geometry/splitLineByLine'
import { splitRegion } from '../geometry/splitRegion'
import type { Geometry, Line } from '../geometry/types'
import type { Editor, Tool } from './Editor'
import { shapeTool } from './shapeTool'

/**
 * A drawn line cuts the edited object, as soon as it goes right through. The largest part stays the object it
 * was; the others become new ones with the same fields.
 */
export function splitTool(editor: Editor): Tool {
  return shapeTool(editor, 'line', async (drawn) => {
    let isCut = false
    await editor.change(async ({ layer, feature }) => {
      const knife = linesOf(layer.fromMap(drawn))[0]
      const parts = feature.geometry ? await partsOf(feature.geometry, knife) : []
      if (parts.length < 2) return []
      isCut = true
      const [first, ...others] = parts.map((geometry): Feature => ({ ...feature, geometry }))
      return [
        { layer, id: feature.id, before: feature, after: first },
        ...others.map((part) => {
          const id = editor.pending.newId()
          return { layer, id, before: null, after: { ...part, id } }
        }),
      ]
    })
    return isCut
  })
}

async function partsOf(geometry: Geometry, knife: Line): Promise<Geometry[]> {
  if (isRegion(geometry)) return splitRegion(geometry, knife)
  if (geometry.type !== 'LineString') return [geometry]
  return splitLineByLine(geometry.coordinates, knife).map((coordinates) => ({
    type: 'LineString',
    coordinates,
  }))
}
