/** `denied`: the user or the browser forbids it. `missing`: there is none. `busy`: another application holds it. */
export type CameraFault = 'denied' | 'missing' | 'busy'

export class CameraError extends Error {
  override name = 'CameraError'
  constructor(
    readonly code: CameraFault,
    message: string,
  ) {
    super(message)
  }
}

const faults: Record<string, CameraFault> = {
  NotAllowedError: 'denied',
  SecurityError: 'denied',
  NotFoundError: 'missing',
  OverconstrainedError: 'missing',
}

const faultOf = (error: unknown): CameraFault => faults[(error as Error).name] ?? 'busy'

export const photoLines = 1080

let letOwnerGo: (() => unknown) | undefined

/** The camera has one owner at a time: whoever has it lets go first, and so does this one when the next one comes. */
export async function takeCamera(letGo: () => unknown): Promise<void> {
  const before = letOwnerGo
  letOwnerGo = letGo
  await before?.()
}

/** The back of the device looks at the environment, its screen at the user. */
export type CameraSide = 'environment' | 'user'

/** What the camera on this side sees, or the only one, until somebody else takes it. Rejects with a `CameraError`. */
export async function openCamera(onTaken = () => {}, side: CameraSide = 'environment'): Promise<MediaStream> {
  // Pages at an insecure address have no such devices.
  if (!navigator.mediaDevices) throw new CameraError('missing', 'This page reaches no camera')
  let stream: MediaStream | undefined
  let isTaken = false
  await takeCamera(() => {
    isTaken = true
    if (stream) closeCamera(stream)
    onTaken()
  })
  try {
    const video = {
      facingMode: { ideal: side },
      width: { ideal: 1920 },
      height: { ideal: photoLines },
    }
    stream = await navigator.mediaDevices.getUserMedia({ video })
  } catch (error) {
    throw new CameraError(faultOf(error), (error as Error).message)
  }
  if (!isTaken) return stream
  closeCamera(stream)
  throw new CameraError('busy', 'Somebody else has taken the camera')
}

/**
 * `film` has shown it. WebKit never forgets an element that still has a camera, nor the page that it was on: some 20 MB
 * each time.
 */
export function closeCamera(stream: MediaStream, film?: HTMLVideoElement | null): void {
  for (const track of stream.getTracks()) track.stop()
  if (film?.srcObject === stream) film.srcObject = null
}

/** Whoever has refused the camera is asked again. iPhones do so in the tap itself or not at all: call it there first. */
export async function askForCamera(): Promise<void> {
  closeCamera(await openCamera())
}

/** Why no camera can be opened here, as far as that is known without opening one. */
export async function whyNoCamera(): Promise<CameraFault | undefined> {
  const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? []
  if (!devices.some(({ kind }) => kind === 'videoinput')) return 'missing'
  // Not every browser tells beforehand.
  const permission = await navigator.permissions?.query({ name: 'camera' }).catch(() => undefined)
  return permission?.state === 'denied' ? 'denied' : undefined
}

/** Films are kept smaller than photos. A camera that knows no other size goes on as it is. */
export async function setLines(stream: MediaStream, lines: number): Promise<void> {
  const size = { width: { ideal: (lines * 16) / 9 }, height: { ideal: lines } }
  await stream
    .getVideoTracks()[0]
    ?.applyConstraints(size)
    .catch(() => undefined)
}

/** What the camera needs to get used to the light, in ms. */
const exposure = 400

/** The camera's lamp shines while `work` lasts. A camera without one does the work at once. */
export async function withFlash<Result>(stream: MediaStream, work: () => Promise<Result>): Promise<Result> {
  const [camera] = stream.getVideoTracks()
  // Not every browser tells what a camera has, and the type check knows no lamps.
  const known = (camera?.getCapabilities?.() ?? {}) as { torch?: unknown }
  if (!camera || !known.torch) return work()
  const shine = (torch: boolean) => {
    // What isn't said again is forgotten, such as the size of the picture.
    const constraints = { ...camera.getConstraints(), advanced: [{ torch } as MediaTrackConstraintSet] }
    return camera.applyConstraints(constraints).catch(() => undefined)
  }
  await shine(true)
  await new Promise((resolve) => setTimeout(resolve, exposure))
  try {
    return await work()
  } finally {
    void shine(false)
  }
}

interface Heard {
  stream: MediaStream
  /** Why the film is silent. */
  fault?: CameraFault
  end(): void
}

/** The same picture with what the microphone hears. */
export async function withSound(stream: MediaStream): Promise<Heard> {
  let sound = new MediaStream()
  let fault: CameraFault | undefined
  try {
    sound = await navigator.mediaDevices.getUserMedia({ audio: true })
  } catch (error) {
    fault = faultOf(error)
  }
  return {
    stream: new MediaStream([...stream.getVideoTracks(), ...sound.getAudioTracks()]),
    fault,
    end: () => closeCamera(sound),
  }
}

/** What the camera shows now, upright as it is seen. */
export async function takePicture(preview: HTMLVideoElement, quality: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(preview.videoWidth, preview.videoHeight)
  canvas.getContext('2d')!.drawImage(preview, 0, 0)
  return canvas.convertToBlob({ type: 'image/jpeg', quality })
}
