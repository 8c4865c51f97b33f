export interface OpenFilm {
  video: HTMLVideoElement
  /** Seconds. */
  duration: number
  close(): void
}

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
  try {
    const loaded = next('loadeddata')
    video.src = address
    await loaded
    if (video.duration !== Infinity) return { video, duration: video.duration, close }
    // Browsers record films without saying how long they are: only their end tells.
    const isAtEnd = next('seeked')
    video.currentTime = 1e9
    await isAtEnd
    const duration = video.currentTime
    const isBack = next('seeked')
    video.currentTime = 0
    await isBack
    return { video, duration, close }
  } catch (error) {
    close()
    throw error
  }
}
