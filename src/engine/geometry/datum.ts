/**
 * The six ways to go from one datum to another. Offsets are metres, rotations arc seconds, the difference of
 * scale parts per million. The methods named after Molodensky work on longitude and latitude with their own
 * formulas for the offsets; rotations and scale, where given, are applied before.
 */
import type { DatumTransformation, Position } from './types'

/**
 * The half axes in metres, `a` at the equator and `b` towards the poles. Whole projections are
 * passed in as ellipsoids, since they carry both.
 */
export interface Ellipsoid {
  a: number
  b: number
}

export const datumMethods = [
  { name: 'Geocentric Transalation(3-para)', code: 9603 },
  { name: 'Molodensky(7-para)', code: 9604 },
  { name: 'Abridged Molodensky(7-para)', code: 9605 },
  { name: 'Position Vector(7-para)', code: 9606 },
  { name: 'Coordinate Frame(7-para)', code: 9607 },
  { name: 'Bursa-wolf(7-para)', code: 9608 },
] as const

const degree = Math.PI / 180
const second = degree / 3600

/** Takes and gives [longitude, latitude, height] in degrees and metres. */
export function datumShift(
  { method, parameters }: DatumTransformation,
  from: Ellipsoid,
  to: Ellipsoid,
): (position: Position) => Position {
  // Missing parameters count as zero, so three offsets are enough for any method.
  const [dx = 0, dy = 0, dz = 0, rx = 0, ry = 0, rz = 0, scale = 0] = parameters
  if (method !== 9604 && method !== 9605) {
    // Method 9607 states its rotations with the opposite sign, so an rz of 2 is applied as -2.
    // Methods 9606 and 9608 are worked out alike.
    const turn = method === 9603 ? 0 : method === 9607 ? -1 : 1
    const ppm = method === 9603 ? 0 : scale
    return (position) =>
      toPolar(similar(toSpace(position, from), [dx, dy, dz], [turn * rx, turn * ry, turn * rz], ppm), to)
  }
  const shift = method === 9604 ? molodensky : abridgedMolodensky
  // Without rotation and scale the detour through space would add nothing but rounding.
  const plain = rx === 0 && ry === 0 && rz === 0 && scale === 0
  return (position) => {
    // The turned position goes back onto the `from` ellipsoid, not onto `to`: the formulas that
    // follow start from there and bring in the change of ellipsoid themselves. The offsets stay
    // zero here, or they would be applied twice.
    const turned = plain
      ? position
      : toPolar(similar(toSpace(position, from), [0, 0, 0], [rx, ry, rz], scale), from)
    return shift(turned, [dx, dy, dz], from, to)
  }
}

/** Geocentric positions moved, turned (position-vector signs) and scaled. */
export function similar([x, y, z]: Position, move: Position, turn: Position, ppm: number): Position {
  // The angles stand in for their sines, and 1 for their cosines. That holds for rotations of a
  // few arc seconds, not for large ones.
  const [rx, ry, rz] = turn.map((angle) => angle * second)
  const scale = 1 + ppm * 1e-6
  return [
    move[0] + scale * (x - rz * y + ry * z),
    move[1] + scale * (rz * x + y - rx * z),
    move[2] + scale * (-ry * x + rx * y + z),
  ]
}

const flattening = ({ a, b }: Ellipsoid) => (a - b) / a
/**
 * This is the square of the eccentricity, as the formulas below need it; zero for a sphere.
 */
const eccentricity = ({ a, b }: Ellipsoid) => 1 - (b * b) / (a * a)

function toSpace([longitude, latitude, height = 0]: Position, figure: Ellipsoid): Position {
  const e2 = eccentricity(figure)
  const phi = latitude * degree
  const lambda = longitude * degree
  // The radius of curvature across the meridian: the distance along the normal from the surface to
  // the polar axis.
  const nu = figure.a / Math.sqrt(1 - e2 * Math.sin(phi) ** 2)
  return [
    (nu + height) * Math.cos(phi) * Math.cos(lambda),
    (nu + height) * Math.cos(phi) * Math.sin(lambda),
    (nu * (1 - e2) + height) * Math.sin(phi),
  ]
}

function toPolar([x, y, z]: Position, figure: Ellipsoid): Position {
  const e2 = eccentricity(figure)
  const p = Math.hypot(x, y)
  // This first guess is already exact at height zero. `atan2` also copes with p = 0, at a pole,
  // where a division would fail.
  let phi = Math.atan2(z, p * (1 - e2))
  let nu = figure.a
  for (let round = 0; round < 8; round++) {
    // The radius depends on the latitude and the latitude on the radius, so both are improved in
    // turn, a fixed number of rounds.
    nu = figure.a / Math.sqrt(1 - e2 * Math.sin(phi) ** 2)
    phi = Math.atan2(z + e2 * nu * Math.sin(phi), p)
  }
  // Near a pole p goes to nothing, so the height comes from whichever of both is the longer.
  const height = Math.abs(phi) < Math.PI / 4 ? p / Math.cos(phi) - nu : z / Math.sin(phi) - nu * (1 - e2)
  // The longitude comes out between -180 and 180: 190 returns as -170.
  return [Math.atan2(y, x) / degree, phi / degree, height]
}

function molodensky(
  [longitude, latitude, height = 0]: Position,
  move: Position,
  from: Ellipsoid,
  to: Ellipsoid,
) {
  const [dx, dy, dz] = move
  const phi = latitude * degree
  const lambda = longitude * degree
  const [sin, cos] = [Math.sin(phi), Math.cos(phi)]
  const e2 = eccentricity(from)
  // Both differences are target minus source; swapping them would move heights the wrong way.
  const da = to.a - from.a
  const df = flattening(to) - flattening(from)
  const nu = from.a / Math.sqrt(1 - e2 * sin * sin)
  // The radius of curvature along the meridian. It turns metres north into an angle, as `nu` does
  // for metres east.
  const rho = (from.a * (1 - e2)) / (1 - e2 * sin * sin) ** 1.5
  const north =
    (-dx * sin * Math.cos(lambda) -
      dy * sin * Math.sin(lambda) +
      dz * cos +
      (da * nu * e2 * sin * cos) / from.a +
      df * ((rho * from.a) / from.b + (nu * from.b) / from.a) * sin * cos) /
    (rho + height)
  // Circles of latitude shrink with the cosine: at 60° a metre east is about twice the angle that
  // it is at the equator.
  const east = (-dx * Math.sin(lambda) + dy * Math.cos(lambda)) / ((nu + height) * cos)
  const up =
    dx * cos * Math.cos(lambda) +
    dy * cos * Math.sin(lambda) +
    dz * sin -
    (da * from.a) / nu +
    ((df * from.b) / from.a) * nu * sin * sin
  return [longitude + east / degree, latitude + north / degree, height + up]
}

function abridgedMolodensky(
  [longitude, latitude, height = 0]: Position,
  [dx, dy, dz]: Position,
  from: Ellipsoid,
  to: Ellipsoid,
) {
  const phi = latitude * degree
  const lambda = longitude * degree
  const [sin, cos] = [Math.sin(phi), Math.cos(phi)]
  const e2 = eccentricity(from)
  const da = to.a - from.a
  // The changes of size and shape are folded into one term. The height of the place plays no part
  // in the shifts north and east here, which is what sets this apart from the full formulas.
  const change = from.a * (flattening(to) - flattening(from)) + flattening(from) * da
  const nu = from.a / Math.sqrt(1 - e2 * sin * sin)
  const rho = (from.a * (1 - e2)) / (1 - e2 * sin * sin) ** 1.5
  const north =
    (-dx * sin * Math.cos(lambda) - dy * sin * Math.sin(lambda) + dz * cos + change * Math.sin(2 * phi)) / rho
  const east = (-dx * Math.sin(lambda) + dy * Math.cos(lambda)) / (nu * cos)
  // With no offsets, the height at the equator changes by -da: on an ellipsoid whose `a` is 251 m
  // larger, a place lies 251 m lower.
  const up = dx * cos * Math.cos(lambda) + dy * cos * Math.sin(lambda) + dz * sin + change * sin * sin - da
  return [longitude + east / degree, latitude + north / degree, height + up]
}
