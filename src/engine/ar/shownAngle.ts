interface Size {
  width: number
  height: number
}

const half = Math.PI / 360

/** Degrees that cameras of phones see along the longer side of their picture, unless somebody knows better. */
export const usualView = 65

/**
 * Degrees that one sees from top to bottom of a frame which the camera's picture fills, cut off where it is too wide or too
 * high. `view`: what the camera sees along the longer side of its picture.
 */
export function shownAngle(frame: Size, picture: Size, view: number): number {
  const distance = Math.max(picture.width, picture.height) / 2 / Math.tan(view * half)
  const scale = Math.max(frame.width / picture.width, frame.height / picture.height)
  return Math.atan(frame.height / 2 / (distance * scale)) / half
}
