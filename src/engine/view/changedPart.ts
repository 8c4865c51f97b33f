import type { ViewBlock } from '../data/types'
import type { MarkerStyle, ObjectStyle, Style } from '../document/style'
import { lineReach } from '../symbols/drawLine'
import { markerReach } from '../symbols/drawMarker'
import { signs } from '../symbols/signs'
import { findSymbol } from '../symbols/symbolSet'
import type { Camera } from './camera'
import { project } from './paint/VectorPainting'
import type { OverlayItem } from './types'

/** A rectangle of a picture, in layout units. */
export type Part = [left: number, top: number, right: number, bottom: number]

/** Items of an overlay as a picture shows them. */
export interface Shown {
  items: readonly OverlayItem[]
  block: ViewBlock
}

/** Where a picture changes when `after` takes the place of `before`; null: nowhere in sight. */
export function changedPart(
  before: Shown | undefined,
  after: Shown | undefined,
  usual: Style,
  camera: Camera,
): Part | null {
  const both = [before, after].filter((each) => each !== undefined)
  // How far words, discs and arrows reach is known only once they are drawn.
  const reachesFar = ({ text, handles, arrow, style }: OverlayItem) =>
    text !== undefined || handles || arrow || style.plot
  if (both.some(({ items }) => items.some(reachesFar))) return [0, 0, camera.width, camera.height]
  if (before && after && looksSame(before, after, camera)) return null
  const same = before && after ? sameBeginning(before, after) : 0
  const part: Part = [Infinity, Infinity, -Infinity, -Infinity]
  let reach = lineReach
  for (const { items, block } of both) {
    // The last position that stays is where a line goes on, and a region is closed anew.
    const points = project(camera, block.coordinates.subarray(2 * Math.max(0, same - 1)))
    for (let n = 0; n < points.length; n += 2) {
      part[0] = Math.min(part[0], points[n])
      part[1] = Math.min(part[1], points[n + 1])
      part[2] = Math.max(part[2], points[n])
      part[3] = Math.max(part[3], points[n + 1])
    }
    reach = Math.max(reach, widestMarker(items, usual))
  }
  const [left, top] = [Math.max(0, part[0] - reach), Math.max(0, part[1] - reach)]
  const [right, bottom] = [Math.min(camera.width, part[2] + reach), Math.min(camera.height, part[3] + reach)]
  return left < right && top < bottom ? [left, top, right, bottom] : null
}

/** Nobody sees a step within a pixel, be it of a mark or at the end of a line. */
function looksSame(before: Shown, after: Shown, { resolution }: Camera): boolean {
  const [old, now] = [before.block, after.block]
  const isAlike =
    before.items.length === after.items.length &&
    old.parts.length === now.parts.length &&
    old.shapes.every((shape, place) => shape === now.shapes[place]) &&
    sameLooks(before.items, after.items) === after.items.length &&
    old.objects.every((part, place) => part === now.objects[place]) &&
    old.parts.every((start, place) => start === now.parts[place] || place === old.parts.length - 1)
  const last = old.coordinates.length - 2
  if (!isAlike || last < 0 || now.coordinates.length < old.coordinates.length) return false
  return now.coordinates.every(
    (value, n) => Math.abs(value - old.coordinates[Math.min(n, last + (n % 2))]) < resolution / 4,
  )
}

/** How many positions both begin with that look the same. */
function sameBeginning({ items, block }: Shown, { items: others, block: other }: Shown): number {
  const least = (one: ArrayLike<number>, two: ArrayLike<number>) => {
    const length = Math.min(one.length, two.length)
    for (let n = 0; n < length; n++) if (one[n] !== two[n]) return n
    return length
  }
  const startOf = ({ parts }: ViewBlock, part: number) => parts[Math.min(part, parts.length - 1)]
  const positions = Math.floor(least(block.coordinates, other.coordinates) / 2)
  const parts = least(block.parts, other.parts)
  const objects = least(block.objects, other.objects)
  const shapes = Math.min(least(block.shapes, other.shapes), sameLooks(items, others))
  const ends = [block, other].flatMap((each) => [
    startOf(each, parts),
    startOf(each, each.objects[Math.min(objects, each.objects.length - 1)]),
    startOf(each, each.objects[shapes]),
  ])
  return Math.min(positions, ...ends)
}

/** How many items both begin with that have the same style. */
function sameLooks(items: readonly OverlayItem[], others: readonly OverlayItem[]): number {
  const length = Math.min(items.length, others.length)
  let known: [ObjectStyle, ObjectStyle] | undefined
  for (let n = 0; n < length; n++) {
    const [one, other] = [items[n].style, others[n].style]
    if (one === other || (known?.[0] === one && known[1] === other)) continue
    if (JSON.stringify(one) !== JSON.stringify(other)) return n
    known = [one, other]
  }
  return length
}

function widestMarker(items: readonly OverlayItem[], usual: Style): number {
  let [widest, last]: [number, Partial<MarkerStyle> | undefined] = [0, undefined]
  for (const { geometry, style } of items) {
    if (!/Point/.test(geometry.type) || (widest && style.marker === last)) continue
    last = style.marker
    const marker = { ...usual.marker, ...last }
    const symbol = findSymbol('marker', marker.symbol) ?? signs.get(marker.symbol)
    // One pixel more, for smooth edges.
    widest = Math.max(widest, markerReach(symbol, marker) + 1)
  }
  return widest
}
