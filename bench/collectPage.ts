import { showMap } from '../journeys/pages/parts/showMap'
import { OCollector, OMap, OVCollectorType } from '../src/bridge/EngineBridge'
import { engine } from '../src/bridge/engine'
import { newMap } from '../src/engine/document/newMap'

const middle = { x: 116.4, y: 39.9 }
const across = 0.02

/** The same dice on every run. */
let seed = 1
const random = () => {
  seed = (seed * 16807) % 2147483647
  return seed / 2147483647
}
const somewhere = () => [middle.x + (random() - 0.5) * across, middle.y + (random() - 0.5) * across]

const page = {
  open: showMap,

  /** A survey with so many points already, all of them in view. */
  async begin(name: string, count: number) {
    const session = await engine()
    session.replace(newMap(name))
    await page.target(name)
    const ref = { path: session.path(name)!, dataset: 'Points' }
    for (let from = 0; from < count; from += 20_000)
      await session.data.append(
        ref,
        Array.from({ length: Math.min(20_000, count - from) }, () => ({
          geometry: { type: 'Point' as const, coordinates: somewhere() },
          values: {},
        })),
      )
  },

  target: (datasourceName: string) =>
    OCollector.setDataset({ datasourceName, datasetName: 'Points', datasetType: 1 }),

  /** Opens it and makes it ready to collect. */
  async show(name: string) {
    const session = await engine()
    session.replace(newMap(name))
    const { path } = await page.target(name)
    await OMap.setLayerFullView(path)
    await OCollector.initCollect(OVCollectorType.POINT_HAND)
    // The way to the whole layer, and the margin that is painted after the screen.
    await new Promise((rest) => setTimeout(rest, 1500))
  },

  /** Milliseconds from the tap on "Submit" until the point is kept and can be seen on the map. */
  async collect(): Promise<number> {
    // At the edge, which the points collected so far leave free.
    const place = { x: 12, y: 80 + ((collected++ * 40) % (innerHeight - 160)) }
    if (isPainted(place)) throw new Error('Something else is there')
    tap(place.x, place.y)
    await new Promise((rest) => setTimeout(rest, 400))
    const start = performance.now()
    if (!(await OCollector.submit())) throw new Error('Nothing was stored')
    while (!isPainted(place)) await new Promise((next) => requestAnimationFrame(next))
    return performance.now() - start
  },
}

let collected = 0
const probe = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!

/** Whether the picture of the layers has something there; what is being drawn lies over it. */
function isPainted({ x, y }: { x: number; y: number }): boolean {
  const canvases = [...document.querySelectorAll<HTMLCanvasElement>('.ol-layers canvas')]
  const picture = canvases.find((canvas) => !canvas.closest('.ol-layer'))
  if (!picture) throw new Error('The map has no picture')
  const { left, top, width, height } = picture.getBoundingClientRect()
  const [column, row] = [((x - left) * picture.width) / width, ((y - top) * picture.height) / height]
  probe.clearRect(0, 0, 1, 1)
  probe.drawImage(picture, column, row, 1, 1, 0, 0, 1, 1)
  return probe.getImageData(0, 0, 1, 1).data[3]! > 0
}

function tap(clientX: number, clientY: number): void {
  for (const type of ['pointerdown', 'pointerup'])
    document
      .querySelector('.ol-viewport')!
      .dispatchEvent(
        new PointerEvent(type, { pointerId: 1, pointerType: 'touch', clientX, clientY, bubbles: true }),
      )
}

export type CollectPage = typeof page
;(window as unknown as { page: CollectPage }).page = page
