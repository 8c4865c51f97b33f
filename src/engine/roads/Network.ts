import { DataError } from '../data/DataError'
import type { Bounds } from '../geometry/types'

/** What is said about a network in one line of text. */
export interface AboutNetwork {
  /** Its positions are longitudes and latitudes; otherwise metres, of data whose place nobody knows. */
  isOnEarth: boolean
  bounds: Bounds
  /** Edges name their road by its place here, nodes their floor. The first road has no name, the first floor is outdoors. */
  roads: string[]
  floors: string[]
  /** The network dataset that shows it, where there is one: the alias of its datasource, and its name. */
  datasource?: string
  dataset?: string
}

/** A network as one block of numbers: it is written as it stands and opens without being read through. */
export interface Network {
  about: AboutNetwork
  /** Positions of the nodes, two numbers each, and their floors. */
  nodes: Float64Array
  floors: Uint8Array
  /** For each edge its nodes, its length in metres, its road, and the line that it was cut from. */
  from: Uint32Array
  to: Uint32Array
  lengths: Float64Array
  /** What the search adds up, where somebody has given roads another weight than their length. */
  weights?: Float64Array
  roads: Uint32Array
  source: Uint32Array
  /** 1: nobody may go from `to` to `from`. */
  isOneWay: Uint8Array
  /** Edge i has the positions `starts[i]` to `starts[i + 1]`. */
  starts: Uint32Array
  points: Float64Array
}

const kinds = { Float64Array, Uint32Array, Uint8Array }
type Numbers = InstanceType<(typeof kinds)[keyof typeof kinds]>
type Part = [name: string, kind: keyof typeof kinds, count: number]

/** The first four bytes of a network file, "road". After them stands the length of its line of text. */
const mark = 0x64616f72
export const headStart = 8
const padded = (size: number) => Math.ceil(size / 8) * 8

/** A line of text that says what follows, then the arrays, each at a multiple of eight bytes. */
export function packNetwork({ about, ...numbers }: Network): Uint8Array {
  const arrays = Object.entries(numbers) as [string, Numbers][]
  const parts = arrays.map(([name, array]) => [name, array.constructor.name, array.length])
  const head = new TextEncoder().encode(JSON.stringify({ about, parts }))
  let at = padded(headStart + head.length)
  const bytes = new Uint8Array(arrays.reduce((size, [, array]) => size + padded(array.byteLength), at))
  const view = new DataView(bytes.buffer)
  view.setUint32(0, mark, true)
  view.setUint32(4, head.length, true)
  bytes.set(head, headStart)
  for (const [, array] of arrays) {
    bytes.set(new Uint8Array(array.buffer, array.byteOffset, array.byteLength), at)
    at += padded(array.byteLength)
  }
  return bytes
}

/** How long the line of text is that follows the first `headStart` bytes. */
export function headLength(bytes: Uint8Array): number {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  if (bytes.length < headStart || view.getUint32(0, true) !== mark)
    throw new DataError('Damaged', 'This is no road network')
  return view.getUint32(4, true)
}

function readHead(bytes: Uint8Array): { about: AboutNetwork; parts: Part[]; end: number } {
  const end = headStart + headLength(bytes)
  try {
    return { ...JSON.parse(new TextDecoder().decode(bytes.subarray(headStart, end))), end: padded(end) }
  } catch (cause) {
    throw new DataError('Damaged', 'This road network is broken', { cause })
  }
}

/** Needs no more than the beginning of the file, up to the end of its line of text. */
export const aboutNetwork = (bytes: Uint8Array): AboutNetwork => readHead(bytes).about

/** Rejects what is no network, or only the beginning of one. The arrays stand in the memory of the file. */
export function unpackNetwork(content: Uint8Array): Network {
  const bytes = content.byteOffset % 8 ? content.slice() : content
  const { about, parts, end } = readHead(bytes)
  let at = bytes.byteOffset + end
  try {
    const arrays = parts.map(([name, kind, count]) => {
      const array = new kinds[kind](bytes.buffer as ArrayBuffer, at, count)
      at += padded(array.byteLength)
      return [name, array]
    })
    return { about, ...Object.fromEntries(arrays) }
  } catch (cause) {
    throw new DataError('Damaged', 'This road network is broken', { cause })
  }
}
