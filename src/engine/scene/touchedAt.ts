import * as Cesium from '@cesium/engine'
import type { ScreenPoint } from '../view/types'
import type { SceneStage, SceneThing } from './types'

/** An object of the scene that a finger has met. */
export interface Touched {
  thing: SceneThing
  /** Its key in the dataset that it comes from. */
  id?: number
  /** What the model or tile itself tells of it. */
  values: Record<string, unknown>
  /** Makes it stand out, and answers the way back. */
  light(): () => void
}

/** Laid over the object's own colours. */
const highlight = Cesium.Color.fromCssColorString('#FF9A1F')

export function touchedAt({ widget, things, draw }: SceneStage, { x, y }: ScreenPoint): Touched | null {
  const hit = widget.scene.pick(new Cesium.Cartesian2(x, y))
  const thing = [...things.values()].find(({ body }) => body === hit?.primitive)
  if (!thing || !('selectable' in thing.layer) || !thing.layer.selectable) return null
  const { body, houses } = thing
  const isFeature = hit instanceof Cesium.ModelFeature || hit instanceof Cesium.Cesium3DTileFeature
  const feature = isFeature ? hit : null
  /** Sets are only coloured by their features. */
  const colored = feature ?? (body instanceof Cesium.Model ? body : null)
  return {
    thing,
    ...(houses && feature instanceof Cesium.ModelFeature && { id: houses.ids[feature.featureId] }),
    values: Object.fromEntries(
      (feature?.getPropertyIds() ?? []).map((name) => [name, feature!.getProperty(name)]),
    ),
    light() {
      if (!colored) return () => {}
      const before = colored.color && Cesium.Color.clone(colored.color)
      colored.color = highlight
      draw()
      return () => {
        if (widget.isDestroyed() || body.isDestroyed()) return
        colored.color = before ?? Cesium.Color.WHITE
        draw()
      }
    },
  }
}
