/*
 * Builds a way as two flat meshes in one group: a translucent ribbon and white arrows above it.
 * Both start as lists of corners, six for each quad, which `drawWay` fills piece by piece and
 * `flat` lifts to a fixed height.
 */
import {
  BufferGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Vector3,
} from 'three'
import type { Way } from '../../roads/types'

/** Metres. */
const width = 0.45
const arrow = { every: 4, length: 0.6, width: 0.75, thick: 0.25 }

type Corner = [east: number, south: number]

/** The line of a way on the ground with arrows that run along it. Inside a building only the part on one floor. */
export function drawWay(
  { steps }: Way,
  fromMap: (lon: number, lat: number) => Vector3,
  floor?: string,
): Group {
  const ribbon: Corner[] = []
  const arrows: Corner[] = []
  // Metres from the start of the current piece to the middle of the next arrow. The rest carries
  // over corners: on a first piece of 5 m an arrow sits at 2, `next` becomes 6, then 1, so the
  // following arrow again comes 4 m later.
  let next = arrow.every / 2
  for (const { positions } of steps.filter((step) => !floor || step.floor === floor)) {
    const spots = positions.map(([lon, lat]) => fromMap(lon!, lat!))
    for (const [n, to] of spots.slice(1).entries()) {
      const from = spots[n]!
      const length = from.distanceTo(to)
      // Two equal positions have no direction; dividing by 0 would put NaN into the corners.
      if (length === 0) continue
      const ahead = to.clone().sub(from).divideScalar(length)
      // A positive `aside` lies to the right of the direction of walking.
      const at = (along: number, aside: number): Corner => [
        from.x + ahead.x * along - ahead.z * aside,
        from.z + ahead.z * along + ahead.x * aside,
      ]
      // A little longer at both ends: so corners have no gap.
      const [a, b, half] = [-width / 4, length + width / 4, width / 2]
      ribbon.push(...quad(at(a, -half), at(b, -half), at(b, half), at(a, half)))
      for (; next < length; next += arrow.every) {
        for (const side of [-arrow.width / 2, arrow.width / 2]) {
          const [tip, back] = [next + arrow.length / 2, next - arrow.length / 2]
          arrows.push(
            ...quad(at(tip, 0), at(back, side), at(back - arrow.thick, side), at(tip - arrow.thick, 0)),
          )
        }
      }
      next -= length
    }
  }
  const group = new Group()
  group.add(flat(ribbon, '#1F6FEB', 0.02, 0.7), flat(arrows, '#FFFFFF', 0.04, 1))
  return group
}

/**
 * Two triangles that share the side from `a` to `c`. The halves of an arrow are mirrored and so
 * wind in opposite ways, which is why the paint shows both sides.
 */
const quad = (a: Corner, b: Corner, c: Corner, d: Corner): Corner[] => [a, b, c, a, c, d]

function flat(corners: Corner[], color: string, height: number, opacity: number): Mesh {
  const shape = new BufferGeometry()
  const positions = corners.flatMap(([x, z]) => [x, height, z])
  shape.setAttribute('position', new Float32BufferAttribute(positions, 3))
  const paint = new MeshBasicMaterial({
    color,
    opacity,
    transparent: true,
    side: DoubleSide,
    depthWrite: false,
  })
  const mesh = new Mesh(shape, paint)
  // Without depth writing the order of drawing decides what covers what: 0.04 comes after 0.02, so
  // arrows stay on top of the ribbon.
  mesh.renderOrder = height
  return mesh
}
