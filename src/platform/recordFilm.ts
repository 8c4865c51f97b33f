import { CameraError } from './camera'
import { files as deviceFiles, type FileService } from './files/files'
import { platform } from './platform'
import { createQueue } from './queue'

export interface Film {
  path: string
  /** Why it ended early. What came before is kept. */
  fault?: unknown
}

export interface Recording {
  stop(): void
  /** Rejects when nothing of it could be kept. */
  readonly film: Promise<Film>
}

/** A block a second: so much is lost at the most. */
const blockTime = 1000
const bitsPerSecond = 2_500_000

/**
 * The kind that this browser records. Newer iPhones also record "webm", but nothing there plays it outside of browsers.
 * Throws as browsers do: a `NotSupportedError`.
 */
export function filmEnding(): string {
  const kinds = platform.os === 'ios' ? ['mp4', 'webm'] : ['webm', 'mp4']
  // Older iPads have no recorder at all.
  const kind = kinds.find((each) => globalThis.MediaRecorder?.isTypeSupported(`video/${each}`))
  if (!kind) throw new DOMException('This browser records no films', 'NotSupportedError')
  return kind
}

/**
 * Films what a camera sees for so many ms at the most. Its file grows while it is being made, so that it is there as well
 * when the page dies before the end.
 */
export function recordFilm(
  stream: MediaStream,
  path: string,
  limit: number,
  files: Pick<FileService, 'append' | 'remove'> = deviceFiles,
): Recording {
  const recorder = new MediaRecorder(stream, {
    mimeType: `video/${filmEnding()}`,
    videoBitsPerSecond: bitsPerSecond,
  })
  let written = 0
  let fault: unknown
  let isFull = false
  const inTurn = createQueue()
  const stop = () => {
    if (recorder.state !== 'inactive') recorder.stop()
  }
  const cut = (reason: unknown) => {
    fault ??= reason
    stop()
  }
  recorder.addEventListener('dataavailable', ({ data }) => {
    void inTurn(async () => {
      if (isFull || data.size === 0) return
      try {
        await files.append(path, new Uint8Array(await data.arrayBuffer()))
        written++
      } catch (error) {
        isFull = true
        cut(error)
      }
    })
  })
  const ended = new Promise<void>((resolve) => {
    recorder.addEventListener('stop', () => resolve(), { once: true })
    recorder.addEventListener('error', (event) => {
      cut(event.error)
      // Safari ends without "stop" when it can't begin; elsewhere the last block comes right after the error.
      setTimeout(resolve)
    })
  })
  // With a microphone the recorder would go on without pictures.
  for (const track of stream.getVideoTracks())
    track.addEventListener('ended', () => cut(new CameraError('busy', 'The camera has gone')))
  recorder.start(blockTime)
  const timer = setTimeout(stop, limit)

  const finish = async (): Promise<Film> => {
    await ended
    clearTimeout(timer)
    await inTurn(() => {})
    if (written === 0) {
      await files.remove(path).catch(() => {})
      throw fault ?? new Error('The camera gave no picture')
    }
    return { path, fault }
  }
  return { stop, film: finish() }
}
