/*
 * Runs a session that draws one scene with one camera in two layers: WebGL for solid things and
 * CSS3D for elements. `startAr` gets a tracker from the sensors or from a tracked room, starts the
 * drawing loop and waits until a frame reports that the device is placed. The session converts
 * between longitude and latitude and the `world` group, which `fix` moves and turns; before the
 * first `fix`, 0, 0 serves as the datum. Every ending goes through `finish`, which acts only once.
 */
import {
  Group,
  MathUtils,
  type Object3D,
  PerspectiveCamera,
  Plane,
  Ray,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three'
import { CSS3DObject, CSS3DRenderer } from 'three/addons/renderers/CSS3DRenderer.js'
import { takeCamera } from '@/platform/camera'
import { createListeners } from '@/platform/listeners'
import { keepScreenOn } from '@/platform/screenLock'
import { followSensors } from './followSensors'
import { metresAround } from './metresAround'
import { seeThrough } from './seeThrough'
import { usualView } from './shownAngle'
import { supportsAr } from './supportsAr'
import { trackRoom } from './trackRoom'
import { headingOf } from './turns'
import { ArError, type ArFault, type ArOptions, type ArSession, type Tracker } from './types'
import { watchCompass } from './watchCompass'

/** Whoever has to fix the datum by hand is asked to look this way. */
const south = 180

/** Shows the camera's picture in an element. Begins in a tap, or soon after one. Rejects with an `ArError`. */
export async function startAr(room: HTMLElement, options: ArOptions = {}): Promise<ArSession> {
  const { eye = 1.5, view = usualView, walking = false, onEnd } = options
  const { kind, fault = 'motion_missing' } = await supportsAr()
  if (!kind) throw new ArError(fault, 'This device shows nothing in the picture of its camera')
  const [scene, world, camera] = [new Scene(), new Group(), new PerspectiveCamera(view, 1, 0.05, 500)]
  scene.add(world)
  const solid = newRenderer()
  /** Texts, web pages, pictures and films stay real elements. */
  const flat = new CSS3DRenderer()
  const layers = [solid.domElement, flat.domElement]
  for (const { style } of layers) Object.assign(style, { position: 'absolute', inset: '0' })
  room.append(...layers)
  const compass = watchCompass()
  // Whoever walks or aims with the device doesn't touch it for long.
  const releaseScreen = keepScreenOn()
  const frames = createListeners('the pictures of the camera')
  let around: ReturnType<typeof metresAround> | undefined
  let aside: Vector3 | undefined
  let heard: { lon: number; lat: number } | undefined
  let uncover = () => {}
  let tracker: Tracker | undefined
  let tellStart = () => {}
  /** The device knows where it is, so that a datum can be fixed. */
  const started = new Promise<void>((resolve) => {
    tellStart = resolve
  })
  // Only `end` sets this to false, so `onEnd` hears `ar_ended` just when something else stopped
  // the session.
  let isWanted = true
  let isOver = false

  // Kept apart from `finish` because a failed beginning also needs it: there the caller gets the
  // rejection, and `onEnd` isn't called.
  const clear = () => {
    isOver = true
    solid.setAnimationLoop(null)
    solid.dispose()
    compass.end()
    releaseScreen()
    for (const layer of layers) layer.remove()
  }
  const finish = () => {
    if (isOver) return
    clear()
    tracker?.end()
    uncover()
    // Without this, `startAr` would wait forever when the session ends before a frame was placed.
    tellStart()
    const place = around && session.toMap(session.here())
    onEnd?.({ fault: isWanted ? 'ar_ended' : undefined, place })
  }
  const picture = { room, world, camera }
  const begin = async () => {
    if (kind === 'sensors') {
      /** The position at which a datum is fixed only says how far both are from each other. */
      const follow = (lon: number, lat: number) => {
        heard = { lon, lat }
        if (!around) return undefined
        const spot = session.fromMap(lon, lat)
        // The first reading after a datum sets the offset, and later ones keep it, so that only
        // differences move the device. If the first spot has x 12 while the device is at x 0,
        // `aside` is -12, and a later spot at x 15 puts it at 3.
        aside ??= session.here().sub(spot).setY(0)
        return world.localToWorld(spot.add(aside))
      }
      return followSensors(picture, { eye, view, follow: walking ? follow : undefined }, finish)
    }
    await takeCamera(finish)
    const found = await trackRoom(picture, solid, finish)
    uncover = seeThrough(room)
    return found
  }

  /** Where a finger points, as the camera sees it. */
  const aim = (x: number, y: number) => {
    const { left, top, width, height } = room.getBoundingClientRect()
    // Pixels become coordinates from -1 to 1, with y turned upwards: 300 px into a room 400 px
    // wide gives 0.5. The depth of 0.5 doesn't matter, as only the direction is kept.
    return new Vector3(((x - left) / width) * 2 - 1, 1 - ((y - top) / height) * 2, 0.5)
      .applyMatrix4(camera.projectionMatrixInverse)
      .normalize()
  }
  let drawnSize = ''
  const fitRoom = () => {
    const { clientWidth: width, clientHeight: height } = room
    if (drawnSize === `${width} ${height}`) return
    drawnSize = `${width} ${height}`
    // While it presents an XR session, three.js refuses to change the size of a WebGL renderer.
    if (!solid.xr.isPresenting) solid.setSize(width, height)
    flat.setSize(width, height)
  }
  const draw = (_: number, frame?: XRFrame) => {
    const isPlaced = tracker?.follow(frame)
    camera.updateMatrixWorld()
    fitRoom()
    solid.render(scene, camera)
    flat.render(scene, camera)
    frames.tell()
    if (isPlaced) tellStart()
  }

  const session: ArSession = {
    kind,
    room,
    world,
    camera,
    onFrame: frames.add,
    fromMap(lon, lat, height = 0) {
      const { x, z } = (around ?? metresAround({ lon: 0, lat: 0 })).from({ lon, lat })
      return new Vector3(x, height, z)
    },
    toMap: (spot) => ({ ...(around ?? metresAround({ lon: 0, lat: 0 })).to(spot), height: spot.y }),
    fix({ lon, lat, heading = compass.heading() ?? south }) {
      around = metresAround({ lon, lat })
      // Needs the new `around`. The position heard last now falls on the origin, where the device
      // stands; if none was heard, the next reading sets the offset.
      aside = heard && session.fromMap(heard.lon, heard.lat).negate()
      // Turns the world until its -z points north: with a heading of 90 while the camera faces 30
      // in the scene, it turns by 60 degrees.
      world.rotation.set(0, MathUtils.degToRad(heading - headingOf(camera.quaternion)), 0)
      world.position.set(camera.position.x, 0, camera.position.z)
      world.updateMatrixWorld()
      tracker?.hold()
    },
    hasCompass: () => compass.heading() !== undefined,
    raise: (height) => tracker?.raise?.(height),
    // `worldToLocal` changes the vector that it gets, so the camera's own position has to be
    // cloned.
    here: () => world.worldToLocal(camera.position.clone()),
    async pointAt(x, y) {
      const spot = await tracker?.hit(aim(x, y))
      return spot && world.worldToLocal(spot)
    },
    // Stands an upright plane on the foot, facing the camera, and sees where the finger's ray
    // meets it. From 1.5 m high and 3 m away, a ray rising at 45 degrees gives 4.5 m. The answer
    // is undefined when the ray misses the plane.
    heightAt(x, y, foot) {
      const base = world.localToWorld(foot.clone())
      const towards = camera.position.clone().sub(base).setY(0).normalize()
      const wall = new Plane().setFromNormalAndCoplanarPoint(towards, base)
      const ray = new Ray(camera.position, aim(x, y).applyQuaternion(camera.quaternion))
      const top = ray.intersectPlane(wall, new Vector3())
      return top ? top.y - base.y : undefined
    },
    put(thing: Object3D | HTMLElement, at, width = 1) {
      const object = thing instanceof HTMLElement ? new CSS3DObject(thing) : thing
      // An element needs its width in pixels in its style: 400px shown 1 m wide gives a scale of
      // 0.0025.
      if (thing instanceof HTMLElement) object.scale.setScalar(width / Number.parseFloat(thing.style.width))
      object.position.copy(at)
      world.add(object)
      // Looking at the camera from the thing's own height keeps it upright. It must be in `world`
      // by now, since `lookAt` takes the parent's turn into account.
      object.lookAt(camera.position.x, world.localToWorld(at.clone()).y, camera.position.z)
      return object
    },
    pause: () => solid.setAnimationLoop(null),
    resume: () => solid.setAnimationLoop(draw),
    end() {
      isWanted = false
      finish()
    },
  }
  tracker = await begin().catch((error: unknown) => {
    clear()
    throw error
  })
  // `finish` may have run while `begin` was still waiting. It had no tracker to end then, so that
  // is done here.
  if (isOver) tracker.end()
  else solid.setAnimationLoop(draw)
  await started
  if (!isOver) return session
  uncover()
  throw new ArError('ar_ended', 'The session was over before it had begun')
}

function newRenderer(): WebGLRenderer {
  try {
    const solid = new WebGLRenderer({ alpha: true, antialias: true })
    // A screen with a ratio of 3 is drawn at 2, which is 4 instead of 9 pixels for each CSS pixel.
    solid.setPixelRatio(Math.min(devicePixelRatio, 2))
    return solid
  } catch (error) {
    throw new ArError('ar_no_graphics' satisfies ArFault, (error as Error).message)
  }
}
