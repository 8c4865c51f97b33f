import type { Group, Object3D, PerspectiveCamera, Vector3 } from 'three'
import type { CameraFault } from '@/platform/camera'

/** `tracked`: the device finds its way in the room by itself. `sensors`: it knows how it is held; the ground is taken for flat. */
export type ArKind = 'tracked' | 'sensors'

/**
 * Why there is no session. `ar_untouched`: the browser wants a tap first. `ar_ended`: the device has ended it by itself.
 */
export type ArFault =
  | `camera_${CameraFault}`
  | 'motion_missing'
  | 'motion_denied'
  | 'ar_untouched'
  | 'ar_ended'
  | 'ar_no_graphics'
  /** Its code hasn't reached the device yet. */
  | 'ar_not_here'

/** A session of this kind, or why there is none. */
export interface ArState {
  kind?: ArKind
  fault?: ArFault
  /** Of a session that begins: the device knows where north is. */
  hasCompass?: boolean
  /** Where the device was when a session ended that knew it. */
  place?: { lon: number; lat: number }
}

export class ArError extends Error {
  override name = 'ArError'
  constructor(
    readonly code: ArFault,
    message: string,
  ) {
    super(message)
  }
}

/** Where the device stands, and in which direction it looks: degrees, clockwise from north. */
export interface Datum {
  lon: number
  lat: number
  heading: number
}

export interface ArOptions {
  /** Metres from the ground to the lens. Tracked sessions find out by themselves. */
  eye?: number
  /** Degrees that the camera sees along the longer side of its picture. Tracked sessions know it. */
  view?: number
  /** Without tracking, follow the position: for recording and guidance, since all that is placed jumps with it. */
  walking?: boolean
  /** The session is over; with a `fault` when nobody here has ended it. */
  onEnd?(state: ArState): void
}

/**
 * The camera's picture with things standing in it. Spots are metres from the datum: x east, y up, z south. Places on the
 * screen are those of the browser's window.
 */
export interface ArSession {
  readonly kind: ArKind
  /** Fills this element, which lies above the camera's picture. */
  readonly room: HTMLElement
  readonly world: Group
  readonly camera: PerspectiveCamera
  /** Tells at every picture. The answer ends it. */
  onFrame(listener: () => void): () => void

  fromMap(lon: number, lat: number, height?: number): Vector3
  toMap(spot: Vector3): { lon: number; lat: number; height: number }
  /** The device stands at this place now and looks that way. Without a heading its compass says it, else it looks south. */
  fix(place: Omit<Datum, 'heading'> & { heading?: number }): void

  hasCompass(): boolean
  /** So many metres above the ground the lens is held from now on. Tracked sessions know better. */
  raise(eye: number): void
  /** Where the lens is. */
  here(): Vector3
  /** The spot on the ground or on a surface under a finger. */
  pointAt(x: number, y: number): Promise<Vector3 | undefined>
  /** How many metres above a spot on the ground a finger points. */
  heightAt(x: number, y: number, foot: Vector3): number | undefined
  /**
   * Models and lines come as objects of the scene; anything flat as an element with a width in its style, which becomes
   * `width` metres, upright and facing the viewer. `world.remove` takes it away.
   */
  put(thing: Object3D | HTMLElement, at: Vector3, width?: number): Object3D

  pause(): void
  resume(): void
  end(): void
}

/** How the place of the lens in the room is known. */
export interface Tracker {
  /** The spot in the room that a ray from the lens meets. The way is as the camera sees it. */
  hit(way: Vector3): Promise<Vector3 | undefined>
  /** Brings the camera to where the device is. False while that isn't known yet. */
  follow(frame?: XRFrame): boolean
  raise?(eye: number): void
  /** The datum stays where it is when the device corrects its idea of the room. */
  hold(): void
  end(): void
}

/** What trackers work on. */
export interface Picture {
  room: HTMLElement
  world: Group
  camera: PerspectiveCamera
}
