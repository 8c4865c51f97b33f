/*
 * Lays the camera's film at the back of an element and one effect over it, either a film file or a
 * canvas redrawn at each frame. The chosen path and the visibility are kept apart from the
 * element, so an effect can be chosen before the camera opens and is put up once it has. Both
 * kinds of layer come with their own way to stop, which is called before the next one takes their
 * place.
 */
import { closeCamera, openCamera } from '@/platform/camera'
import { type FileAddress, fileAddress } from '@/platform/files/fileAddress'
import { files } from '@/platform/files/files'
import { playSilently } from '@/platform/playSilently'
import { drawEffect } from './drawEffect'
import { type Effect, effects } from './effects'

const cover = 'position:absolute;inset:0;width:100%;height:100%;object-fit:cover;pointer-events:none'

/** An effect over the camera's picture: its film where the device has one, else a drawing of the same name. */
export class Weather {
  #room: HTMLElement | undefined
  #layer: HTMLElement | undefined
  #path: string | undefined
  #isVisible = true
  #stop = () => {}

  /** Shows the camera's picture in an element. The answer ends it. Rejects with a `CameraError`. */
  async enter(room: HTMLElement, onEnd: () => void): Promise<() => void> {
    const stream = await openCamera(onEnd)
    stream.getVideoTracks()[0]?.addEventListener('ended', onEnd)
    const film = playing(stream)
    film.setAttribute('aria-hidden', 'true')
    film.style.cssText = cover
    room.prepend(film)
    this.#room = room
    // An effect chosen while there was no room was only remembered; now it gets its layer.
    if (this.#path) await this.set(this.#path)
    return () => {
      this.#clear()
      this.#room = undefined
      closeCamera(stream, film)
      film.remove()
    }
  }

  /** By the path of its film, whether or not that is there. */
  async set(path: string): Promise<void> {
    // "films/Snow.mp4" gives "Snow"; without a slash the search answers −1, so the cut starts at
    // 0.
    const name = path.slice(path.lastIndexOf('/') + 1).replace(/\.\w+$/, '')
    const hasFilm = await files.exists(path)
    if (!hasFilm && !effects[name]) throw new Error(`There is no effect ${name}`)
    this.#path = path
    if (!this.#room) return
    const file = hasFilm ? await fileAddress(path) : undefined
    // While the file was awaited, another effect may have been chosen or the room left. The late
    // one then gives its address back and leaves the current layer alone.
    if (this.#path !== path || !this.#room) return file?.release()
    this.#clear()
    const { element, stop } = file ? filmOf(file) : drawingOf(effects[name]!)
    element.style.cssText += cover
    element.dataset.effect = name
    this.#layer = element
    this.#stop = stop
    // A new layer takes over the visibility set earlier, so changing a hidden effect doesn't
    // reveal it.
    this.show(this.#isVisible)
    this.#room.append(element)
  }

  show(isVisible: boolean): void {
    this.#isVisible = isVisible
    if (this.#layer) this.#layer.style.visibility = isVisible ? '' : 'hidden'
  }

  end(): void {
    this.#clear()
    // The room stays, so the camera's picture goes on and another effect can be set.
    this.#path = undefined
    this.#isVisible = true
  }

  #clear(): void {
    this.#stop()
    // Clearing twice must not release the same file again.
    this.#stop = () => {}
    this.#layer?.remove()
    this.#layer = undefined
  }
}

interface Layer {
  element: HTMLElement
  stop(): void
}

function playing(source: MediaStream | string): HTMLVideoElement {
  const film = Object.assign(document.createElement('video'), { loop: true })
  if (typeof source === 'string') film.src = source
  else film.srcObject = source
  playSilently(film)
  return film
}

/** What is dark in it lets the camera's picture through. */
function filmOf(file: FileAddress): Layer {
  const element = playing(file.address)
  element.style.mixBlendMode = 'screen'
  return { element, stop: () => file.release() }
}

function drawingOf(effect: Effect): Layer {
  const element = document.createElement('canvas')
  const pen = element.getContext('2d')!
  let next = 0
  const draw = (time: number) => {
    const { clientWidth, clientHeight } = element
    // Setting a canvas's size wipes it and resets its pen, so this happens only when the size on
    // the page has changed.
    if (element.width !== clientWidth || element.height !== clientHeight)
      Object.assign(element, { width: clientWidth, height: clientHeight })
    if (clientWidth > 0) drawEffect(pen, effect, time / 1000)
    next = requestAnimationFrame(draw)
  }
  next = requestAnimationFrame(draw)
  return { element, stop: () => cancelAnimationFrame(next) }
}
