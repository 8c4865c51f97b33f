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

export const photoLines = 1080

/** What the back camera sees, or the only one. Rejects with a `CameraError`. */
export async function openCamera(): Promise<MediaStream> {
  // Pages at an insecure address have no such devices.
  if (!navigator.mediaDevices) throw new CameraError('missing', 'This page reaches no camera')
  try {
    const video = {
      facingMode: { ideal: 'environment' },
      width: { ideal: 1920 },
      height: { ideal: photoLines },
    }
    return await navigator.mediaDevices.getUserMedia({ video })
  } catch (error) {
    const { name, message } = error as Error
    throw new CameraError(faults[name] ?? 'busy', message)
  }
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

/** The same picture with what the microphone hears; without one the film is silent. */
export async function withSound(stream: MediaStream): Promise<{ stream: MediaStream; end(): void }> {
  const sound = await navigator.mediaDevices.getUserMedia({ audio: true }).catch(() => new MediaStream())
  return {
    stream: new MediaStream([...stream.getVideoTracks(), ...sound.getAudioTracks()]),
    end() {
      for (const track of sound.getTracks()) track.stop()
    },
  }
}

/** What the camera shows now, upright as it is seen. */
export async function takePicture(preview: HTMLVideoElement, quality: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(preview.videoWidth, preview.videoHeight)
  canvas.getContext('2d')!.drawImage(preview, 0, 0)
  return canvas.convertToBlob({ type: 'image/jpeg', quality })
}
