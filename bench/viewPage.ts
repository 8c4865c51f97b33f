/*
 * Fills datasources with generated points or regions and times the map while it opens, moves and
 * is edited. `fill` comes first, since the other methods find data by the datasource's name, and
 * `document` turns that name into a map for them. Gestures are synthetic pointer events sent to
 * the map's viewport, one move for each animation frame. The object is put on `window`, where
 * tests call it.
 */
import { showMap } from '../journeys/pages/parts/showMap'
import { Action, OMap, PlotAnimationKind, PlotAnimationStartMode } from '../src/bridge/EngineBridge'
import { engine } from '../src/bridge/engine'
import { newLayer } from '../src/engine/document/newLayer'
import { newMap } from '../src/engine/document/newMap'
import type { MapDocument } from '../src/engine/document/types'
import { webMercator } from '../src/engine/geometry/crs'
import type { Geometry } from '../src/engine/geometry/types'
import { plotGeometry } from '../src/engine/plot/plotGeometry'
import { partsOf } from '../src/engine/view/blockOf'

const extent = 100_000
const pathOf = (name: string) => `/Quorvi/User/Customer/Data/Datasource/${name}.pqb`

/** The same dice on every run. */
let seed = 1
/**
 * Points, regions and plot symbols all take from this one sequence, so adding or reordering calls
 * changes the data that come later.
 */
const random = () => {
  seed = (seed * 16807) % 2147483647
  return seed / 2147483647
}

function point(): Geometry {
  return { type: 'Point', coordinates: [random() * extent, random() * extent] }
}

/** Regions that cover the ground beside each other. */
function region(place: number, across: number, corners = 40): Geometry {
  // The ground is a grid of square cells, filled row by row. With 100 across, a cell is 1,000
  // wide, and place 205 falls in column 5 of row 2, with its middle at (5500, 2500).
  const size = extent / across
  const [x, y] = [((place % across) + 0.5) * size, (Math.floor(place / across) + 0.5) * size]
  const ring = Array.from({ length: corners }, (_, corner) => {
    const angle = (corner * 2 * Math.PI) / corners
    // The reach stays between 0.35 and 0.47 of a cell, less than half, so neighbours never touch.
    const reach = size * (0.35 + 0.12 * random())
    return [x + reach * Math.cos(angle), y + reach * Math.sin(angle)]
  })
  // A polygon's ring has to end where it began, so 40 corners make 41 positions.
  return { type: 'Polygon', coordinates: [[...ring, ring[0]]] }
}

const page = {
  open: showMap,

  /** A datasource with one dataset, and nothing of it left in memory. */
  async fill(name: string, kind: 'points' | 'regions', count: number) {
    const session = await engine()
    const path = pathOf(name)
    await session.data.createDatasource(path)
    await session.openDatasource(name, path)
    const type = kind === 'points' ? 1 : 5
    await session.data.createDataset(path, { name: 'Objects', type, crs: webMercator })
    // The smallest square grid that holds them all: 10,000 regions need 100 across, a single one
    // gets the whole ground.
    const across = Math.ceil(Math.sqrt(count))
    for (let from = 0; from < count; from += 50_000) {
      const block = Array.from({ length: Math.min(50_000, count - from) }, (_, place) => ({
        geometry: kind === 'points' ? point() : region(from + place, across),
        values: {},
      }))
      await session.data.append({ path, dataset: 'Objects' }, block)
    }
  },

  async document(name?: string): Promise<MapDocument> {
    const map = {
      ...newMap('Bench'),
      view: { center: [extent / 2, extent / 2], scale: 500_000, angle: 0, slant: 0 },
    }
    if (!name) return map
    const session = await engine()
    // The datasource must be open under this name, as `fill` leaves it.
    const { datasets } = await session.data.datasource(session.path(name)!)
    const datasources = [{ alias: name, server: pathOf(name), engineType: 219 }]
    return { ...map, datasources, layers: [newLayer(map, name, datasets[0])] }
  },

  /** Milliseconds until a saved map is there whose data are open, and whose data are not. */
  async openSaved(name: string): Promise<{ open: number; closed: number }> {
    const session = await engine()
    session.replace(await page.document(name))
    await OMap.saveMapName(name)
    const time = async () => {
      const start = performance.now()
      // A map that fails to open must not pass for a fast one.
      if (!(await OMap.openMap(name))) throw new Error(`${name} did not open`)
      await session.view!.drawn()
      return performance.now() - start
    }
    const open = await time()
    // The map is taken away before its data are closed, so the second run starts with neither.
    session.replace(null)
    await session.closeDatasource(name)
    return { open, closed: await time() }
  },

  /**
   * Drags a vertex of a region of 5,000 for three seconds. Answers milliseconds for a frame, and how many layout
   * units the stored vertex lies off where the finger let go.
   */
  async dragVertex(): Promise<{ frame: number; off: number }> {
    const session = await engine()
    const ref = { path: pathOf('Large'), dataset: 'Objects' }
    // The region takes up the whole ground, and its id leads the edit and both readings of the
    // stored geometry.
    const [id] = await session.data.append(ref, [{ geometry: region(0, 1, 5000), values: {} }])
    session.replace(await page.document('Large'))
    const view = session.view!
    await view.drawn()
    const layer = 'Objects@Large'
    await OMap.setLayerEditable(layer, true)
    await OMap.appointEditGeometry(id, layer)
    await OMap.setAction(Action.VERTEXEDIT)
    await view.drawn()
    const [before] = await session.data.features(ref, [id])
    // Starts from the stored geometry instead of the generated one, so the finger goes down on the
    // vertex as the data hold it.
    const [ring] = partsOf(before.geometry!)
    const { x, y } = view.toScreen(ring[0])
    touch('pointerdown', x, y)
    const start = performance.now()
    let frames = 0
    let finger = { x, y }
    for (; performance.now() - start < 3000; frames++) {
      const turn = (performance.now() - start) / 300
      // The finger circles a point 60 to the left of the start, between 20 and 100 away from it
      // sideways. It therefore never lets go where the vertex was at first.
      finger = { x: x - 60 + 40 * Math.sin(turn), y: y + 80 * Math.cos(turn) }
      touch('pointermove', finger.x, finger.y)
      await frame()
    }
    // Taken before the finger lifts, so submitting and storing don't count as frames.
    const taken = performance.now() - start
    touch('pointerup', finger.x, finger.y)
    await OMap.submit()
    const [after] = await session.data.features(ref, [id])
    const places = partsOf(after.geometry!).flatMap((part) => part.map((place) => view.toScreen(place)))
    // Looks for the nearest vertex of the whole geometry, so nothing depends on the dragged one
    // keeping its index.
    const off = Math.min(...places.map((place) => Math.hypot(place.x - finger.x, place.y - finger.y)))
    return { frame: taken / frames, off }
  },

  /** Milliseconds until the map can be seen. */
  async comeUp(name: string): Promise<number> {
    const session = await engine()
    session.replace(null)
    // Prepared before the clock starts, so that looking up the datasource isn't timed.
    const document = await page.document(name)
    const start = performance.now()
    session.replace(document)
    await session.view!.drawn()
    await frame()
    return performance.now() - start
  },

  /** Milliseconds until the map is whole again after a finger has thrown it far aside. */
  async throwAside(name: string): Promise<number> {
    const session = await engine()
    session.replace(await page.document(name))
    await session.view!.drawn()
    // The margin beyond the screen is painted right after the screen.
    await new Promise((rest) => setTimeout(rest, 300))
    const start = performance.now()
    touch('pointerdown', 50, 50)
    for (let step = 1; step <= 6; step++) {
      // Six equal steps lead from 50 inside one corner to 50 inside the opposite one. On a window
      // 1,280 wide, x goes from 50 through 640 at step 3 to 1,230.
      touch('pointermove', 50 + (step * (innerWidth - 100)) / 6, 50 + (step * (innerHeight - 100)) / 6)
      await frame()
    }
    touch('pointercancel', innerWidth - 50, innerHeight - 50)
    await session.view!.drawn()
    return performance.now() - start
  },

  /** Drags the map to and fro for three seconds. Answers milliseconds for a frame. */
  async pan(name?: string): Promise<number> {
    const session = await engine()
    session.replace(await page.document(name))
    await session.view!.drawn()
    return page.drag()
  },

  /** The same with the map that is open, as it is. */
  async drag(): Promise<number> {
    const [x, y] = [innerWidth / 2, innerHeight / 2]
    touch('pointerdown', x, y)
    const start = performance.now()
    let frames = 0
    for (; performance.now() - start < 3000; frames++) {
      const turn = (performance.now() - start) / 500
      // x and y swing at different rates, so the map doesn't just run back and forth along one
      // line.
      touch('pointermove', x + 600 * Math.sin(turn), y + 350 * Math.sin(turn * 0.7))
      await frame()
    }
    touch('pointercancel', x, y)
    // Each turn of the loop waits for an animation frame, so the result can't fall much below the
    // refresh interval of the display: 180 frames in 3,000 ms are 16.7 ms.
    return (performance.now() - start) / frames
  },

  /** The same with twenty plot symbols over the map: once as they stand, once while all of them move. */
  async panPlots(name: string): Promise<{ standing: number; moving: number }> {
    const session = await engine()
    session.replace(await page.document(name))
    const dataset = 'Plots'
    const shape = 'attack'
    const plot = { library: '', code: 1, points: [2, 50] as [number, number], shape } as const
    const objects = Array.from({ length: 20 }, () => {
      const way = [1, 2, 3].map(() => [random() * extent, random() * extent])
      return { geometry: plotGeometry({ shape }, way), style: { plot }, values: {} }
    })
    await session.data.createDataset(pathOf(name), { name: dataset, type: 149, crs: webMercator })
    const ids = await session.data.append({ path: pathOf(name), dataset }, objects)
    await OMap.addLayers([dataset], name)
    await session.view!.drawn()
    // Measured before any animation exists, with the same symbols and the same gesture as the
    // second run.
    const standing = await page.drag()
    // Even places move along a way and odd ones grow, ten of each.
    for (const [place, geoId] of ids.entries())
      await OMap.createAnimationGo({
        animationMode: place % 2 ? PlotAnimationKind.GROW : PlotAnimationKind.WAY,
        startTime: 0,
        durationTime: 10,
        startMode: PlotAnimationStartMode.START_TOGETHER_LAST,
        wayPoints: [[0.5, 0.5]],
        geoId,
        layerName: `${dataset}@${name}`,
      })
    await OMap.animationPlay()
    await session.view!.drawn()
    const moving = await page.drag()
    // Asked after the drag, so an animation that never started or ended too early can't pass for a
    // moving one.
    if ((await OMap.getAnimationState()).state !== 'playing') throw new Error('Nothing has moved')
    return { standing, moving }
  },
}

const frame = () => new Promise((next) => requestAnimationFrame(next))

/**
 * The constant pointer id makes successive events one finger. The map must already be shown, or
 * there is no viewport to send them to.
 */
function touch(type: string, clientX: number, clientY: number): void {
  const event = new PointerEvent(type, {
    pointerId: 1,
    pointerType: 'touch',
    clientX,
    clientY,
    bubbles: true,
  })
  document.querySelector('.ol-viewport')!.dispatchEvent(event)
}
export type ViewPage = typeof page
;(window as unknown as { page: ViewPage }).page = page
