import {
  BufferGeometry,
  Float32BufferAttribute,
  MathUtils,
  type Object3D,
  Points,
  PointsMaterial,
  Vector3,
} from 'three'
import { playSilently } from '@/platform/playSilently'
import type { ThingShelf } from '../../media/ThingShelf'
import type { ArStage } from '../ArStage'
import { dispose } from '../dispose'
import { headingOf } from '../turns'
import type { ArSession } from '../types'
import { type Made, makeElement } from './makeElement'
import type { Content, Thing, ThingKind } from './types'
import { webAddress } from './webAddress'

/** What a tap does: on the ground for `ADD` and `MODIFY`, on a placed thing for the others. */
export type TapAction = 'NONE' | 'ADD' | 'SELECT' | 'MODIFY' | 'DELETE'

/** What has happened by a tap. `fault`: it was to happen, and failed. */
export type Told = { event: 'TAP' | 'ADD' | 'MODIFY'; id: string } | { event: 'fault'; error: unknown }

/** So many metres before the lens stands what is placed where the device is: at the lens nobody would see it. */
const armsLength = 2
/** Metres around the datum beyond which things are too small to see. */
const sight = 100

type Place = Pick<Thing, 'lon' | 'lat' | 'height' | 'heading'>

interface Shown extends Made {
  object: Object3D
}

/** Puts things of one kind into the camera's picture, moves and removes them. Those of the other kinds are seen, too. */
export class ThingPlacer {
  action: TapAction = 'NONE'
  chosen: Content | undefined
  readonly #kind: ThingKind
  readonly #stage: ArStage
  readonly #tell: (told: Told) => void
  readonly #shown = new Map<string, Shown>()
  #shelf: ThingShelf | undefined
  #session: ArSession | null = null
  #unfollow = () => {}
  #datum: { lon: number; lat: number } | undefined
  #selected: string | undefined
  #plane: Points | undefined
  #isBusy = false

  constructor(kind: ThingKind, stage: ArStage, tell: (told: Told) => void) {
    this.#kind = kind
    this.#stage = stage
    this.#tell = tell
  }

  /** Begins when its page opens. Sessions come later, and may end and begin again. */
  open(shelf: ThingShelf): void {
    if (this.#shelf) return
    this.#shelf = shelf
    this.#unfollow = this.#stage.follow((session) => {
      // A session that ends in the middle has come that far: the next one goes on from there.
      if (this.#session && this.#datum) this.#datum = this.#session.toMap(this.#session.here())
      this.#clear()
      this.#session = session
      if (!session) return
      session.room.addEventListener('click', this.#tap)
      this.#place()
    })
  }

  close(): void {
    this.#unfollow()
    this.#clear()
    this.#session = null
    this.#shelf = this.#selected = this.chosen = undefined
    this.action = 'NONE'
  }

  /** The next one who places things may be elsewhere. Until then, a new session goes on where the last one has ended. */
  leave(): void {
    this.#datum = undefined
  }

  /** Films stand still meanwhile. */
  rest(isResting: boolean): void {
    for (const { element } of this.#shown.values())
      if (element instanceof HTMLVideoElement) isResting ? element.pause() : playSilently(element)
  }

  /** The device stands here. */
  stand(lon: number, lat: number): void {
    this.#datum = { lon, lat }
    this.#place()
  }

  /** Dots on the ground around the device, where a tap finds a place. */
  showPlane(isShown: boolean): void {
    dispose(this.#plane)
    this.#plane = undefined
    if (!isShown || !this.#session) return
    const { x, z } = this.#session.here()
    this.#plane = dots()
    this.#plane.position.set(x, 0, z)
    this.#session.world.add(this.#plane)
  }

  /** Where the device is. */
  async addHere(content: Content): Promise<void> {
    await this.#add(content, this.#ahead(), true)
  }

  async moveHere(): Promise<void> {
    await this.#move(this.#ahead(), true)
  }

  readonly #tap = (tap: MouseEvent) => {
    if (this.#isBusy || this.action === 'NONE') return
    this.#isBusy = true
    this.#answer(tap)
      .catch((error: unknown) => this.#tell({ event: 'fault', error }))
      .finally(() => {
        this.#isBusy = false
      })
  }

  async #answer({ clientX, clientY, target }: MouseEvent): Promise<void> {
    if (this.action === 'SELECT' || this.action === 'DELETE') {
      const id = (target as Element).closest<HTMLElement>('[data-thing]')?.dataset.thing
      const thing = (await this.#shelf!.all()).find((one) => one.id === id)
      if (thing?.kind !== this.#kind) return
      if (this.action === 'DELETE') return this.#remove(thing.id)
      this.#select(thing.id)
      this.#tell({ event: 'TAP', id: thing.id })
      return
    }
    const { action } = this
    const spot = await this.#session?.pointAt(clientX, clientY)
    if (!spot || this.action !== action) return
    if (action === 'MODIFY') this.#tell({ event: 'MODIFY', id: await this.#move(spot) })
    else if (this.chosen) this.#tell({ event: 'ADD', id: await this.#add(this.chosen, spot) })
  }

  async #add(content: Content, spot: Vector3, isHanging = false): Promise<string> {
    if (this.#kind === 'web') webAddress(content.content)
    const id = crypto.randomUUID()
    const made = await makeElement(this.#kind, content)
    const place = this.#placeOf(spot, isHanging ? 0 : made.height)
    await this.#shelf!.put({ ...content, ...place, id, kind: this.#kind }).catch((error: unknown) => {
      made.release()
      throw error
    })
    this.#stand(id, made, place)
    return id
  }

  async #move(spot: Vector3, isHanging = false): Promise<string> {
    const thing = (await this.#shelf!.all()).find(({ id }) => id === this.#selected)
    const shown = thing && this.#shown.get(thing.id)
    if (!shown) throw new Error('Nothing is selected')
    const place = this.#placeOf(spot, isHanging ? 0 : shown.height)
    await this.#shelf!.put({ ...thing, ...place })
    this.#turn(shown.object, place)
    this.#select(undefined)
    return thing.id
  }

  async #remove(id: string): Promise<void> {
    await this.#shelf!.remove(id)
    this.#hide(id)
  }

  #select(id: string | undefined): void {
    for (const [each, { element }] of this.#shown)
      element.style.outline = each === id ? '8px solid #FFB300' : ''
    this.#selected = id
  }

  /** Of something so high that stands on a spot. It looks at who has placed it. */
  #placeOf(spot: Vector3, size: number): Place {
    const session = this.#live()
    const eye = session.here()
    const heading = MathUtils.radToDeg(Math.atan2(eye.x - spot.x, spot.z - eye.z))
    return { ...session.toMap(spot), height: spot.y + size / 2, heading }
  }

  #ahead(): Vector3 {
    const { camera, world } = this.#live()
    const heading = MathUtils.degToRad(headingOf(camera.quaternion))
    const way = new Vector3(Math.sin(heading), 0, -Math.cos(heading)).multiplyScalar(armsLength)
    return world.worldToLocal(way.add(camera.position))
  }

  #live(): ArSession {
    if (!this.#session) throw new Error("The camera's picture isn't there")
    return this.#session
  }

  /** All that was placed around here stands where it was, seen from where the device is. */
  #place(): void {
    const session = this.#session
    if (!session) return
    if (this.#datum) session.fix(this.#datum)
    for (const id of [...this.#shown.keys()]) this.#hide(id)
    void this.#showKept(session).catch((error: unknown) => this.#tell({ event: 'fault', error }))
  }

  async #showKept(session: ArSession): Promise<void> {
    const datum = this.#datum
    const isNow = () => this.#session === session && this.#datum === datum
    for (const thing of await this.#shelf!.all()) {
      if (session.fromMap(thing.lon, thing.lat).length() > sight) continue
      const made = await makeElement(thing.kind, thing).catch((error: Error) => {
        console.warn(`Something that was placed can't be shown: ${error.message}`)
      })
      if (!made) continue
      if (!isNow() || this.#shown.has(thing.id)) return made.release()
      this.#stand(thing.id, made, thing)
    }
  }

  #stand(id: string, made: Made, place: Place): void {
    const session = this.#session
    if (!session) {
      // It is kept, and comes with the next session.
      made.release()
      return
    }
    this.#hide(id)
    made.element.dataset.thing = id
    const spot = session.fromMap(place.lon, place.lat, place.height)
    const object = session.put(made.element, spot, made.width)
    this.#turn(object, place)
    this.#shown.set(id, { ...made, object })
  }

  #turn(object: Object3D, { lon, lat, height, heading }: Place): void {
    object.position.copy(this.#live().fromMap(lon, lat, height))
    object.rotation.set(0, MathUtils.degToRad(180 - heading), 0)
  }

  #hide(id: string): void {
    const shown = this.#shown.get(id)
    shown?.object.removeFromParent()
    shown?.release()
    this.#shown.delete(id)
  }

  #clear(): void {
    this.#session?.room.removeEventListener('click', this.#tap)
    this.showPlane(false)
    for (const id of [...this.#shown.keys()]) this.#hide(id)
  }
}

function dots(): Points {
  const [reach, step] = [6, 0.4]
  const spots: number[] = []
  for (let x = -reach; x <= reach; x += step)
    for (let z = -reach; z <= reach; z += step) if (Math.hypot(x, z) < reach) spots.push(x, 0, z)
  const shape = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(spots, 3))
  return new Points(
    shape,
    new PointsMaterial({ color: '#FFFFFF', size: 0.05, transparent: true, opacity: 0.9 }),
  )
}
