import { type FileAddress, fileAddress } from '@/platform/files/fileAddress'
import { playSilently } from '@/platform/playSilently'
import type { Content, ThingKind } from './types'
import { webAddress } from './webAddress'

/** A thing as it stands in the camera's picture. */
export interface Made {
  /** Its style tells its width in pixels. */
  element: HTMLElement
  /** Metres. */
  width: number
  height: number
  /** Call it when it has gone. */
  release(): void
}

/** Metres of a pixel. Letters of the usual size are 15 cm high. */
const pixel = 1 / 200
/** Pictures and films are this large along their longer side, in metres and pixels. */
const [side, pixels] = [0.8, 800]
const page = { width: 420, height: 640 }

type Maker = (thing: Content) => Promise<{ element: HTMLElement; size: Size; file?: FileAddress }>
interface Size {
  width: number
  height: number
  /** Metres of one pixel. */
  scale: number
}

const makers: Record<ThingKind, Maker> = {
  async image({ content }) {
    const file = await fileAddress(content)
    const element = Object.assign(new Image(), { src: file.address, alt: nameOf(content), draggable: false })
    await element.decode().catch((error: unknown) => giveUp(file, error))
    return { element, size: fitted(element.naturalWidth, element.naturalHeight), file }
  },
  async video({ content }) {
    const file = await fileAddress(content)
    const element = document.createElement('video')
    element.loop = true
    const ready = new Promise((resolve, reject) => {
      element.onloadedmetadata = resolve
      element.onerror = () => reject(new Error(`${nameOf(content)} is no film that this device can show`))
    })
    element.src = file.address
    await ready.catch((error: unknown) => giveUp(file, error))
    element.setAttribute('aria-label', nameOf(content))
    playSilently(element)
    return { element, size: fitted(element.videoWidth, element.videoHeight), file }
  },
  async web({ content }) {
    const address = webAddress(content)
    const frame = document.createElement('iframe')
    // A page from outside runs its scripts, and reaches nothing of ours.
    frame.setAttribute('sandbox', 'allow-scripts')
    frame.referrerPolicy = 'no-referrer'
    frame.title = address.href
    frame.src = address.href
    Object.assign(frame.style, { flex: '1', border: 'none', pointerEvents: 'none' })
    // Without a network, or where a page lets nobody frame it, this still says what stands here.
    const title = Object.assign(document.createElement('div'), { textContent: address.host })
    title.style.cssText = 'padding:8px 12px;font:600 18px sans-serif;color:#fff;background:#1558B0'
    const element = document.createElement('div')
    Object.assign(element.style, { display: 'flex', flexDirection: 'column', background: '#fff' })
    element.append(title, frame)
    return { element, size: { ...page, scale: 1.2 / page.height } }
  },
  async text({ content, style = {} }) {
    const { foreColor = '#000000', backColor = 'transparent', fontSize = 30 } = style
    const element = Object.assign(document.createElement('div'), { textContent: content, dir: 'auto' })
    Object.assign(element.style, {
      font: `${fontSize}px sans-serif`,
      color: foreColor,
      backgroundColor: backColor,
      padding: '0.2em 0.4em',
      borderRadius: '0.2em',
      whiteSpace: 'pre-wrap',
      textAlign: 'center',
    })
    return { element, size: { ...measured(element), scale: pixel } }
  },
}

/** Rejects when the file has gone, or can't be shown. */
export async function makeElement(kind: ThingKind, thing: Content): Promise<Made> {
  const { element, size, file } = await makers[kind](thing)
  const { width, height, scale } = size
  Object.assign(element.style, {
    ...{ width: `${width}px`, height: `${height}px`, boxSizing: 'border-box' },
    // Browsers clip pictures and films, and what is clipped in a room gets no touches.
    overflow: 'visible',
  })
  return {
    element,
    width: width * scale,
    height: height * scale,
    release() {
      element.remove()
      file?.release()
    },
  }
}

const nameOf = (path: string) => path.slice(path.lastIndexOf('/') + 1)

function giveUp(file: FileAddress, error: unknown): never {
  file.release()
  throw error
}

function fitted(width: number, height: number): Size {
  const longer = Math.max(width, height, 1)
  return { width: (width / longer) * pixels, height: (height / longer) * pixels, scale: side / pixels }
}

function measured(element: HTMLElement): { width: number; height: number } {
  Object.assign(element.style, {
    position: 'fixed',
    visibility: 'hidden',
    width: 'max-content',
    maxWidth: '600px',
  })
  document.body.append(element)
  const { offsetWidth, offsetHeight } = element
  element.remove()
  Object.assign(element.style, { position: '', visibility: '', maxWidth: '' })
  return { width: offsetWidth + 1, height: offsetHeight }
}
