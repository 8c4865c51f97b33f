import { Euler, MathUtils, Quaternion, Vector3 } from 'three'

const { degToRad, radToDeg } = MathUtils

/** As the device tells how it is held, in degrees. */
export interface Held {
  alpha: number
  beta: number
  gamma: number
}

const throughBack = new Quaternion().setFromAxisAngle(new Vector3(1, 0, 0), -Math.PI / 2)

/** How the lens in the back looks into a room whose y is up and whose −z is where `alpha` begins. `side`: angle of the screen. */
export function lensTurn({ alpha, beta, gamma }: Held, side: number): Quaternion {
  return new Quaternion()
    .setFromEuler(new Euler(degToRad(beta), degToRad(alpha), degToRad(-gamma), 'YXZ'))
    .multiply(throughBack)
    .multiply(new Quaternion().setFromAxisAngle(new Vector3(0, 0, 1), degToRad(-side)))
}

/** Degrees, clockwise from −z, in which a lens looks. Holds for a device that looks down or up, too. */
export function headingOf(turn: Quaternion): number {
  const look = new Vector3(0, 0, -1).applyQuaternion(turn)
  const top = new Vector3(0, 1, 0).applyQuaternion(turn)
  const ahead = look.clone().multiplyScalar(top.y).addScaledVector(top, -look.y)
  return (radToDeg(Math.atan2(ahead.x, -ahead.z)) + 360) % 360
}
