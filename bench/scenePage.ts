/*
 * Builds a test scene in the page and offers the measured actions on it through the global `city`.
 * `make` writes a raster of hills and a dataset of houses into one datasource and adds two scenes
 * that draw on them; it has to run before the others. `show` opens one of these scenes, and
 * `draw`, `fly` and `touch` then work on the stage of the open session. Times are taken inside the
 * page, so the way between test and browser isn't counted.
 */
import '../journeys/pages/scene'
import type { ScenePage } from '../journeys/pages/scene'
import { plainField } from '../src/engine/data/plainField'
import { wgs84 } from '../src/engine/geometry/crs'

declare const scene: ScenePage

const [west, south, wide] = [10, 50, 0.03]
const across = 100

/** A house at each place of a square grid, turned a little and with a wing, so that none is like the next. */
function house(place: number): number[][] {
  // A cell is 0.0003 degrees wide. Place 203 is column 3 of row 2, so its house starts at 10.0009,
  // 50.0006.
  const size = wide / across
  const [x, y] = [west + (place % across) * size, south + Math.floor(place / across) * size]
  // The length is 0.4 to 0.7 of a cell and the depth 0.3 to 0.5, so neighbours don't overlap. The
  // remainders by 7 and 5 make the pair of sizes repeat only after 35 places.
  const [long, short] = [size * (0.4 + (place % 7) / 20), size * (0.3 + (place % 5) / 20)]
  // An L with a slanting lower side: the upper left quarter is cut away above 1/1.6 of the depth.
  // The first corner comes again at the end to close the ring.
  const corners = [
    [0, 0],
    [long, short / 6],
    [long, short],
    [long / 2, short],
    [long / 2, short / 1.6],
    [0, short / 1.6],
    [0, 0],
  ]
  return corners.map(([right, up]) => [x + right, y + up])
}

const page = {
  /** Two scenes of the same hills: "Ground" without, "City" with 10,000 houses. */
  async make() {
    const { data } = await scene.engine()
    const path = '/City.pqb'
    await data.createDatasource(path)
    await data.openDatasource(path)
    const size = 600
    const bounds = { left: west, bottom: south, right: west + wide, top: south + wide }
    await data.createRaster(path, {
      ...{ name: 'Ground', type: 84, crs: wgs84, bounds },
      ...{ width: size, height: size, bands: 1 },
    })
    // Row by row, with waves along both axes. The heights lie between 10 and 110.
    const heights = Float32Array.from(
      { length: size * size },
      (_, cell) => 60 + 25 * Math.sin((cell % size) / 90) + 25 * Math.cos(cell / size / 70),
    )
    await data.writeRaster({ path, dataset: 'Ground' }, { column: 0, row: 0, width: size, height: size }, [
      heights,
    ])
    // The place in this list is the number that `house` gets, 0 to 9,999. Heights run from 6 to 26
    // in steps of 2.
    const houses = Array.from({ length: across ** 2 }, (_, place) => ({
      geometry: { type: 'Polygon' as const, coordinates: [house(place)] },
      values: { height: 6 + (place % 11) * 2 },
    }))
    const fields = [plainField('height', 7)]
    await data.createDataset(path, { name: 'Houses', type: 5, crs: wgs84, fields }, houses)
    await data.closeDatasource(path)
    const common = { visible: true, selectable: true }
    const ground = { kind: 'terrain', name: 'Ground', visible: true } as const
    // The ground must stay first: the scenes are cut from the front of this list, so "Ground" gets
    // one layer and "City" both.
    const layers = [
      { ...ground, source: { data: { path, dataset: 'Ground' } } },
      {
        ...common,
        ...({ kind: 'regions', name: 'Houses', height: 'height', color: '#d8c8b0' } as const),
        source: { data: { path, dataset: 'Houses' } },
      },
    ]
    const camera = { x: west + wide / 2, y: south + 0.002, z: 350, heading: 0, pitch: -30 }
    for (const [name, count] of Object.entries({ Ground: 1, City: 2 }))
      await scene.add({ name, camera, base: 0, layers: layers.slice(0, count), marks: [], routes: [] })
  },

  /** Ms from the tap until it stands still. */
  async show(name: string): Promise<number> {
    const start = performance.now()
    if (!(await scene.OScene.openScence(name))) throw new Error(`${name} doesn't open`)
    // Opening alone isn't the end of the measurement; the clock stops only once the stage has come
    // to rest.
    await (await scene.sceneSession()).stage!.still()
    return performance.now() - start
  },

  /** Draws so many pictures, each from a little further on. */
  async draw(count: number) {
    const { stage } = await scene.sceneSession()
    const { widget, stand, goTo } = stage!
    const start = stand()
    for (let n = 0; n < count; n++) {
      // The listener is set before the camera moves, or the picture could be drawn before anyone
      // waits for it. It removes itself, so one promise stands for one picture.
      const drawn = new Promise<void>((resolve) => {
        const stop = widget.scene.postRender.addEventListener(() => {
          stop()
          resolve()
        })
      })
      // The heading swings between 0 and 0.2, so two pictures in a row differ and the view stays
      // near where it began.
      await goTo({ ...start, heading: (n % 2) * 0.2 }, 0)
      await drawn
    }
    await stage!.still()
  },

  /** How many pictures a second there are on a way of three seconds. */
  async fly(): Promise<number> {
    const { widget, stand, goTo } = (await scene.sceneSession()).stage!
    // The way is added to the present place, while height and direction are kept. A sixth of the
    // width is 0.005 degrees on both axes.
    const { x, y, ...start } = stand()
    let pictures = 0
    const stop = widget.scene.postRender.addEventListener(() => pictures++)
    await goTo({ ...start, x: x + wide / 6, y: y + wide / 6 }, 3)
    stop()
    // The same three seconds as the flight above; change both together.
    return pictures / 3
  },

  /** Ms until a touch on the roof of a house has told what is there. */
  async touch(house: number): Promise<number> {
    const { OScene } = scene
    // Must be finished before the finger comes down, as the touch is to be answered by the
    // attribute listener.
    await Promise.all([OScene.setListener(), OScene.getAttribute(), OScene.setAction('PAN3D')])
    const { stage } = await scene.sceneSession()
    const { canvas, scene: picture } = stage!.widget
    // Floor and roof of each corner in turn: between the first and the third there is always roof.
    const [, first, , , , third] = stage!.things.get('Houses')!.houses!.corners(house)
    // Index 1 is the roof over corner 0 and index 5 the roof over corner 2. Halfway between them
    // lies half the depth, below the 1/1.6 where the cut of the L begins, so the point is on the
    // house.
    const between = (axis: 'x' | 'y' | 'z') => (first![axis] + third![axis]) / 2
    const roof = { x: between('x'), y: between('y'), z: between('z') } as typeof first
    const { x, y } = picture.cartesianToCanvasCoordinates(roof!)!
    let tell: (ms: number) => void
    // The promise runs its function at once, so `tell` is set before the listener can call it.
    const told = new Promise<number>((resolve) => {
      tell = resolve
    })
    // Adding the listener counts in the time too.
    const start = performance.now()
    const listener = await OScene.addAttributeListener({ callback: () => tell(performance.now() - start) })
    const finger = { pointerId: 1, pointerType: 'touch', isPrimary: true, button: 0, bubbles: true }
    // Down and up at the same point, so it is a tap and not a drag.
    for (const [kind, buttons] of [
      ['pointerdown', 1],
      ['pointerup', 0],
    ] as const)
      canvas.dispatchEvent(new PointerEvent(kind, { ...finger, buttons, clientX: x, clientY: y }))
    // Removed even if waiting fails; otherwise listeners of earlier touches would still be called
    // by later ones.
    return told.finally(() => listener.remove())
  },
}

export type CityPage = typeof page
Object.assign(globalThis, { city: page })
