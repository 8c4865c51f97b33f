import type { FileService } from '@/platform/files/files'
import { lastName } from '@/platform/files/path'
import { openFilm } from './film'

/** Twice what a callout shows, for fine screens. */
const edge = 96

/** Small pictures of photos and films, made once and kept: a thousand of them open as quickly as ten. */
export class SmallPictures {
  readonly #files: FileService
  readonly #addresses = new Map<string, Promise<string | undefined>>()

  constructor(files: FileService) {
    this.#files = files
  }

  /** An address that pictures can show; nothing when the file has gone or can't be read. */
  address(account: string, name: string): Promise<string | undefined> {
    const key = `${lastName(account)}/${name}`
    const found =
      this.#addresses.get(key) ??
      this.#find(`/Quorvi/Cache/Media/${key}.jpg`, `${account}/Data/Media/${name}`).catch(() => {
        this.#addresses.delete(key)
        return undefined
      })
    this.#addresses.set(key, found)
    return found
  }

  async #find(small: string, path: string): Promise<string> {
    const kept = await this.#files.content(small).catch(() => undefined)
    if (kept) return URL.createObjectURL(kept)
    const made = await smallPicture(await this.#files.content(path))
    await this.#files.write(small, made)
    return URL.createObjectURL(made)
  }
}

async function smallPicture(content: Blob): Promise<Blob> {
  const photo = await createImageBitmap(content).catch(() => undefined)
  if (photo) return squared(photo, photo.width, photo.height).finally(() => photo.close())
  const film = await openFilm(content)
  try {
    const { video } = film
    return await squared(video, video.videoWidth, video.videoHeight, true)
  } finally {
    film.close()
  }
}

async function squared(
  source: CanvasImageSource,
  width: number,
  height: number,
  isFilm = false,
): Promise<Blob> {
  const canvas = new OffscreenCanvas(edge, edge)
  const pen = canvas.getContext('2d')!
  const side = Math.min(width, height)
  pen.drawImage(source, (width - side) / 2, (height - side) / 2, side, side, 0, 0, edge, edge)
  if (isFilm) {
    pen.fillStyle = 'rgba(24, 24, 24, 0.6)'
    pen.arc(edge / 2, edge / 2, 24, 0, 2 * Math.PI)
    pen.fill()
    pen.fillStyle = '#FFFFFF'
    pen.fill(new Path2D('M41 34 62 48 41 62Z'))
  }
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 })
}
