/*
 * Builds one model file from a few tree meshes, each a metre high, and a list of places with
 * heights for each mesh. Measured trees come in degrees and are sorted to a crown by species.
 * Trees of the wood are strewn over a grid in metres of the plan and turned into degrees first, so
 * that both kinds pass through the same step into the model. Chance depends on the position alone,
 * so the same data give the same wood again.
 */
import type { Position } from '@/engine/geometry/types'
import { type Ground, isWithin, reach } from './ground'
import { Mesh } from './Mesh'
import { type ModelPart, modelFile } from './modelFile'
import { linesOf } from './orders'
import { chance, type Plan, type Shape } from './plan'

type Place = NonNullable<ModelPart['places']>[number]

/** Crowns by species: their greens, and how wide they are for their height. */
const crowns: { of: string[]; color: string; width: number }[] = [
  { of: ['Quercus', 'Platanus'], color: '#6d8f46', width: 0.36 },
  { of: ['Acer', 'Tilia'], color: '#7fa150', width: 0.32 },
  { of: ['Prunus', 'Betula'], color: '#96ad5e', width: 0.27 },
]

/** Metres between the trees of the wood. */
const gap = 18

/** The trees of streets, gardens and park as they were measured, and the wood. */
export function treesFile(
  { read, toDegrees, toMetres }: Plan,
  ground: Ground,
  local: (place: Position) => Position,
) {
  const place = (at: Position, size: number): Place => {
    // The ground is asked in metres of the plan, while local takes degrees. Sinking the foot by
    // 0.2 metres keeps a trunk on a slope from standing clear of the ground.
    const [east, north, up] = local([...at, ground.at(toMetres(at)) - 0.2])
    // The model's second axis points up and its third south, so 10 metres north become -10.
    return [round(east!), round(up!), round(-north!), round(size)]
  }
  const trees = read('trees')
  const parts: ModelPart[] = crowns.map(({ of, color, width }) => ({
    mesh: leafTree(color, width),
    places: trees
      .filter(({ values }) => of.includes(String(values.species)))
      .map(({ geometry, values }) =>
        place((geometry as { coordinates: Position }).coordinates, Number(values.height)),
      ),
  }))
  const woods: [Place[], Place[]] = [[], []]
  const isWood = woodIn(read('land'), toMetres)
  for (let x = reach.left + 1100; x < reach.right - 1100; x += gap)
    for (let y = 1600; y < 2900; y += gap) {
      // The shift stays below 16.2 metres, so a tree never leaves its own square of 18.
      const at: Position = [x + gap * 0.9 * chance(x, y), y + gap * 0.9 * chance(x, y, 1)]
      // The wood is dense in the middle of what one sees, and thins out.
      const edge = Math.min(x - reach.left - 1100, reach.right - 1100 - x, 2900 - y)
      // At the rim about one tree in ten stands, 250 metres in about six in ten (250 / 500 + 0.1),
      // and from 450 metres on all do. The lower side at y = 1600 does not count as a rim.
      if (!isWood(at) || chance(x, y, 4) > edge / 500 + 0.1) continue
      const kind = chance(x, y, 2)
      woods[kind < 0.6 ? 0 : 1].push(place(toDegrees(at), 14 + 10 * chance(x, y, 3)))
    }
  return modelFile([
    ...parts,
    { mesh: spruce('#55733f'), places: woods[0] },
    { mesh: spruce('#6a8648', 0.37), places: woods[1] },
  ])
}

const round = (value: number) => Math.round(value * 8) / 8

/** The wood as it was surveyed, and how it goes on beyond the town. */
function woodIn(land: Shape[], toMetres: Plan['toMetres']): (place: Position) => boolean {
  const woods = land
    .filter(({ values }) => values.use === 'wood')
    .map(({ geometry }) => linesOf(geometry).map((ring) => ring.map(toMetres)))
  return ([x, y]) => {
    if (x! < 0 || x! > 3000 || y! > 2500)
      return y! > 2120 + 150 * Math.sin(x! / 800) + 90 * Math.sin(x! / 310)
    // A place inside an outer ring and inside a hole of it counts two rings, which is even, and so
    // is not wood.
    return woods.some((rings) => rings.filter((ring) => isWithin([x!, y!], ring)).length % 2 === 1)
  }
}

/** A trunk and a round crown, one metre high. */
function leafTree(color: string, width: number): Mesh {
  const mesh = new Mesh()
  // A turn of 0.5 moves the corners by half a step, which staggers neighbouring rings of the
  // crown.
  const circle = (radius: number, up: number, turn: number, corners: number): Position[] =>
    Array.from({ length: corners }, (_, n) => {
      const angle = ((n + turn) / corners) * 2 * Math.PI
      return [radius * Math.cos(angle), radius * Math.sin(angle), up]
    })
  mesh.body(circle(0.025, 0, 0, 3), circle(0.02, 0.4, 0, 3), '#7a6650')
  const rings = [
    circle(width * 0.5, 0.26, 0, 7),
    circle(width, 0.5, 0.5, 7),
    circle(width * 0.82, 0.79, 0, 7),
    circle(width * 0.3, 0.97, 0.5, 7),
  ]
  return mesh.round(rings, [0, 0, 0.6], color)
}

function spruce(color: string, width = 0.3): Mesh {
  const mesh = new Mesh()
  const foot = Array.from({ length: 5 }, (_, n): Position => {
    const angle = (n / 5) * 2 * Math.PI
    return [width * Math.cos(angle), width * Math.sin(angle), 0.06]
  })
  // The remainder leads the last corner back to the first; the cone stays open below.
  for (const [n, from] of foot.entries()) mesh.add([from, foot[(n + 1) % 5]!, [0, 0, 1]], color)
  return mesh
}
