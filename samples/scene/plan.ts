import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fromGeoJson } from '@/engine/data/formats/geoJson'
import type { Feature } from '@/engine/data/types'
import { transformer, wgs84 } from '@/engine/geometry/crs'
import { Systems } from '@/engine/geometry/systems/Systems'
import type { CoordinateSystem, Position } from '@/engine/geometry/types'

export type Shape = Omit<Feature, 'id'>

/** The town's data, and its plan in metres from the south-west corner of the town. */
export interface Plan {
  crs: CoordinateSystem
  read(name: string): Shape[]
  /** From metres of the plan to degrees, and back. */
  toDegrees(place: Position): Position
  toMetres(place: Position): Position
}

/** Where the plan begins, in metres of its coordinate system. */
export const corner = [570_520, 5_537_860] as const

export async function openPlan(folder: string): Promise<Plan> {
  const systems = await Systems.open()
  const { name, code, definition } = systems.ofCode(32632)!
  const crs = { name, code, definition }
  const [out, back] = [transformer(crs, wgs84)!, transformer(wgs84, crs)!]
  return {
    crs,
    read: (file) => fromGeoJson(readFileSync(join(folder, `${file}.geojson`), 'utf8'), systems).features,
    toDegrees: ([x, y]) => out([x! + corner[0], y! + corner[1]]),
    toMetres(place) {
      const [x, y] = back(place)
      return [x! - corner[0], y! - corner[1]]
    },
  }
}

/** Always the same number from 0 to 1 for a place. */
export function chance(x: number, y: number, kind = 0): number {
  const value = Math.sin(x * 127.1 + y * 311.7 + kind * 74.7) * 43_758.5453
  return value - Math.floor(value)
}
