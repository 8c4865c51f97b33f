import type { Geometry, Position } from '../../geometry/types'
import { DataError } from '../DataError'
import { heightOf, wkbKind, wkbStart } from './wellKnown'

/** A full turn of an arc becomes so many straight pieces. */
const piecesOfCircle = 90

/**
 * What other programs store as curves, surfaces or collections, in shapes that we know: at most one of regions, one of
 * lines and one of points, in this order. Curves become lines of many short pieces. `measures` takes those of all
 * positions as they are stored.
 */
export function foreignShapes(bytes: Uint8Array, measures?: number[]): Geometry[] {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  let at = wkbStart(view)
  const regions: Position[][][] = []
  const lines: Position[][] = []
  const points: Position[] = []

  const start = () => {
    const little = view.getUint8(at) === 1
    const { code, numbers, height, measure } = wkbKind(view.getUint32(at + 1, little))
    at += 5
    const number = () => {
      at += 8
      return view.getFloat64(at - 8, little)
    }
    const position = (): Position => {
      const values = Array.from({ length: numbers }, number)
      if (measure) measures?.push(values.at(-1)!)
      if (height) values[2] = heightOf(values[2])
      return values.slice(0, height ? 3 : 2)
    }
    const list = <T>(read: () => T): T[] => {
      at += 4
      return Array.from({ length: view.getUint32(at - 4, little) }, read)
    }
    return { code, position, list }
  }
  const line = ({ code, position, list }: ReturnType<typeof start>): Position[] => {
    if (code === 2) return list(position)
    if (code === 8) return straightened(list(position))
    // Each piece of a compound curve begins where the last one ended.
    if (code === 9) return list(() => line(start())).flatMap((piece, index) => piece.slice(index ? 1 : 0))
    throw new DataError('Damaged', `A shape of the unknown kind ${code}`)
  }
  const shape = () => {
    const read = start()
    const { code, position, list } = read
    if (code === 1) points.push(position())
    else if (code === 3 || code === 17) regions.push(list(() => list(position)))
    else if (code === 10) regions.push(list(() => line(start())))
    else if ([4, 5, 6, 7, 11, 12, 15, 16].includes(code)) list(shape)
    else lines.push(line(read))
  }
  try {
    shape()
  } catch (cause) {
    if (cause instanceof DataError) throw cause
    throw new DataError('Damaged', 'A geometry is cut short', { cause })
  }
  const found: Geometry[] = []
  if (regions.length === 1) found.push({ type: 'Polygon', coordinates: regions[0]! })
  if (regions.length > 1) found.push({ type: 'MultiPolygon', coordinates: regions })
  if (lines.length === 1) found.push({ type: 'LineString', coordinates: lines[0]! })
  if (lines.length > 1) found.push({ type: 'MultiLineString', coordinates: lines })
  if (points.length === 1) found.push({ type: 'Point', coordinates: points[0]! })
  if (points.length > 1) found.push({ type: 'MultiPoint', coordinates: points })
  return found
}

/** Arcs lie one after another, each given by its start, a position on it and its end, where the next begins. */
function straightened(arcs: Position[]): Position[] {
  const line = arcs.slice(0, 1)
  for (let i = 0; i + 2 < arcs.length; i += 2) line.push(...arc(arcs[i]!, arcs[i + 1]!, arcs[i + 2]!))
  return line
}

/** Answers the way from `a` over `b` to `c` without its start. */
function arc(a: Position, b: Position, c: Position): Position[] {
  const isCircle = a[0] === c[0] && a[1] === c[1]
  const centre = isCircle ? [(a[0]! + b[0]!) / 2, (a[1]! + b[1]!) / 2] : centreOf(a, b, c)
  if (!centre) return [b, c]
  const [x, y] = centre as [number, number]
  const radius = Math.hypot(a[0]! - x, a[1]! - y)
  const angle = (position: Position) => Math.atan2(position[1]! - y, position[0]! - x)
  const turn = 2 * Math.PI
  const ahead = (from: number, to: number) => (((to - from) % turn) + turn) % turn
  // Whether `b` is met before `c` says which way round it goes.
  const isLeft = isCircle || ahead(angle(a), angle(b)) < ahead(angle(a), angle(c))
  const piece = (from: Position, to: Position): Position[] => {
    const sweep = isLeft ? ahead(angle(from), angle(to)) : -ahead(angle(to), angle(from))
    const pieces = Math.max(1, Math.ceil((Math.abs(sweep) / turn) * piecesOfCircle))
    const between = Array.from({ length: pieces - 1 }, (_, index) => {
      const share = (index + 1) / pieces
      const at = angle(from) + sweep * share
      const height = from.slice(2).map((value, place) => value + (to[2 + place]! - value) * share)
      return [x + radius * Math.cos(at), y + radius * Math.sin(at), ...height]
    })
    return [...between, to]
  }
  return [...piece(a, b), ...piece(b, c)]
}

/** None when the three lie on a straight line. */
function centreOf(a: Position, b: Position, c: Position): Position | undefined {
  const [bx, by, cx, cy] = [b[0]! - a[0]!, b[1]! - a[1]!, c[0]! - a[0]!, c[1]! - a[1]!]
  const across = 2 * (bx * cy - by * cx)
  if (across === 0) return undefined
  const [bb, cc] = [bx * bx + by * by, cx * cx + cy * cy]
  return [a[0]! + (cy * bb - by * cc) / across, a[1]! + (bx * cc - cx * bb) / across]
}
