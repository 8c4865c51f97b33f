import { type CameraFault, type CameraSide, closeCamera, openCamera, takePicture } from '@/platform/camera'
import { createListeners } from '@/platform/listeners'

/** `model`: what looks at the pictures can't be loaded. */
export type SightFault = CameraFault | 'model'

export interface Seen<Answer> {
  /** The camera shows its picture. */
  isOpen: boolean
  /** What was last seen. */
  answer?: Answer
  fault?: SightFault
}

/** Models see no more than this, in pixels. */
const longestSide = 640
const quality = 0.8

/** The camera's picture on the screen, and what a model sees in it: one picture at a time, the others go by. */
export class CameraWatch<Answer> {
  now: Seen<Answer> = { isOpen: false }
  /** False: the camera shows its picture and nobody looks at it. */
  isLooking = true
  #video: HTMLVideoElement | undefined
  #stream: MediaStream | undefined
  #side: CameraSide = 'environment'
  /** Grows whenever the camera is opened or closed: what belongs to an earlier time ends. */
  #run = 0
  readonly #listeners = createListeners()

  constructor(private readonly look: (picture: ImageBitmap) => Promise<Answer>) {}

  readonly snapshot = () => this.now
  readonly onChange = this.#listeners.add

  /** Shows the camera there until the answer is called. */
  show(video: HTMLVideoElement): () => void {
    this.#video = video
    void this.open()
    return () => {
      if (this.#video !== video) return
      this.close()
      this.#video = undefined
    }
  }

  async open(): Promise<void> {
    this.close()
    const video = this.#video
    if (!video) return
    const run = this.#run
    try {
      const stream = await openCamera(() => this.#fail(run, 'busy'), this.#side)
      if (run !== this.#run) return closeCamera(stream)
      this.#stream = stream
      // The device gives the camera to somebody else, or it was unplugged.
      stream.getVideoTracks()[0]?.addEventListener('ended', () => this.#fail(run, 'busy'))
      video.srcObject = stream
      await video.play()
    } catch (error) {
      return this.#fail(run, (error as { code?: CameraFault }).code ?? 'busy')
    }
    if (run !== this.#run) return
    this.#tell({ isOpen: true })
    void this.#watch(run, video)
  }

  close(): void {
    this.#run++
    if (this.#stream) closeCamera(this.#stream, this.#video)
    this.#stream = undefined
    this.#tell({ isOpen: false })
  }

  /** To the camera on the other side of the device. */
  async turn(): Promise<void> {
    this.#side = this.#side === 'user' ? 'environment' : 'user'
    await this.open()
  }

  /** It shows the user, who expects to see a mirror. */
  get isMirror(): boolean {
    return this.#side === 'user'
  }

  /** What the camera shows now. */
  async photo(): Promise<Blob> {
    if (!this.#video || !this.now.isOpen) throw new Error('The camera is closed')
    return takePicture(this.#video, quality)
  }

  async #watch(run: number, video: HTMLVideoElement): Promise<void> {
    while (run === this.#run) {
      await new Promise((resolve) => video.requestVideoFrameCallback(resolve))
      if (run !== this.#run || !this.isLooking) continue
      const picture = await pictureOf(video)
      try {
        const answer = await this.look(picture)
        if (run === this.#run) this.#tell({ isOpen: true, answer })
      } catch (error) {
        console.error(`Nobody can look at the camera's pictures: ${error}`)
        if (run === this.#run) this.#tell({ isOpen: true, fault: 'model' })
        return
      } finally {
        picture.close()
      }
    }
  }

  #fail(run: number, fault: SightFault): void {
    if (run !== this.#run) return
    this.close()
    this.#tell({ isOpen: false, fault })
  }
  #tell(now: Seen<Answer>): void {
    this.now = now
    this.#listeners.tell()
  }
}

function pictureOf(video: HTMLVideoElement): Promise<ImageBitmap> {
  const { videoWidth: width, videoHeight: height } = video
  const scale = Math.min(1, longestSide / Math.max(width, height))
  return createImageBitmap(video, {
    resizeWidth: Math.round(width * scale),
    resizeHeight: Math.round(height * scale),
  })
}
