/** The flat picture of a map: where it looks, how near, and how map positions fall on it. */
import type { Bounds, Position } from '../geometry/types'
import type { ScreenPoint } from './types'

export interface Camera {
  center: Position
  /** Map units of one layout unit. */
  resolution: number
  /** Radians, clockwise. */
  rotation: number
  width: number
  height: number
}

export function toScreen(camera: Camera, position: Position): ScreenPoint {
  const x = (position[0] - camera.center[0]) / camera.resolution
  const y = (position[1] - camera.center[1]) / camera.resolution
  const cos = Math.cos(camera.rotation)
  const sin = Math.sin(camera.rotation)
  return { x: camera.width / 2 + x * cos + y * sin, y: camera.height / 2 + x * sin - y * cos }
}

export function toMap(camera: Camera, point: ScreenPoint): Position {
  const x = (point.x - camera.width / 2) * camera.resolution
  const y = (camera.height / 2 - point.y) * camera.resolution
  const cos = Math.cos(camera.rotation)
  const sin = Math.sin(camera.rotation)
  return [camera.center[0] + x * cos - y * sin, camera.center[1] + x * sin + y * cos]
}

/** The least upright rectangle that holds all that is seen. */
export function boundsOf(camera: Camera): Bounds {
  const cos = Math.abs(Math.cos(camera.rotation))
  const sin = Math.abs(Math.sin(camera.rotation))
  const across = ((camera.width * cos + camera.height * sin) / 2) * camera.resolution
  const up = ((camera.width * sin + camera.height * cos) / 2) * camera.resolution
  const [x, y] = camera.center
  return { left: x - across, right: x + across, bottom: y - up, top: y + up }
}

/** The same look at the map with a margin around it, as a share of its size on each side. */
export function widened(camera: Camera, margin: number): Camera {
  return {
    ...camera,
    width: Math.ceil(camera.width * (1 + 2 * margin)),
    height: Math.ceil(camera.height * (1 + 2 * margin)),
  }
}

export function contains(outer: Bounds, inner: Bounds): boolean {
  return (
    outer.left <= inner.left &&
    outer.bottom <= inner.bottom &&
    outer.right >= inner.right &&
    outer.top >= inner.top
  )
}

/** Whether all that `view` shows lies on the picture taken by `picture`. */
export function covers(picture: Camera, view: Camera): boolean {
  const corners = [
    { x: 0, y: 0 },
    { x: view.width, y: 0 },
    { x: 0, y: view.height },
    { x: view.width, y: view.height },
  ]
  return corners.every((corner) => {
    const { x, y } = toScreen(picture, toMap(view, corner))
    return x >= -1 && y >= -1 && x <= picture.width + 1 && y <= picture.height + 1
  })
}

/** The CSS transform, from the upper left corner, that lays a picture taken by `picture` where `view` sees it. */
export function placing(picture: Camera, view: Camera): string {
  const corner = toScreen(view, toMap(picture, { x: 0, y: 0 }))
  const scale = picture.resolution / view.resolution
  const turn = view.rotation - picture.rotation
  const cos = scale * Math.cos(turn)
  const sin = scale * Math.sin(turn)
  return `matrix(${cos}, ${sin}, ${-sin}, ${cos}, ${corner.x}, ${corner.y})`
}
