/** The camera picture with things standing in it: tracked by the device where it can, else by its sensors over flat ground. */
import {
  Euler,
  Group,
  MathUtils,
  type Object3D,
  PerspectiveCamera,
  Plane,
  Quaternion,
  Ray,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three'
import { CSS3DObject, CSS3DRenderer } from 'three/addons/renderers/CSS3DRenderer.js'

export type Datum = { lon: number; lat: number; heading: number }
const up = new Vector3(0, 1, 0)

export async function supportsAr(): Promise<'tracked' | 'sensors' | undefined> {
  if (await navigator.xr?.isSessionSupported('immersive-ar').catch(() => false)) return 'tracked'
  const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? []
  return 'DeviceOrientationEvent' in globalThis && devices.some(({ kind }) => kind === 'videoinput')
    ? 'sensors'
    : undefined
}

/** Must begin in a tap. `eye`: metres from ground to lens; `view`: degrees along the picture's longer side; `walking`: without tracking, follow the position. */
export async function startAr(
  room: HTMLElement,
  { eye = 1.5, view = 65, walking = false, onEnd = () => {} } = {},
) {
  const kind = await supportsAr()
  if (!kind) throw new Error('This device has neither tracking nor a camera with sensors')
  const [scene, world, camera] = [new Scene(), new Group(), new PerspectiveCamera(view, 1, 0.05, 500)]
  scene.add(world) // x east, y up, z south of the datum
  const solid = new WebGLRenderer({ alpha: true, antialias: true })
  const flat = new CSS3DRenderer() // texts, web pages, pictures and videos stay real elements
  for (const { domElement } of [solid, flat])
    Object.assign(domElement.style, { position: 'absolute', inset: '0' })
  room.append(solid.domElement, flat.domElement)
  solid.setSize(room.clientWidth, room.clientHeight)
  const frames = new Set<() => void>()
  let datum: Datum = { lon: 0, lat: 0, heading: 0 }

  async function track() {
    const session = await navigator.xr!.requestSession('immersive-ar', {
      requiredFeatures: ['hit-test', 'local-floor'],
      optionalFeatures: ['dom-overlay', 'anchors'],
      domOverlay: { root: document.body }, // only what lies in it stays visible: dialogs and toasts, too
    })
    solid.xr.enabled = true
    solid.xr.setReferenceSpaceType('local-floor')
    await solid.xr.setSession(session)
    session.addEventListener('end', finish)
    const [viewer, floor] = [await session.requestReferenceSpace('viewer'), solid.xr.getReferenceSpace()!]
    let anchor: XRAnchor | undefined
    return {
      /** Each tap points its own way, so it asks with a ray of its own and waits for the answer. */
      async hit({ x, y, z }: Vector3) {
        const source = (await session.requestHitTestSource!({
          space: viewer,
          offsetRay: new XRRay(new DOMPoint(), { x, y, z, w: 0 }),
        }))!
        const look = (left: number) =>
          new Promise<Vector3 | undefined>((done) =>
            session.requestAnimationFrame((_, frame) => {
              // a frame answers only while it is drawn
              const at = frame.getHitTestResults(source)[0]?.getPose(floor)?.transform.position
              done(at ? new Vector3(at.x, at.y, at.z) : left ? look(left - 1) : undefined)
            }),
          )
        return look(20).finally(() => source.cancel())
      },
      /** The datum stays put when the device corrects its idea of the room. */
      hold: () =>
        session.requestAnimationFrame(async (_, frame) => {
          anchor?.delete()
          anchor = await frame.createAnchor?.(new XRRigidTransform(world.position, world.quaternion), floor)
        }),
      follow(frame?: XRFrame) {
        const eyes = solid.xr.getCamera().cameras[0]
        if (!eyes) return
        camera.projectionMatrix.copy(eyes.projectionMatrix)
        camera.projectionMatrixInverse.copy(eyes.projectionMatrixInverse)
        eyes.matrixWorld.decompose(camera.position, camera.quaternion, camera.scale)
        const held = anchor && frame?.getPose(anchor.anchorSpace, floor)?.transform
        if (held) world.position.copy(held.position)
        if (held) world.quaternion.copy(held.orientation)
      },
      end: () => session.end(),
    }
  }

  async function sense() {
    const asking = DeviceOrientationEvent as unknown as { requestPermission?: () => Promise<string> }
    if ((await asking.requestPermission?.()) === 'denied')
      throw new Error('The motion sensors are not allowed')
    const stream = await navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'environment', width: { ideal: 1280 } },
    })
    const video = Object.assign(document.createElement('video'), {
      srcObject: stream,
      muted: true,
      playsInline: true,
    })
    Object.assign(video.style, {
      position: 'absolute',
      inset: '0',
      width: '100%',
      height: '100%',
      objectFit: 'cover',
    })
    room.prepend(video)
    await video.play()
    const [turn, stand] = [new Quaternion(), new Vector3(0, eye, 0)]
    const about = (x: 0 | 1, angle: number) =>
      new Quaternion().setFromAxisAngle(new Vector3(x, 0, 1 - x), angle)
    const onTurn = ({ alpha, beta, gamma }: DeviceOrientationEvent) => {
      if (alpha === null || beta === null || gamma === null) return
      const [x, y, z, side] = [beta, alpha, -gamma, -screen.orientation.angle].map(MathUtils.degToRad) as [
        number,
        number,
        number,
        number,
      ]
      turn
        .setFromEuler(new Euler(x, y, z, 'YXZ'))
        .multiply(about(1, -Math.PI / 2))
        .multiply(about(0, side))
    }
    addEventListener('deviceorientation', onTurn)
    const onMove = ({ coords }: GeolocationPosition) =>
      datum.lat && stand.copy(world.localToWorld(fromMap(coords.longitude, coords.latitude, eye)))
    const steps = walking
      ? navigator.geolocation.watchPosition(onMove, () => {}, { enableHighAccuracy: true })
      : 0
    return {
      hit: async (way: Vector3) =>
        new Ray(camera.position, way.clone().applyQuaternion(camera.quaternion)).intersectPlane(
          new Plane(up, 0),
          new Vector3(),
        ) ?? undefined,
      hold() {},
      follow() {
        camera.aspect = room.clientWidth / room.clientHeight
        camera.fov = MathUtils.radToDeg(
          Math.atan(Math.tan(MathUtils.degToRad(view / 2)) / Math.max(1, camera.aspect)) * 2,
        )
        camera.updateProjectionMatrix()
        camera.quaternion.copy(turn)
        camera.position.lerp(stand, camera.position.y ? 0.1 : 1)
      },
      async end() {
        navigator.geolocation.clearWatch(steps)
        removeEventListener('deviceorientation', onTurn)
        for (const part of stream.getTracks()) part.stop()
        video.remove()
        finish()
      },
    }
  }

  /** Metres of one degree at the datum. */
  function degree() {
    const [lat, size, flatness] = [MathUtils.degToRad(datum.lat), MathUtils.degToRad(6378137), 0.00669438]
    const curve = 1 - flatness * Math.sin(lat) ** 2
    return { north: (size * (1 - flatness)) / curve ** 1.5, east: (size * Math.cos(lat)) / Math.sqrt(curve) }
  }
  const fromMap = (lon: number, lat: number, height = 0) =>
    new Vector3((lon - datum.lon) * degree().east, height, (datum.lat - lat) * degree().north)
  const toMap = ({ x, y, z }: Vector3) => ({
    lon: datum.lon + x / degree().east,
    lat: datum.lat - z / degree().north,
    height: y,
  })
  /** Where a finger points, as the camera sees it. */
  function aim(x: number, y: number) {
    const { left, top, width, height } = room.getBoundingClientRect()
    return new Vector3(((x - left) / width) * 2 - 1, 1 - ((y - top) / height) * 2, 0.5)
      .applyMatrix4(camera.projectionMatrixInverse)
      .normalize()
  }
  function draw(_: number, frame?: XRFrame) {
    tracker.follow(frame)
    camera.updateMatrixWorld()
    if (!solid.xr.isPresenting) solid.setSize(room.clientWidth, room.clientHeight)
    flat.setSize(room.clientWidth, room.clientHeight)
    solid.render(scene, camera)
    flat.render(scene, camera)
    for (const tell of frames) tell()
  }
  function finish() {
    solid.setAnimationLoop(null)
    solid.dispose()
    for (const { domElement } of [solid, flat]) domElement.remove()
    onEnd()
  }
  const tracker = await (kind === 'tracked' ? track() : sense())
  solid.setAnimationLoop(draw)

  return {
    kind,
    world,
    frames,
    fromMap,
    toMap,
    pause: () => solid.setAnimationLoop(null),
    resume: () => solid.setAnimationLoop(draw),
    end: () => tracker.end(),
    here: () => world.worldToLocal(camera.position.clone()),
    /** The spot on the ground or on a surface under a finger, in metres from the datum. */
    async pointAt(x: number, y: number) {
      const spot = await tracker.hit(aim(x, y))
      return spot && world.worldToLocal(spot)
    },
    /** How high above a spot a finger points. */
    heightAt(x: number, y: number, foot: Vector3) {
      const base = world.localToWorld(foot.clone())
      const wall = new Plane().setFromNormalAndCoplanarPoint(
        camera.position.clone().sub(base).setY(0).normalize(),
        base,
      )
      const top = new Ray(camera.position, aim(x, y).applyQuaternion(camera.quaternion)).intersectPlane(
        wall,
        new Vector3(),
      )
      return top ? top.y - base.y : undefined
    },
    /** The device stands at this place now and looks that way. */
    fix(place: Datum) {
      datum = place
      const [look, top] = [new Vector3(0, 0, -1), up.clone()].map((way) =>
        way.applyQuaternion(camera.quaternion),
      ) as [Vector3, Vector3]
      const ahead = look.clone().multiplyScalar(top.y).addScaledVector(top, -look.y) // holds for a device that looks down, too
      world.rotation.set(0, Math.atan2(-ahead.x, -ahead.z) + MathUtils.degToRad(place.heading), 0)
      world.position.set(camera.position.x, 0, camera.position.z)
      world.updateMatrixWorld()
      tracker.hold()
    },
    /** Models and lines come as objects of the scene; anything flat as an element, `width` metres wide, upright and facing the viewer. */
    put(thing: Object3D | HTMLElement, at: Vector3, width = 1) {
      const object = thing instanceof HTMLElement ? new CSS3DObject(thing) : thing
      if (thing instanceof HTMLElement) object.scale.setScalar(width / Number.parseFloat(thing.style.width))
      object.position.copy(at)
      world.add(object)
      object.lookAt(camera.position.x, world.localToWorld(at.clone()).y, camera.position.z)
      return object
    },
  }
}
