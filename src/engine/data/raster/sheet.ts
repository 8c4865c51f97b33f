let last: OffscreenCanvasRenderingContext2D | undefined

/**
 * A place to draw one tile on. The next tile takes the same one, since each canvas keeps its memory for long: read it at the
 * same stroke.
 */
export function sheet(width: number, height: number): OffscreenCanvasRenderingContext2D {
  if (last?.canvas.width !== width || last.canvas.height !== height) {
    last = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!
    last.globalCompositeOperation = 'copy'
  }
  return last
}
