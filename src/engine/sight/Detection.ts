import type { FileService } from '@/platform/files/files'
import type { Position } from '@/platform/position'
import type { Remote } from '@/platform/worker/channel'
import { metresAround } from '../ar/metresAround'
import { type Compass, watchCompass } from '../ar/watchCompass'
import { keepPicture } from '../media/keepPicture'
import type { Session } from '../session'
import { surest } from './Box'
import { CameraWatch } from './CameraWatch'
import type { ChosenModel } from './ChosenModel'
import { DetectionSettings } from './DetectionSettings'
import { classKey, detectedClasses } from './detectedClasses'
import { followThings } from './followThings'
import { gatherThings } from './gatherThings'
import type { Sight } from './sight.worker'
import { type Aside, whereStands } from './whereStands'

/** What stands in a frame over the camera's picture. Its sides are parts of the picture. */
export interface FoundThing {
  id: number
  name: string
  /** From 0 to 1. */
  score: number
  /** More than one where things are gathered. */
  count: number
  left: number
  top: number
  right: number
  bottom: number
  /** Where it stands, if the device could tell. */
  aside?: Aside
}

/** Finds things in the camera's picture, follows and counts them. */
export class Detection {
  readonly camera = new CameraWatch((picture) => this.#look(picture))
  readonly classes: readonly string[] = detectedClasses
  /** Metres from the ground to the lens. */
  eye = 1.5
  /** By the names of the things. */
  readonly counts = new Map<string, number>()
  readonly settings: DetectionSettings
  #follow = this.#newFollower()
  #compass: Compass | undefined
  #photo = ''

  constructor(
    private readonly session: Session,
    private readonly files: FileService,
    private readonly sight: () => Remote<Sight>,
    private readonly position: Position,
    readonly model: ChosenModel,
  ) {
    this.settings = new DetectionSettings(session, () => this.counts.clear())
  }

  forget(): void {
    this.#follow = this.#newFollower()
    this.#compass?.end()
    this.#compass = undefined
  }

  /** Longitude and latitude of a thing; of the device, where nobody knows more. Rejects with a `PositionError`. */
  async placeOf({ aside }: FoundThing): Promise<[longitude: number, latitude: number]> {
    const { longitude, latitude } = await this.position.current()
    if (!aside) return [longitude, latitude]
    const { lon, lat } = metresAround({ lon: longitude, lat: latitude }).to({ x: aside.east, z: aside.south })
    return [lon, lat]
  }

  /** Photographs what is seen now, and answers the file's path. */
  async savePhoto(): Promise<string> {
    return keepPicture(this.session, this.files, await this.camera.photo())
  }

  /** The same for a thing that was tapped, until it is stored. */
  async photograph(): Promise<string> {
    this.#photo = await this.savePhoto()
    return this.#photo
  }

  /** The last photo is of no use. */
  async dropPhoto(): Promise<void> {
    const path = this.#photo
    this.#photo = ''
    if (path) await this.files.remove(path)
  }

  async #look(picture: ImageBitmap): Promise<FoundThing[]> {
    const { wanted, projects, overlaps, gathers, gap, groupSize } = await this.settings.own()
    this.#compass ??= watchCompass()
    const compass = this.#compass
    const { width, height } = picture
    const before = compass.turn()
    const boxes = await this.model.look((own) => this.sight().things(picture, own))
    // What it tells first comes while the first picture is looked at.
    const turn = projects ? (before ?? compass.turn()) : undefined
    // The settings know the classes of the built-in model only.
    const seen = boxes.filter(({ label }) => this.model.own || wanted.includes(classKey(label)))
    const groups = gatherThings(this.#follow(seen, performance.now()), gathers ? gap : never, groupSize)
    return (overlaps ? groups : surest(groups, 0)).map(({ label, ...group }) => ({
      ...group,
      name: this.model.nameOf(label),
      aside: turn && whereStands(group, { width, height }, turn, this.eye),
    }))
  }

  #newFollower() {
    return followThings(({ label }) => {
      if (!this.settings.now.isCounting) return
      const name = this.model.nameOf(label)
      this.counts.set(name, (this.counts.get(name) ?? 0) + 1)
    })
  }
}

/** No two things are as close as this. */
const never = { across: Number.NEGATIVE_INFINITY, down: Number.NEGATIVE_INFINITY }
