import type { SceneLayer, SceneSession } from '../scene/types'

/** Takes a layer out of the open scene. False when none is meant. */
export function removeSceneLayer(scene: SceneSession, isMeant: (layer: SceneLayer) => boolean): boolean {
  const layers = scene.document?.layers ?? []
  const others = layers.filter((layer) => !isMeant(layer))
  if (others.length === layers.length) return false
  scene.change((document) => ({ ...document, layers: others }))
  return true
}
