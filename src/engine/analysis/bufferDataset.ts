/*
 * Makes a dataset of regions that surround the objects of another one at one or several distances.
 * After the order is checked, `makeResult` runs the work, either object by object or with all
 * objects united per zone. Both ways read shapes through `read` and end in `give`, which expects
 * one whole per zone, cuts rings if wanted and stores the pieces. They share the counts of objects
 * done, failures and pieces made, which decide at the end whether there is a result and what is
 * reported as left out.
 */
import Flatbush from 'flatbush'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { DataError } from '../data/DataError'
import type { DataFile } from '../data/DataFile'
import { outlinePlots } from '../data/formats/outlinePlots'
import { storedBounds } from '../data/geopackage/geometryBlob'
import { quoteName } from '../data/quoteName'
import type { Table } from '../data/Table'
import type { Field } from '../data/types'
import type { Bounds } from '../geometry/types'
import type { SideJob } from '../worker/sideJobs'
import { soundShape } from './eachPoint'
import { makeResult } from './ResultTable'
import { Shapes } from './Shapes'
import { type Plane, type Planes, truePlanes } from './truePlane'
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
  /**
   * Has no effect together with `isUnion`: one object around all has no single source to take
   * attributes from.
   */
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
  // The sum is finite only if both sides are: NaN or an infinity on either side carries through,
  // and opposite infinities add up to NaN.
  const isSound = zones.every(({ left, right }) => Number.isFinite(left + right))
  if (!isSound || !zones.length || zones.length > mostZones)
    throw new DataError('BadValue', `A buffer takes 1 to ${mostZones} distances`)

  outlinePlots(from, source)
  const { bounds } = from.info(source)
  // Without planes the shapes are worked on in the coordinates in which they are stored.
  const planes = bounds && truePlanes(source.crs, bounds, isUnion)
  const shapes = await Shapes.open()
  const { native } = shapes
  // Too many segments are cut down to the limit without a word, whereas too many zones are refused
  // above.
  const zoneOf = zonesAround(shapes, { isFlat, segments: Math.min(order.segments, mostSegments) })
  // Distances may be negative, so their size counts, not their sign.
  const widest = Math.max(...zones.flatMap(({ left, right }) => [Math.abs(left), Math.abs(right)]))
  const count = from.count(source)
  let [done, failures, made] = [0, 0, 0]
  const read = (stored: Uint8Array, plane: Plane | undefined) => {
    if (++done % 64 === 0) tell(done / count)
    const shape = shapes.readStored(stored, plane && ((geometry) => plane.lay(geometry, widest)))
    if (!shape) failures++
    return shape
  }

  const fields = zones.some(({ radius }) => radius !== undefined) ? [radiusField] : []
  const sources = isAttributeRetained && !isUnion ? [source] : []
  const result = { name, type: DatasetType.REGION, crs: source.crs, sources, fields }
  makeResult(from, into, result, (put) => {
    /** Takes the zones of one object, or of all, from the smallest on. */
    const give = (wholes: number[], plane: Plane | undefined, keys: number[]) => {
      // One failed zone leaves out all zones of the object, counted as a single failure; a ring
      // couldn't be cut without its smaller neighbour.
      const isSound = !wholes.includes(0)
      if (!isSound) failures++
      for (const [place, whole] of isSound ? wholes.entries() : []) {
        // With distances 100, 200 and 300 the third ring is the whole of 300 minus that of 200,
        // while the first stays complete. This relies on the zones being in ascending order.
        const inner = isRing && place > 0 ? wholes[place - 1] : 0
        const piece = inner ? native.GEOSDifference(whole, inner) : whole
        if (piece && !native.GEOSisEmpty(piece)) {
          const wkb = plane?.landed(shapes, piece) ?? shapes.write(piece)
          // The values must match `fields` in number, and the keys `sources`, since each fills one
          // placeholder of the insert statement.
          if (put(wkb, keys, fields.length ? [zones[place].radius!] : [])) made++
        }
        // Only a difference is freed here: a whole is still needed as the inner part of the next
        // ring, and all wholes are freed after the loop.
        if (piece !== whole) shapes.free(piece)
      }
      shapes.free(...wholes)
    }
    const oneByOne = () =>
      eachStored(from, source, (stored, key) => {
        const plane = planes ? planeUnder(planes, stored) : undefined
        const shape = read(stored, plane)
        if (!shape) return
        const wholes = zones.map((zone) => zoneOf(shape, zone))
        give(wholes, plane, sources.length ? [key] : [])
        shapes.free(shape)
      })
    const together = () => {
      const [key, geometry] = [source.key, source.geometry!].map(quoteName)
      const sql = `SELECT ${geometry} FROM ${quoteName(source.name)} WHERE ${key} = ?`
      const parts = zones.map((): number[] => [])
      // Batches never mix planes. 2500 keys on one plane make batches of 1000, 1000 and 500.
      for (const [plane, keys] of neighbours(from, source, planes))
        for (let at = 0; at < keys.length; at += atOnce) {
          const batch: number[] = []
          from.db.eachKey(sql, keys.slice(at, at + atOnce), (row) => {
            batch.push(read(row.bytes(0), plane))
          })
          // Unreadable shapes are 0 and must not get into the collection; `read` has counted them
          // already. The collection owns the others, so freeing it frees them.
          const all = shapes.collect(batch.filter(Boolean))
          for (const [place, zone] of zones.entries()) {
            const whole = zoneOf(all, zone)
            // Where all at once fail, those that don't are still there one by one.
            const wholes = whole ? [whole] : shapes.parts(all).map((shape) => zoneOf(shape, zone))
            failures += wholes.filter((one) => !one).length
            // `apart` takes over what it gets, and `wholes` are freed below, hence the copy where
            // no plane makes a new shape. Single parts let `united` work only on those that meet.
            for (const one of wholes.filter((one) => one && !native.GEOSisEmpty(one)))
              parts[place].push(
                ...shapes.apart(plane ? shapes.read(plane.landed(shapes, one)) : shapes.copy(one)),
              )
            shapes.free(...wholes)
          }
          shapes.free(all)
        }
      // The parts were brought back from their planes before they got here, because those of
      // different planes can't be united otherwise. So `give` gets no plane.
      give(
        parts.map((some) => shapes.united(some)),
        undefined,
        [],
      )
    }
    if (isUnion) together()
    else oneByOne()
  })
  // Reached when every piece failed, was empty or was refused by `put`.
  if (!made) throw new DataError('BadValue', 'Nothing lies within this distance')
  if (failures) leaveOut(failures)
  return [name]
}

/**
 * Objects without a shape are passed over and don't count as failures.
 */
function eachStored({ db }: DataFile, source: Table, take: (stored: Uint8Array, key: number) => void): void {
  const [key, shape, table] = [source.key, source.geometry!, source.name].map(quoteName)
  const sql = `SELECT ${key}, ${shape} FROM ${table} WHERE ${shape} IS NOT NULL ORDER BY ${key}`
  db.each(sql, [], (row) => take(row.bytes(1), row.number(0)))
}

/** Keys of all objects that have a shape, neighbours beside each other, by the plane on which they are worked on. */
function neighbours(from: DataFile, source: Table, planes: Planes | null) {
  const all: { key: number; box: Bounds; plane?: Plane }[] = []
  eachStored(from, source, (stored, key) =>
    all.push({ key, box: boxOf(stored), plane: planes ? planeUnder(planes, stored) : undefined }),
  )
  // Grouped by identity: objects share a list only if `under` answers the very same plane object
  // for them.
  const found = new Map<Plane | undefined, number[]>()
  // Flatbush throws when it is made for no items.
  if (!all.length) return found
  const index = new Flatbush(all.length)
  for (const { box } of all) index.add(box.left, box.bottom, box.right, box.top)
  index.finish()
  // The endless box finds everything; what matters is the order, which follows the tree and so
  // keeps near objects together. The answers are places in `all`, because boxes were added in its
  // order.
  for (const place of index.search(-Infinity, -Infinity, Infinity, Infinity)) {
    const { plane, key } = all[place]
    const members = found.get(plane)
    if (members) members.push(key)
    else found.set(plane, [key])
  }
  return found
}

/**
 * The shape itself is handed over as a function, so it is decoded only if `under` calls for it.
 */
const planeUnder = (planes: Planes, stored: Uint8Array): Plane =>
  planes.under(boxOf(stored), () => soundShape(stored))

/** A damaged shape lies anywhere: reading it tells. */
function boxOf(stored: Uint8Array): Bounds {
  // Shapes without a box get one of zeros instead of being dropped, so that they still reach
  // `read`, which decides whether they count as failures.
  try {
    const box = storedBounds(stored)
    if (box) return box
  } catch {}
  return { left: 0, bottom: 0, right: 0, top: 0 }
}
