import Flatbush from 'flatbush'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { DataError } from '../data/DataError'
import type { DataFile } from '../data/DataFile'
import { storedBounds } from '../data/geopackage/geometryBlob'
import { quoteName } from '../data/quoteName'
import type { Table } from '../data/Table'
import type { Field } from '../data/types'
import type { SideJob } from '../worker/sideJobs'
import { makeResult } from './ResultTable'
import { Shapes } from './Shapes'
import { type Plane, truePlanes } from './truePlane'
import { type Zone, zonesAround } from './zonesAround'

export interface BufferOrder {
  name: string
  /** In metres, from the smallest on. One of several has a radius, which the result tells. */
  zones: (Zone & { radius?: number })[]
  isFlat: boolean
  /** Of a semicircle. */
  segments: number
  /** One object around all for each zone, without attributes. */
  isUnion: boolean
  isAttributeRetained: boolean
  /** Each zone without the smaller ones. */
  isRing: boolean
}

/** Objects taken together where all become one: more take more memory and hardly less time. */
const atOnce = 1000
const mostZones = 1000
const mostSegments = 200

const radiusField: Field = {
  ...{ name: 'Radius', caption: 'Radius', type: FieldType.DOUBLE, length: 0 },
  ...{ required: false, defaultValue: null, system: false },
}

/** Draws zones around all objects of a dataset. */
export async function bufferDataset(job: SideJob<BufferOrder>): Promise<string[]> {
  const { from, names, into, order, tell, leaveOut } = job
  const { name, zones, isUnion, isAttributeRetained, isRing, isFlat } = order
  const source = from.table(names[0])
  if (!source.geometry) throw new DataError('WrongKind', `${source.name} has no shapes`)
  const isSound = zones.every(({ left, right }) => Number.isFinite(left + right))
  if (!isSound || !zones.length || zones.length > mostZones)
    throw new DataError('BadValue', `A buffer takes 1 to ${mostZones} distances`)

  const shapes = await Shapes.open()
  const { native } = shapes
  const around = zonesAround(shapes, { isFlat, segments: Math.min(order.segments, mostSegments) })
  const widest = Math.max(...zones.flatMap(({ left, right }) => [Math.abs(left), Math.abs(right)]))
  const read = (stored: Uint8Array, plane: Plane | undefined) =>
    shapes.readStored(stored, plane && ((geometry) => plane.lay(geometry, widest)))
  const { all, planes } = placesOf(from, source)
  let [failures, made] = [0, 0]

  const fields = zones.some(({ radius }) => radius !== undefined) ? [radiusField] : []
  const sources = isAttributeRetained && !isUnion ? [source] : []
  const result = { name, type: DatasetType.REGION, crs: source.crs, sources, fields }
  makeResult(from, into, result, (put) => {
    /** Takes the zones of one object, or of all, from the smallest on. */
    const give = (wholes: number[], plane: Plane | undefined, keys: number[]) => {
      const isSound = !wholes.includes(0)
      if (!isSound) failures++
      for (const [place, whole] of isSound ? wholes.entries() : []) {
        const inner = isRing && place > 0 ? wholes[place - 1] : 0
        const piece = inner ? native.GEOSDifference(whole, inner) : whole
        if (piece && !native.GEOSisEmpty(piece)) {
          const wkb = shapes.write(piece)
          plane?.liftOff(wkb)
          if (put(wkb, keys, fields.length ? [zones[place].radius!] : [])) made++
        }
        if (piece !== whole) shapes.free(piece)
      }
      shapes.free(...wholes)
    }

    const sql = `SELECT ${quoteName(source.geometry!)} FROM ${quoteName(source.name)} WHERE ${quoteName(source.key)} = ?`
    const parts = zones.map((): number[] => [])
    let done = 0
    for (const [plane, keys] of planes)
      for (let at = 0; at < keys.length; at += atOnce) {
        const batch: number[] = []
        from.db.eachKey(sql, keys.slice(at, at + atOnce), (row, key) => {
          const shape = read(row.bytes(0), plane)
          if (!shape) failures++
          else if (isUnion) batch.push(shape)
          else {
            give(
              zones.map((zone) => around(shape, zone)),
              plane,
              sources.map(() => key),
            )
            shapes.free(shape)
          }
          if (++done % 64 === 0) tell(done / all)
        })
        if (!batch.length) continue
        const together = shapes.collect(batch)
        for (const [place, zone] of zones.entries()) {
          const whole = around(together, zone)
          // Where all at once fail, those that don't are still there one by one.
          const wholes = whole ? [whole] : shapes.parts(together).map((shape) => around(shape, zone))
          failures += wholes.filter((one) => !one).length
          for (const one of wholes.filter(Boolean))
            parts[place].push(...shapes.apart(plane ? shapes.changed(one, plane.liftOff) : one))
        }
        shapes.free(together)
      }
    if (isUnion)
      give(
        parts.map((some) => shapes.united(some)),
        undefined,
        [],
      )
  })
  if (!made) throw new DataError('BadValue', 'Nothing lies within this distance')
  if (failures) leaveOut(failures)
  return [name]
}

/** Keys of all objects that have a shape, neighbours beside each other, by the plane on which they are worked on. */
function placesOf(from: DataFile, source: Table) {
  const { bounds } = from.info(source)
  const planeAt = bounds && truePlanes(source.crs, bounds)
  const keys: number[] = []
  const boxes: number[][] = []
  const [key, shape] = [source.key, source.geometry!].map(quoteName)
  const sql = `SELECT ${key}, ${shape} FROM ${quoteName(source.name)} WHERE ${shape} IS NOT NULL`
  from.db.each(sql, [], (row) => {
    const box = boxOf(row.bytes(1))
    keys.push(row.number(0))
    boxes.push(box)
  })
  const planes = new Map<Plane | undefined, number[]>()
  if (!keys.length) return { all: 0, planes }
  const index = new Flatbush(keys.length)
  for (const [left, bottom, right, top] of boxes) index.add(left, bottom, right, top)
  index.finish()
  for (const place of index.search(-Infinity, -Infinity, Infinity, Infinity)) {
    const [left, bottom, right, top] = boxes[place]
    const plane = planeAt?.([(left + right) / 2, (bottom + top) / 2])
    const members = planes.get(plane)
    if (members) members.push(keys[place])
    else planes.set(plane, [keys[place]])
  }
  return { all: keys.length, planes }
}

/** A damaged shape lies anywhere: reading it tells. */
function boxOf(stored: Uint8Array): number[] {
  try {
    const box = storedBounds(stored)
    if (box) return [box.left, box.bottom, box.right, box.top]
  } catch {}
  return [0, 0, 0, 0]
}
