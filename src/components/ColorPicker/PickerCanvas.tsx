import { useLayoutEffect, useRef } from 'react'

export interface PickerCanvasProps {
  radius: number
  /** Draws around the middle; lengths are layout units. Another function draws anew. */
  draw: (context: CanvasRenderingContext2D, radius: number) => void
}

/** A round drawing as sharp as the screen. */
export function PickerCanvas({ radius, draw }: PickerCanvasProps) {
  const canvas = useRef<HTMLCanvasElement>(null)
  useLayoutEffect(() => {
    const context = canvas.current?.getContext('2d')
    if (!context) return
    const scale = devicePixelRatio
    context.canvas.width = context.canvas.height = Math.ceil(2 * radius * scale)
    context.setTransform(scale, 0, 0, scale, radius * scale, radius * scale)
    draw(context, radius)
  }, [draw, radius])
  return <canvas ref={canvas} style={{ width: 2 * radius, height: 2 * radius }} />
}

/** All hues, clockwise from the right. */
export function hueGradient(context: CanvasRenderingContext2D): CanvasGradient {
  const gradient = context.createConicGradient(0, 0, 0)
  for (let hue = 0; hue <= 360; hue += 60) gradient.addColorStop(hue / 360, `hsl(${hue} 100% 50%)`)
  return gradient
}
