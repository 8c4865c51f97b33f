import { createQueue } from '@/platform/queue'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import type { DeviceSession } from '../session'
import { detectedClasses } from './detectedClasses'

const usual = {
  /** By their keys. */
  wanted: detectedClasses,
  isCounting: false,
  names: true,
  confidence: true,
  /** One colour for all classes. */
  sameColor: false,
  color: '',
  /** Of the frames, in layout units. */
  stroke: 3,
  /** Things are put on the map where they stand, and not where the device is. */
  projects: true,
  /** Of things that cover each other only the surest is shown, unless this is set. */
  overlaps: true,
  gathers: false,
  /** Things closer than this are gathered. */
  gap: { across: 0.05, down: 0.05 },
  /** The largest frame around gathered things. */
  groupSize: { across: 1, down: 1 },
}
export type HowToDetect = Readonly<typeof usual>

const record = 'cameraSettings'

/**
 * How things are found and shown in the camera's picture. Each account has its own way, which outlives the application.
 */
export class DetectionSettings {
  /** As they were when somebody last asked for `own`. */
  now: HowToDetect = usual
  #account = ''
  readonly #inTurn = createQueue()

  constructor(
    private readonly session: Pick<DeviceSession, 'account'>,
    /** Told when somebody else is at work. */
    private readonly onAccount = () => {},
    private readonly records = browserKeyValueStore('device'),
  ) {}

  /** Those of the account at work. */
  own(): Promise<HowToDetect> {
    return this.#inTurn(() => this.#follow())
  }

  change(next: (now: HowToDetect) => Partial<HowToDetect>): Promise<void> {
    return this.#inTurn(async () => {
      const now = await this.#follow()
      this.now = { ...now, ...next(now) }
      await this.records
        .set(this.#recordOf(this.#account), this.now)
        .catch((error: unknown) => console.warn(`How things are found will be forgotten: ${error}`))
    })
  }

  async #follow(): Promise<HowToDetect> {
    const { account } = this.session
    if (account === this.#account) return this.now
    const kept = await this.#keptFor(account).catch(() => undefined)
    this.#account = account
    this.now = { ...usual, ...kept }
    this.onAccount()
    return this.now
  }

  /** Earlier versions kept one record for all: whoever has none yet begins with that. */
  async #keptFor(account: string): Promise<Partial<HowToDetect> | undefined> {
    return (await this.records.get(this.#recordOf(account))) ?? this.records.get(record)
  }

  #recordOf(account: string): string {
    return `${record} of ${account}`
  }
}
