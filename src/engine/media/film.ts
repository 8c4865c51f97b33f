export interface OpenFilm {
  video: HTMLVideoElement
  /** Seconds. */
  duration: number
  close(): void
}

/** Seconds. Some browsers take the very start for no wish to go anywhere. */
const firstPicture = 0.1

/** Loads a film as far as its first picture. */
export async function openFilm(content: Blob): Promise<OpenFilm> {
  const address = URL.createObjectURL(content)
  const video = Object.assign(document.createElement('video'), {
    muted: true,
    preload: 'auto',
    playsInline: true,
  })
  const close = () => {
    video.removeAttribute('src')
    video.load()
    URL.revokeObjectURL(address)
  }
  const next = (event: string) =>
    new Promise<void>((resolve, reject) => {
      video.addEventListener(event, () => resolve(), { once: true })
      video.addEventListener('error', () => reject(new Error('This film can’t be read')), { once: true })
    })
  const goTo = async (seconds: number) => {
    const isThere = next('seeked')
    video.currentTime = seconds
    await isThere
  }
  try {
    const isKnown = next('loadedmetadata')
    video.src = address
    await isKnown
    let { duration } = video
    if (duration === Infinity) {
      // Browsers record films without saying how long they are: only their end tells.
      await goTo(1e9)
      duration = video.currentTime
    }
    // iPhones load no picture before somebody goes to it.
    await goTo(Math.min(firstPicture, duration / 2))
    return { video, duration, close }
  } catch (error) {
    close()
    throw error
  }
}
