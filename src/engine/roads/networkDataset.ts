import { makeResult } from '../analysis/ResultTable'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import type { DataFile } from '../data/DataFile'
import { decodeGeometry } from '../data/geopackage/geometryBlob'
import { plainField } from '../data/plainField'
import { quoteName } from '../data/quoteName'
import type { Table } from '../data/Table'
import type { Value } from '../data/types'
import { carried } from '../geometry/carried'
import { isPlaced, transformer, wgs84 } from '../geometry/crs'
import { linesOf } from '../geometry/lines'
import { isLocalPlane } from '../geometry/localPlane'
import { looksLikeDegrees } from '../geometry/looksLikeDegrees'
import type { Geometry, Line, Position } from '../geometry/types'
import type { SideJob } from '../worker/sideJobs'
import { buildNetwork, type RoadLine } from './buildNetwork'
import { joinDeadEnds } from './joinDeadEnds'
import { wayAlong } from './metresPerDegree'
import { type Network, packNetwork } from './Network'
import { roadName } from './roadName'
import { weightField } from './weightField'

export interface NetworkOrder {
  /** The field with the names of the roads, if there is one. */
  roadField?: string
  /** The network dataset to be made, and the alias of its datasource. Without it only the file is. */
  dataset?: { dataset: string; datasource: string }
}

/** Fields of a network dataset. */
const fields = [
  plainField(weightField, FieldType.DOUBLE),
  plainField('roadName', FieldType.TEXT),
  plainField('oneway', FieldType.INT16),
  plainField('ovFNode', FieldType.INT32),
  plainField('ovTNode', FieldType.INT32),
]

/** Shares of reading the lines and of joining them; the rest is writing the edges. */
const [read, joined] = [0.2, 0.7]

/** Degrees by which a line that is straight elsewhere may miss its way: less than a hand's width. */
const close = 1e-6

/** Makes a network of a dataset of lines: its file, and a dataset that shows it. */
export async function networkDataset(job: SideJob<NetworkOrder>): Promise<string[]> {
  const { from, names, into, order, tell, leaveOut, hand } = job
  const source = from.table(names[0])
  const { bounds, type } = from.info(source)
  const isPlain = !isPlaced(source.crs) && bounds && !looksLikeDegrees(bounds)
  const onEarth = !isPlain && !isLocalPlane(source.crs)
  const { lines, lost } = readLines(from, source, onEarth, {
    road: order.roadField,
    // Other lines may have been copied from a network and reshaped since.
    weight: type === DatasetType.Network ? weightField : undefined,
  })
  if (lost) leaveOut(lost)
  tell(read)
  // Only roads are walked: a pipe that ends beside another one does end there. A network was joined when it was built.
  const isWalked = type !== DatasetType.Network && source.fields.some(({ name }) => name === roadName)
  const network = buildNetwork({
    ...{ lines: isWalked ? joinDeadEnds(lines, onEarth) : lines, isOnEarth: onEarth },
    tell: (share) => tell(read + share * (joined - read)),
  })
  const { dataset } = order
  hand(packNetwork({ ...network, about: { ...network.about, ...dataset } }))
  if (!dataset) return []

  const { about, lengths, roads, isOneWay, from: starts, to: ends } = network
  const back = (onEarth && transformer(wgs84, source.crs)) || ((position: Position) => position)
  const result = { name: dataset.dataset, type: DatasetType.Network, crs: source.crs, sources: [], fields }
  makeResult(from, into, result, (put) => {
    for (let edge = 0; edge < lengths.length; edge++) {
      if (edge % 4096 === 0) tell(joined + ((1 - joined) * edge) / lengths.length)
      const values = [lengths[edge], about.roads[roads[edge]] || null, isOneWay[edge]]
      put(lineOf(network, edge, back), [], [...values, starts[edge] + 1, ends[edge] + 1])
    }
  })
  return [dataset.dataset]
}

/** Lines in longitude and latitude, or as they are where their system is that already. */
function readLines(
  { db }: DataFile,
  source: Table,
  onEarth: boolean,
  asked: { road?: string; weight?: string },
) {
  const way = transformer(onEarth ? source.crs : wgs84, wgs84)
  const named = (name: RegExp) => source.fields.find((field) => name.test(field.name))?.name
  const known = (wanted?: string) => source.fields.find(({ name }) => name === wanted)?.name
  const columns = [source.geometry!, source.key, known(asked.road), named(/^one_?way$/i), known(asked.weight)]
  const sql = `SELECT ${columns.map((name) => (name ? quoteName(name) : 'NULL')).join(', ')}
    FROM ${quoteName(source.name)} WHERE ${quoteName(source.geometry!)} IS NOT NULL`
  const lines: RoadLine[] = []
  let lost = 0
  db.each(sql, [], (row) => {
    const geometry = readShape(row.bytes(0))
    if (!geometry) lost++
    else if (!/LineString$/.test(geometry.type)) return
    else {
      const direction = directionOf(row.cell(3))
      const laid = linesOf(way ? carried(geometry, way, close) : geometry)
      // What no system has a place for.
      if (!laid.flat(2).every(Number.isFinite)) {
        lost++
        return
      }
      const more = {
        source: row.number(1),
        road: String(row.cell(2) ?? '').trim(),
        isOneWay: direction !== 0,
        effort: effortOf(row.cell(4), laid, onEarth),
      }
      for (const line of laid) lines.push({ ...more, positions: direction < 0 ? line.toReversed() : line })
    }
  })
  return { lines, lost }
}

function readShape(stored: Uint8Array): Geometry | null {
  try {
    return decodeGeometry(stored)
  } catch {
    return null
  }
}

/** 1: only along the line, −1: only against it. Other programs write words for it. */
function directionOf(value: Value): number {
  const text = String(value ?? '').toLowerCase()
  if (/^(1|true|yes|f|ft)$/.test(text)) return 1
  return /^(-1|reverse|t|tf)$/.test(text) ? -1 : 0
}

/** What a metre of a road counts for, where somebody has given it another weight than its length. */
function effortOf(weight: Value, lines: Line[], onEarth: boolean): number {
  const length = lines.reduce((sum, line) => sum + wayAlong(line, onEarth).at(-1)!, 0)
  const effort = Number(weight ?? length) / length
  // No road takes less than nothing. Computed lengths are true to a few digits only.
  return effort >= 0 && effort < Infinity && Math.abs(effort - 1) > 1e-6 ? effort : 1
}

/** As well-known binary. */
function lineOf(
  { points, starts }: Network,
  edge: number,
  way: (position: Position) => Position,
): Uint8Array {
  const [first, last] = [starts[edge], starts[edge + 1]]
  const wkb = new Uint8Array(9 + 16 * (last - first))
  const view = new DataView(wkb.buffer)
  view.setUint8(0, 1)
  view.setUint32(1, 2, true)
  view.setUint32(5, last - first, true)
  for (let n = first; n < last; n++)
    for (const [axis, value] of way([points[2 * n], points[2 * n + 1]]).entries())
      view.setFloat64(9 + 16 * (n - first) + 8 * axis, value, true)
  return wkb
}
