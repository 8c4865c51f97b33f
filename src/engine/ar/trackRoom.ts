import { Vector3, type WebGLRenderer } from 'three'
import { ArError, type Picture, type Tracker } from './types'

/** So many pictures, at the most, until a surface is found where a finger points. */
const mostPictures = 20

const faults: Record<string, 'ar_untouched' | 'camera_denied'> = {
  SecurityError: 'ar_untouched',
  NotAllowedError: 'camera_denied',
}

/** The device itself follows the room, and finds what a ray meets. */
export async function trackRoom(
  { world, camera }: Picture,
  solid: WebGLRenderer,
  onEnd: () => void,
): Promise<Tracker> {
  const session = await navigator
    .xr!.requestSession('immersive-ar', {
      requiredFeatures: ['hit-test', 'local-floor'],
      optionalFeatures: ['dom-overlay', 'anchors'],
      // Only what lies in it stays visible: dialogs and messages, too.
      domOverlay: { root: document.body },
    })
    .catch(({ name, message }: Error) => {
      throw new ArError(faults[name] ?? 'camera_busy', message)
    })
  session.addEventListener('end', onEnd)
  solid.xr.enabled = true
  solid.xr.setReferenceSpaceType('local-floor')
  await solid.xr.setSession(session)
  const viewer = await session.requestReferenceSpace('viewer')
  const floor = solid.xr.getReferenceSpace()!
  let anchor: XRAnchor | undefined

  /** A frame answers only while it is drawn. */
  const look = (source: XRHitTestSource, left = mostPictures): Promise<Vector3 | undefined> =>
    new Promise((resolve) =>
      session.requestAnimationFrame((_, frame) => {
        const spot = frame.getHitTestResults(source)[0]?.getPose(floor)?.transform.position
        if (spot) return resolve(new Vector3(spot.x, spot.y, spot.z))
        resolve(left > 0 ? look(source, left - 1) : undefined)
      }),
    )
  return {
    async hit({ x, y, z }) {
      const ray = new XRRay(new DOMPoint(), { x, y, z, w: 0 })
      const source = await session.requestHitTestSource!({ space: viewer, offsetRay: ray })
      return source && look(source).finally(() => source.cancel())
    },
    hold() {
      session.requestAnimationFrame(async (_, frame) => {
        anchor?.delete()
        const here = new XRRigidTransform(world.position, world.quaternion)
        anchor = await frame.createAnchor?.(here, floor)?.catch(() => undefined)
      })
    },
    follow(frame) {
      const eyes = solid.xr.getCamera().cameras[0]
      if (!eyes) return false
      camera.projectionMatrix.copy(eyes.projectionMatrix)
      camera.projectionMatrixInverse.copy(eyes.projectionMatrixInverse)
      eyes.matrixWorld.decompose(camera.position, camera.quaternion, camera.scale)
      const held = anchor && frame?.getPose(anchor.anchorSpace, floor)?.transform
      if (held) {
        world.position.copy(held.position)
        world.quaternion.copy(held.orientation)
      }
      return true
    },
    // One that the device has ended refuses.
    end: () => void session.end().catch(() => {}),
  }
}
