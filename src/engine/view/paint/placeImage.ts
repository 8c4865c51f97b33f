/*
 * Draws pixels scaled to their map bounds, turned with the camera about their top left corner.
 */
import type { Bounds } from '../../geometry/types'
import type { Context } from '../../symbols/paths'
import { type Camera, toScreen } from '../camera'

/** Lays pixels over their bounds on the map. */
export function placeImage(context: Context, camera: Camera, pixels: ImageData, bounds: Bounds): void {
  // `putImageData` ignores translation, rotation and scale, so the pixels go through a canvas that
  // `drawImage` can transform.
  const image = new OffscreenCanvas(pixels.width, pixels.height)
  image.getContext('2d')!.putImageData(pixels, 0, 0)
  const { x, y } = toScreen(camera, [bounds.left, bounds.top])
  context.save()
  context.translate(x, y)
  context.rotate(camera.rotation)
  const width = (bounds.right - bounds.left) / camera.resolution
  const height = (bounds.top - bounds.bottom) / camera.resolution
  context.drawImage(image, 0, 0, width, height)
  context.restore()
}
