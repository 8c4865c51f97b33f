import * as Cesium from '@cesium/engine'
import { flightAlong, flightRound } from './flights'
import type { Flight, SceneStage, Stand } from './types'

/** What a step of 1 does to the distance. A held button asks for about 6 in a second: that halves it. */
const strength = 0.11
/** Metres that the camera keeps to whatever it comes closer to. */
const closest = 8

/** The ways in which buttons move the camera. */
export function moves(
  scene: Cesium.Scene,
  { stand, goTo }: Pick<SceneStage, 'stand' | 'goTo'>,
): Pick<SceneStage, 'zoom' | 'turnTo' | 'middle' | 'fly'> {
  const { camera } = scene
  let steps = 0

  /** What the middle of the picture shows; the ground far ahead where that is sky. */
  const middle = (): { place: Cesium.Cartesian3; distance: number } => {
    const ray = new Cesium.Ray(camera.positionWC, camera.directionWC)
    const height = Math.max(closest, camera.positionCartographic.height)
    const hit = scene.globe.pick(ray, scene)
    const distance = hit ? Cesium.Cartesian3.distance(hit, ray.origin) : height * 4
    return { place: hit ?? Cesium.Ray.getPoint(ray, distance), distance }
  }

  const move = () => {
    const { distance } = middle()
    const wanted = distance * Math.exp(-steps * strength)
    steps = 0
    camera.move(camera.direction, distance - Math.max(wanted, Math.min(closest, distance)))
    scene.requestRender()
  }

  let flying: Flight | undefined

  /** Follows a way picture by picture until it says no more. */
  const follow = (at: (seconds: number) => Stand | null, start: number): Flight => {
    flying?.stop()
    const controller = scene.screenSpaceCameraController
    controller.enableInputs = false
    let isOver = false
    let seconds = start
    let last = performance.now()
    let settle: (isDone: boolean) => void
    const end = (isDone: boolean) => {
      if (isOver) return
      isOver = true
      if (!scene.isDestroyed()) controller.enableInputs = true
      settle(isDone)
    }
    const ended = new Promise<boolean>((resolve) => {
      settle = resolve
    })
    const step = (now: number) => {
      if (isOver) return
      if (scene.isDestroyed()) return end(false)
      // A picture that took long must not make the flight jump.
      seconds += Math.min(0.25, Math.max(0, now - last) / 1000)
      last = now
      const next = at(seconds)
      if (!next) return end(true)
      void goTo(next, 0)
      requestAnimationFrame(step)
    }
    requestAnimationFrame(step)
    flying = {
      get seconds() {
        return seconds
      },
      stop: () => end(false),
      ended,
    }
    return flying
  }

  return {
    middle() {
      const { longitude, latitude, height } = Cesium.Cartographic.fromCartesian(middle().place)
      return [Cesium.Math.toDegrees(longitude), Cesium.Math.toDegrees(latitude), height]
    },
    fly: (way, seconds = 0) => follow(isPlace(way) ? flightRound(way, stand()) : flightAlong(way), seconds),
    zoom(step) {
      if (!steps && step) requestAnimationFrame(() => !scene.isDestroyed() && move())
      steps += step
    },
    turnTo(heading) {
      const { place, distance } = middle()
      const offset = new Cesium.HeadingPitchRange(Cesium.Math.toRadians(heading), camera.pitch, distance)
      camera.lookAt(place, offset)
      camera.lookAtTransform(Cesium.Matrix4.IDENTITY)
      scene.requestRender()
    },
  }
}

function isPlace(way: Parameters<SceneStage['fly']>[0]): way is [number, number, number] {
  return typeof way[0] === 'number'
}
