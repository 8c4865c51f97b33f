import { Mesh, type Object3D, Points } from 'three'

/** Takes something out of the picture, and gives back what the graphics hold for it. */
export function dispose(thing: Object3D | undefined): void {
  thing?.removeFromParent()
  thing?.traverse((part) => {
    if (!(part instanceof Mesh || part instanceof Points)) return
    part.geometry.dispose()
    for (const paint of [part.material].flat()) paint.dispose()
  })
}
