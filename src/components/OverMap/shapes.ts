export interface ScreenPoint {
  x: number
  y: number
}

/** The corners of a rectangle from where the finger started to where it is, in the order of the drag. */
export const rectangleCorners = (start: ScreenPoint, end: ScreenPoint): ScreenPoint[] => [
  start,
  { x: start.x, y: end.y },
  end,
  { x: end.x, y: start.y },
]

/** The circle inside the square that the longer side of the drag spans from its start. */
export function draggedCircle(start: ScreenPoint, end: ScreenPoint): ScreenPoint & { radius: number } {
  const radius = Math.max(Math.abs(end.x - start.x), Math.abs(end.y - start.y)) / 2
  return {
    x: start.x + (end.x < start.x ? -radius : radius),
    y: start.y + (end.y < start.y ? -radius : radius),
    radius,
  }
}
