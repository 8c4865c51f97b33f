import { files as deviceFiles, type FileService } from './files/files'

export interface Film {
  path: string
  /** It ended early: the device took no more. What came before is kept. */
  isCut: boolean
}

export interface Recording {
  stop(): void
  /** Rejects when nothing of it could be kept. */
  readonly film: Promise<Film>
}

/** A block a second: so much is lost at the most. */
const blockTime = 1000
const bitsPerSecond = 2_500_000

/** The kind that this browser records. "webm" is whole up to its last block. */
export const filmEnding = () => (MediaRecorder.isTypeSupported('video/webm') ? 'webm' : 'mp4')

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
  const stop = () => {
    if (recorder.state !== 'inactive') recorder.stop()
  }
  let written = 0
  let fault: unknown
  let writing = Promise.resolve()
  recorder.addEventListener('dataavailable', ({ data }) => {
    writing = writing
      .then(async () => {
        if (fault || data.size === 0) return
        await files.append(path, new Uint8Array(await data.arrayBuffer()))
        written++
      })
      .catch((error: unknown) => {
        fault ??= error
        stop()
      })
  })
  const ended = new Promise<void>((resolve) => {
    recorder.addEventListener('stop', () => resolve(), { once: true })
  })
  recorder.start(blockTime)
  const timer = setTimeout(stop, limit)

  const finish = async (): Promise<Film> => {
    await ended
    clearTimeout(timer)
    await writing
    if (written === 0) {
      await files.remove(path).catch(() => {})
      throw fault ?? new Error('The camera gave no picture')
    }
    return { path, isCut: fault !== undefined }
  }
  return { stop, film: finish() }
}
