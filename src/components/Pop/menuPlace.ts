/** Where a touch happened, in the coordinates of the screen. The size is that of the menu when it isn't the usual one. */
export interface MenuPoint {
  x: number
  y: number
  width?: number
  height?: number
}

export interface MenuMeasures {
  screen: { width: number; height: number }
  /** The usual ones. */
  width: number
  height: number
  /** The distance that the finger needs to the menu. */
  gap: number
}

/** Of the menu's box. The list keeps the margins free inside it. */
export interface MenuPlace {
  left: number
  top: number
  width: number
  marginTop?: number
  marginBottom?: number
  marginRight?: number
}

/** In the middle of the screen, or at a point: below it, else above it, else beside it. */
export function menuPlace(measures: MenuMeasures, point?: MenuPoint): MenuPlace {
  const { screen, gap } = measures
  if (!point)
    return {
      left: (screen.width - measures.width) / 2,
      top: Math.max(0, (screen.height - measures.height) / 2),
      width: measures.width,
    }
  const { x, y, width = measures.width, height = measures.height } = point
  const fitsRight = x + width <= screen.width
  const left = (whenRight: number) => (fitsRight ? whenRight : Math.max(0, x + gap - width))
  if (y + height + 2 * gap <= screen.height) return { left: left(x), top: y, width, marginTop: 2 * gap }
  if (y - height - 2 * gap >= 0)
    return { left: left(x - gap), top: y - gap - height, width, marginBottom: 2 * gap }
  const top = y - height > 0 ? y + gap - height : 0
  return { left: left(x + 2 * gap), top, width, marginRight: 2 * gap }
}
