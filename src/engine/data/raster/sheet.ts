const last = new Map<boolean, OffscreenCanvasRenderingContext2D>()

/**
 * A place to draw one tile on. The next tile takes the same one, since each canvas keeps its memory for long: read it at the
 * same stroke. What is packed without `alpha` takes less room.
 */
export function sheet(width: number, height: number, alpha = true): OffscreenCanvasRenderingContext2D {
  const known = last.get(alpha)
  if (known?.canvas.width === width && known.canvas.height === height) return known
  const made = new OffscreenCanvas(width, height).getContext('2d', { alpha, willReadFrequently: true })!
  made.globalCompositeOperation = 'copy'
  last.set(alpha, made)
  return made
}
