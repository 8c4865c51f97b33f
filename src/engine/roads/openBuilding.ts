/*
 * Turns the lines and points of a building's datasource into one network across its floors, and
 * picks out its street doors. Lines become ways on their own floor. Points that share a shaft
 * become links between floors, with a length that stands for the effort of the ride or climb.
 */
import type { Remote } from '@/platform/worker/channel'
import { allFeatures } from '../data/allFeatures'
import type { DataService } from '../data/types'
import { linesOf } from '../geometry/lines'
import type { Position } from '../geometry/types'
import { indoor } from './building'
import { buildNetwork, type FloorLink } from './buildNetwork'
import { levelOf } from './levelOf'
import { RoadNetwork } from './RoadNetwork'

export interface Door {
  position: Position
  floor: string
}

export interface Building {
  ways: RoadNetwork
  /** Those that lead outside. */
  doors: Door[]
}

/** Metres of walking that a ride or climb counts for: some for waiting, and some for each floor. */
const efforts: Record<string, readonly [wait: number, floor: number]> = {
  lift: [8, 4],
  escalator: [0, 12],
  stairs: [0, 15],
}

/** Reads the ways of an open building. They are so few that nobody has to keep them in a file. */
export async function openBuilding(data: Remote<DataService>, path: string): Promise<Building> {
  const { datasets } = await data.datasource(path)
  // A dataset that isn't there counts as empty: without points there are still ways, but no links
  // and no doors.
  const [ways, points] = await Promise.all(
    [indoor.ways, indoor.points].map(async (name) =>
      datasets.some((dataset) => dataset.name === name) ? allFeatures(data, { path, dataset: name }) : [],
    ),
  )
  const lines = ways.flatMap(({ geometry, values }) =>
    geometry ? linesOf(geometry).map((positions) => ({ positions, floor: String(values.floor ?? '') })) : [],
  )
  const places = points.flatMap(({ geometry, values }) =>
    geometry?.type === 'Point'
      ? [
          {
            position: geometry.coordinates,
            floor: String(values.floor ?? ''),
            kind: String(values.kind ?? ''),
            shaft: String(values.shaft ?? ''),
          },
        ]
      : [],
  )
  // Every pair of floors in a shaft gets its own link, once. A lift from F1 to F3 thus costs 8 + 4
  // × 2 = 16, with one wait, and not 12 + 12 by way of F2. Points without a shaft are never
  // linked.
  const links = places.flatMap((from, n) =>
    places
      .slice(n + 1)
      .filter(({ shaft, floor }) => from.shaft && shaft === from.shaft && floor !== from.floor)
      .map((to): FloorLink => {
        // The kind of the earlier point decides for both, and an unknown kind counts as stairs.
        const [wait, each] = efforts[from.kind] ?? efforts.stairs
        return {
          ...{ from: from.position, fromFloor: from.floor, to: to.position, toFloor: to.floor },
          ...{ name: from.kind, length: wait + each * Math.abs(levelOf(to.floor) - levelOf(from.floor)) },
        }
      }),
  )
  return {
    ways: new RoadNetwork(buildNetwork({ lines, links })),
    doors: places.filter(({ kind }) => kind === 'street door'),
  }
}
