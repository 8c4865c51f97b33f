/*
 * Builds a miniature of a quarter from the numbers in `quarter.json` and the constants here.
 * Everything is laid out in metres, with x to the east, z to the south and y up, and `buildTable`
 * shrinks the whole at the very end. The three parts lie in the table and are also handed out by
 * name, so that a caller can reach each one alone. Outlines of the square, roads and houses all
 * become solids through `laid`.
 */
import {
  BufferGeometry,
  ConeGeometry,
  CurvePath,
  CylinderGeometry,
  DirectionalLight,
  ExtrudeGeometry,
  Float32BufferAttribute,
  Group,
  HemisphereLight,
  LineCurve3,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  Shape,
  SphereGeometry,
  TubeGeometry,
  Vector2,
  Vector3,
} from 'three'
import quarter from './quarter.json'

export type TablePart = 'building' | 'route' | 'marker'

export interface Table {
  table: Group
  parts: Record<TablePart, Object3D>
}

/** Metres that the table shows from its middle, and metres that it is wide itself. */
const reach = 140
export const size = 1.1

/**
 * Side 2 is `DoubleSide` in three.js: faces show from both sides, whichever way their corners run.
 */
const paint = (color: string) => new MeshStandardMaterial({ color, roughness: 0.9, side: 2 })

/** Where the planned kiosk stands on the square, and what the tour leads past: metres east and south of the middle. */
const kiosk = [8, 6] as const
const tour = [
  [-48, 38],
  [-40, -49],
  [57, -35],
  [41, 49],
  [8, 12],
] as const
const sights = [[-62, -9], [20, -50], kiosk] as const

/** A part of the sample town on a round plate: its houses with the planned kiosk, a tour, and marks on what it shows. */
export function buildTable(): Table {
  const parts = { building: buildings(), route: route(), marker: markers() }
  const table = new Group()
  table.add(plate(), ...Object.values(parts), ...light())
  // The plate is 280 m across, so the scale is 1.1 / 280, and a house 10 m high becomes about 4
  // cm.
  table.scale.setScalar(size / (2 * reach))
  return { table, parts }
}

export function light(): Object3D[] {
  const sun = new DirectionalLight('#FFF4E0', 2.2)
  sun.position.set(-120, 200, 90)
  return [sun, new HemisphereLight('#FFFFFF', '#D8CFC2', 2.6)]
}

function plate(): Group {
  const ground = new Mesh(new CylinderGeometry(reach, reach, 8, 96), paint('#E9DFD0'))
  // A cylinder is centred on its position: 8 m thick and 4 m down, its top lies at 0, where the
  // rest stands.
  ground.position.y = -4
  const square = laid(pairs(quarter.square), 0.3, paint('#F7EEDF'))
  const group = new Group()
  group.add(ground, square)
  const road = paint('#FFFFFF')
  for (const { width, line } of quarter.roads) {
    // `slice(1)` shifts the count, so `n` is the corner before `to`: four corners make three
    // strips.
    for (const [n, to] of pairs(line).slice(1).entries()) group.add(strip(pairs(line)[n]!, to, width, road))
  }
  const [leaves, crown] = [paint('#5B9A52'), new SphereGeometry(1, 10, 8)]
  for (const [x, z, height] of quarter.trees as [number, number, number][]) {
    const tree = new Mesh(crown, leaves)
    tree.position.set(x, height * 0.6, z)
    // The crown is a unit sphere, so these are radii: a tree of 10 m has its middle at 6 and
    // reaches from 2 to 10.
    tree.scale.set(height * 0.3, height * 0.4, height * 0.3)
    group.add(tree)
  }
  return group
}

function buildings(): Group {
  const [wall, tiles, tin, planned] = ['#EBD9BF', '#C0603F', '#B5AFA8', '#F28C28'].map(paint)
  const group = new Group()
  for (const { height, gable, outline } of quarter.buildings) {
    const corners = pairs(outline)
    // Below a gable the walls stop early: of 10 m, 7.2 are wall and the rest is roof.
    const eaves = gable ? height * 0.72 : height
    group.add(laid(corners, eaves, wall!))
    if (gable) group.add(new Mesh(gableRoof(corners, eaves, height), tiles))
    else group.add(laid(corners, 0.4, tin!, eaves))
  }
  const [x, z] = kiosk
  const house = new Mesh(new CylinderGeometry(5, 5, 5, 6), planned)
  house.position.set(x, 2.5, z)
  const roof = new Mesh(new ConeGeometry(7, 4, 6), tiles)
  // The cone is 4 m high around 7, so it begins at 5, where the walls end.
  roof.position.set(x, 7, z)
  group.add(house, roof)
  return group
}

function route(): Mesh {
  const line = new CurvePath<Vector3>()
  const spots = tour.map(([x, z]) => new Vector3(x, 2, z))
  for (const [n, to] of spots.slice(1).entries()) line.add(new LineCurve3(spots[n], to))
  return new Mesh(new TubeGeometry(line, 200, 1.3, 6), paint('#1F6FEB'))
}

function markers(): Group {
  const [red, pin, head] = [paint('#D9342B'), new ConeGeometry(3, 14, 16), new SphereGeometry(5, 20, 14)]
  const group = new Group()
  for (const [x, z] of sights) {
    const [foot, top] = [new Mesh(pin, red), new Mesh(head, red)]
    foot.position.set(x, 31, z)
    // Turned over, the cone points down: its tip is at 24 m, and its base at 38 lies inside the
    // ball, which begins at 36.
    foot.rotation.x = Math.PI
    top.position.set(x, 41, z)
    group.add(foot, top)
  }
  return group
}

type Corner = [x: number, z: number]

const pairs = (numbers: readonly number[]): Corner[] =>
  Array.from({ length: numbers.length / 2 }, (_, n) => [numbers[2 * n]!, numbers[2 * n + 1]!])

/** An outline that rises so many metres, from a height on. */
function laid(outline: Corner[], depth: number, material: MeshStandardMaterial, from = 0): Mesh {
  // Shapes are drawn in x and y and rise along z. The turn by -90 degrees makes that rise point up
  // and y point to -z, so z goes in negated to come out as it was.
  const shape = new Shape(outline.map(([x, z]) => new Vector2(x, -z)))
  const mesh = new Mesh(new ExtrudeGeometry(shape, { depth, bevelEnabled: false }), material)
  mesh.rotation.x = -Math.PI / 2
  mesh.position.y = from
  return mesh
}

function strip([ax, az]: Corner, [bx, bz]: Corner, width: number, material: MeshStandardMaterial): Mesh {
  const length = Math.hypot(bx - ax, bz - az)
  // Half the width, at right angles to the line: from 0, 0 to 10, 0 with a width of 4, the edges
  // lie at z 2 and -2. The ends must differ, since a length of 0 gives NaN.
  const [x, z] = [((az - bz) / length) * (width / 2), ((bx - ax) / length) * (width / 2)]
  const outline: Corner[] = [
    [ax + x, az + z],
    [bx + x, bz + z],
    [bx - x, bz - z],
    [ax - x, az - z],
  ]
  return laid(outline, 0.5, material)
}

/** Its ridge runs along the longer sides of four corners. */
function gableRoof(outline: Corner[], eaves: number, top: number): BufferGeometry {
  const side = (n: number) =>
    Math.hypot(outline[n]![0] - outline[n + 1]![0], outline[n]![1] - outline[n + 1]![1])
  // Starts at the second corner unless the first side is the longer one, so that a to b runs along
  // the ridge. Sides of 6 and 10 m start at the second. It takes exactly four corners.
  const [a, b, c, d] = side(0) > side(1) ? outline : [...outline.slice(1), outline[0]!]
  const low = ([x, z]: Corner) => [x, eaves, z]
  const ridge = ([ax, az]: Corner, [bx, bz]: Corner) => [(ax + bx) / 2, top, (az + bz) / 2]
  const [A, B, C, D] = [a!, b!, c!, d!].map(low)
  const [P, Q] = [ridge(d!, a!), ridge(b!, c!)]
  const roof = new BufferGeometry()
  // Two triangles for each slope and one for each gable end. No corner is shared between faces, so
  // the normals computed below leave the edges sharp.
  const faces = [A, B, Q, A, Q, P, C, D, P, C, P, Q, B, C, Q, D, A, P].flatMap((corner) => corner!)
  roof.setAttribute('position', new Float32BufferAttribute(faces, 3))
  roof.computeVertexNormals()
  return roof
}
