/** A thing in a picture. Its sides are parts of the picture's width and height, from the upper left corner. */
export interface Box {
  /** Its line in the labels of the model. */
  label: number
  /** How sure the model is, from 0 to 1. */
  score: number
  left: number
  top: number
  right: number
  bottom: number
}

/** Common area of two boxes as part of their joint area. */
export function share(a: Box, b: Box): number {
  const width = Math.min(a.right, b.right) - Math.max(a.left, b.left)
  const height = Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top)
  if (width <= 0 || height <= 0) return 0
  const area = (box: Box) => (box.right - box.left) * (box.bottom - box.top)
  return (width * height) / (area(a) + area(b) - width * height)
}

/** The surest first, without those that have more than `overlap` in common with a surer one. */
export function surest<T extends Box>(boxes: readonly T[], overlap: number): T[] {
  const kept: T[] = []
  for (const box of boxes.toSorted((a, b) => b.score - a.score))
    if (!kept.some((other) => share(box, other) > overlap)) kept.push(box)
  return kept
}
