/*
 * Turns what the sensors tell into a camera pose. The listeners for motion and position merely
 * store their latest values in `turn` and `stand`; the tracker's `follow` carries both over to the
 * camera for a picture. `hit` then works from that same camera, so a finger is answered for the
 * pose last applied. `end` stops the listeners and the film that the setup started.
 */
import { Plane, Quaternion, Ray, Vector3 } from 'three'
import { type CameraError, closeCamera, openCamera, setLines } from '@/platform/camera'
import { hearsMotion, isMotionAllowed } from '@/platform/motion'
import { position } from '@/platform/position'
import { isRough } from '../collect/judgePosition'
import { shownAngle } from './shownAngle'
import { lensTurn } from './turns'
import { ArError, type Picture, type Tracker } from './types'

const ground = new Plane(new Vector3(0, 1, 0), 0)

/** Part of the way to the next position that each picture takes: things glide in place of jumping. */
const pace = 0.1

interface Walk {
  eye: number
  view: number
  /** Where in the room the device is when it has this position; absent: it stays where it is. */
  follow?(lon: number, lat: number): Vector3 | undefined
}

/** Without tracking: the camera's film, the way in which the device is held, and a ground that is taken for flat. */
export async function followSensors(
  { room, camera }: Picture,
  { eye, view, follow }: Walk,
  onEnd: () => void,
): Promise<Tracker> {
  // Comes before the camera opens: when it throws, there is no stream yet that somebody would have
  // to close.
  await askForMotion()
  const stream = await openCamera(onEnd).catch((error: CameraError) => {
    throw new ArError(`camera_${error.code}`, error.message)
  })
  await setLines(stream, 720)
  stream.getVideoTracks()[0]?.addEventListener('ended', onEnd)
  const film = document.createElement('video')
  Object.assign(film, { srcObject: stream, muted: true, playsInline: true })
  film.setAttribute('aria-hidden', 'true')
  Object.assign(film.style, {
    position: 'absolute',
    inset: '0',
    width: '100%',
    height: '100%',
    objectFit: 'cover',
  })
  room.prepend(film)
  await film.play()

  const [turn, stand] = [new Quaternion(), new Vector3(0, eye, 0)]
  // Starts at eye height; otherwise the first pictures would glide there from wherever the camera
  // was.
  camera.position.copy(stand)
  let hasTurned = false
  const hear = ({ alpha, beta, gamma }: DeviceOrientationEvent) => {
    if (alpha === null || beta === null || gamma === null) return
    turn.copy(lensTurn({ alpha, beta, gamma }, screen.orientation?.angle ?? 0))
    hasTurned = true
  }
  addEventListener('deviceorientation', hear)
  const stopWalk =
    follow &&
    position.watch(
      (fix) => {
        // A rough fix, or one for which `follow` has no spot, leaves the device where it last
        // stood.
        const spot = isRough(fix) ? undefined : follow(fix.longitude, fix.latitude)
        if (spot) stand.set(spot.x, stand.y, spot.z)
      },
      () => {},
    )
  return {
    async hit(way) {
      const ray = new Ray(camera.position, way.clone().applyQuaternion(camera.quaternion))
      // A ray that points above the horizon never meets the ground, and `null` becomes
      // `undefined`. With the eye at 1.5 m, looking 45 degrees down hits 1.5 m ahead.
      return ray.intersectPlane(ground, new Vector3()) ?? undefined
    },
    hold() {},
    // Sets the camera as well as `stand`, so a new height counts at once and does not glide in.
    raise(height) {
      stand.y = height
      camera.position.y = height
    },
    follow() {
      const { clientWidth: width, clientHeight: height } = room
      camera.aspect = width / height
      // A video's size is 0 until its metadata is there; the room's size fills in until then.
      const picture = { width: film.videoWidth || width, height: film.videoHeight || height }
      camera.fov = shownAngle({ width, height }, picture, view)
      camera.updateProjectionMatrix()
      camera.quaternion.copy(turn)
      camera.position.lerp(stand, pace)
      // False until a complete reading has come: before that, `turn` is just the unturned start
      // value.
      return hasTurned
    },
    end() {
      stopWalk?.()
      removeEventListener('deviceorientation', hear)
      closeCamera(stream, film)
      film.remove()
    },
  }
}

async function askForMotion(): Promise<void> {
  const isAllowed = await isMotionAllowed().catch((error: Error) => {
    throw new ArError('ar_untouched', error.message)
  })
  if (!isAllowed) throw new ArError('motion_denied', 'The motion sensors are not allowed')
  if (!(await hearsMotion())) throw new ArError('motion_missing', 'The device has no motion sensors')
}
