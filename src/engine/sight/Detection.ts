import type { FileService } from '@/platform/files/files'
import type { Remote } from '@/platform/worker/channel'
import { keepPicture } from '../media/keepPicture'
import type { Session } from '../session'
import { CameraWatch } from './CameraWatch'
import type { ChosenModel } from './ChosenModel'
import { classKey, detectedClasses } from './detectedClasses'
import { followThings } from './followThings'
import { gatherThings } from './gatherThings'
import type { Sight } from './sight.worker'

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
}

/** Finds things in the camera's picture, follows and counts them. */
export class Detection {
  readonly camera = new CameraWatch((picture) => this.#look(picture))
  readonly classes: readonly string[] = detectedClasses
  readonly wanted = new Set(detectedClasses)
  readonly look = {
    names: true,
    confidence: true,
    /** One colour for all classes. */
    sameColor: false,
    color: '',
    /** Of the frames, in layout units. */
    stroke: 3,
    gathers: false,
    /** Things closer than this are gathered. */
    gap: { across: 0.05, down: 0.05 },
    /** The largest frame around gathered things. */
    groupSize: { across: 1, down: 1 },
  }
  isCounting = false
  /** By the names of the things. */
  readonly counts = new Map<string, number>()
  #follow = this.#newFollower()

  #photo = ''

  constructor(
    private readonly session: Session,
    private readonly files: FileService,
    private readonly sight: () => Remote<Sight>,
    readonly model: ChosenModel,
  ) {}

  forget(): void {
    this.#follow = this.#newFollower()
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
    const { own } = this.model
    const boxes = await this.sight().things(picture, own)
    // The settings know the classes of the built-in model only.
    const wanted = boxes.filter(({ label }) => own || this.wanted.has(classKey(label)))
    const things = this.#follow(wanted, performance.now())
    const groups = gatherThings(things, this.look.gathers ? this.look.gap : never, this.look.groupSize)
    return groups.map(({ label, ...group }) => ({ ...group, name: this.model.nameOf(label) }))
  }

  #newFollower() {
    return followThings(({ label }) => {
      if (!this.isCounting) return
      const name = this.model.nameOf(label)
      this.counts.set(name, (this.counts.get(name) ?? 0) + 1)
    })
  }
}

/** No two things are as close as this. */
const never = { across: Number.NEGATIVE_INFINITY, down: Number.NEGATIVE_INFINITY }
