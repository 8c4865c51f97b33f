/** Draws what a stage shows now. `place` brings its layout units to where they belong on the canvas. */
export function drawCanvases(context: CanvasRenderingContext2D, stage: HTMLElement, place: DOMMatrix): void {
  for (const canvas of stage.querySelectorAll('canvas')) {
    if (!canvas.width || !canvas.height) continue
    const { transform, width } = canvas.style
    const shown = width.endsWith('px') ? Number.parseFloat(width) / canvas.width : 1
    context.setTransform(place.multiply(new DOMMatrix(transform)).scale(shown))
    context.drawImage(canvas, 0, 0)
  }
}
