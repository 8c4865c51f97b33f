import { MathUtils, Vector3 } from 'three'
import type { ArStage } from '../ArStage'
import { headingOf } from '../turns'
import type { ArSession } from '../types'

/** Who looks so many degrees past the way still sees it. */
const inSight = 25

/**
 * Turns an arrow to where somebody must look who is led along a way, and hides it from whoever looks there already. The
 * answer ends it.
 */
export function pointAhead(stage: ArStage, arrow: HTMLElement): () => void {
  let leave = () => {}
  const unfollow = stage.follow((session) => {
    leave()
    arrow.style.visibility = 'hidden'
    if (!session) return
    leave = session.onFrame(() => {
      const turn = stage.ahead && turnTo(session, stage.ahead)
      const isNeeded = turn !== undefined && Math.abs(turn) > inSight
      arrow.style.visibility = isNeeded ? '' : 'hidden'
      if (isNeeded) arrow.style.transform = `rotate(${turn}deg)`
    })
  })
  return () => {
    leave()
    unfollow()
  }
}

/** Degrees to the right, from −180 to 180. */
function turnTo(
  { camera, world, here, fromMap }: ArSession,
  { lon, lat }: { lon: number; lat: number },
): number {
  const heading = MathUtils.degToRad(headingOf(camera.quaternion))
  const look = new Vector3(Math.sin(heading), 0, -Math.cos(heading)).add(camera.position)
  const eye = here()
  const bearing = ({ x, z }: Vector3) => MathUtils.radToDeg(Math.atan2(x - eye.x, eye.z - z))
  const turn = bearing(fromMap(lon, lat)) - bearing(world.worldToLocal(look))
  return MathUtils.euclideanModulo(turn + 180, 360) - 180
}
