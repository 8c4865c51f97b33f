/*
 * The scene engine is tested here without the app around it: script pages expose its objects as
 * globals, and each test runs its steps inside the page with evaluate and checks the plain values
 * that come back. Scenes are made, opened through OScene and then looked at through the session's
 * stage, which holds the widget and the things drawn by layer name. Stage.still() is awaited
 * before positions or colours are read, since data loads in the background. The last test speaks
 * to the same scene through the older layer and feature objects and judges the result by the
 * colours on screen.
 */
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { colorsAt } from './fixtures/colorsAt'
import { openScript } from './fixtures/openScript'
import type { ScenePage } from './pages/scene'
import type { Fingers } from './pages/sceneTouch'

declare const scene: ScenePage
declare const fingers: Fingers

async function start(context: BrowserContext): Promise<Page> {
  const page = await openScript(context, 'scene.tsx')
  await page.evaluate(() => scene.open())
  return page
}

test('houses stand on their slope and are told apart; the camera zooms, turns, flies and comes back', async ({
  context,
}) => {
  const page = await start(context)
  const opened = await page.evaluate(async () => {
    await scene.make()
    const isOpen = await scene.OScene.openScence('Quarter')
    const { stage } = await scene.sceneSession()
    await stage!.still()
    const { houses } = stage!.things.get('Towers')!
    const canvas = stage!.widget.scene
    const touched = [0, 1, 2].map((feature) => {
      // Each corner is projected to the canvas and the points are averaged, which gives a spot
      // inside the house as the camera sees it. Picking there must return that house's own number,
      // not its neighbour's.
      const corners = houses!.corners(feature).map((corner) => canvas.cartesianToCanvasCoordinates(corner)!)
      const middle = (axis: 'x' | 'y') => corners.reduce((sum, at) => sum + at[axis], 0) / corners.length
      const at = { x: middle('x'), y: middle('y') } as (typeof corners)[0]
      // The height is undefined while no ground is loaded below the camera.
      const ground = canvas.globe.getHeight(canvas.camera.positionCartographic)
      return [canvas.pick(at)?.featureId, ground !== undefined]
    })
    const { width, clientWidth } = canvas.canvas
    // A canvas with fewer pixels than its width on the page would be stretched and look blurred.
    const isFine = width >= clientWidth
    return { isOpen, touched, isFine, busy: document.querySelector('[aria-busy]')?.ariaBusy }
  })
  expect(opened).toEqual({
    isOpen: true,
    touched: [0, 1, 2].map((feature) => [feature, true]),
    isFine: true,
    busy: 'false',
  })

  const moved = await page.evaluate(async () => {
    const { OScene } = scene
    const { stage } = await scene.sceneSession()
    const picture = () => new Promise(requestAnimationFrame)
    const [start, [x, y, ground]] = [stage!.stand(), stage!.middle()]
    // A thumb that is held for a second.
    for (let call = 0; call < 250; call++) {
      void OScene.zoom(0.025)
      if (call % 25 === 0) await picture()
    }
    await picture()
    await picture()
    // Heights are compared above the ground, not above sea level. From 1000 m above it down to 500
    // m gives 0.5, which lies within the limits of 0.35 and 0.7 below.
    const closer = (stage!.stand().z - ground) / (start.z - ground)
    // The camera turns around the middle of the view, so the point in the middle must stay where
    // it was to within 1e-4 degrees.
    stage!.turnTo(90)
    const turned = stage!.middle()
    const heading = await OScene.getcompass()
    await OScene.setHeading()
    const north = await OScene.getcompass()
    // The first stop is the near view facing north. The second is saved after the camera has come
    // home, so the flight leads between two different places.
    await OScene.saveCurrentRoutStop()
    await OScene.resetCamera()
    const isHome = () => {
      const { y, z } = stage!.stand()
      return Math.abs(z - start.z) < 1 && Math.abs(y - start.y) < 1e-5
    }
    // Coming home takes time, so the place is looked at up to 100 times, 100 ms apart, and the
    // loop ends early once height and latitude fit.
    for (let look = 0; look < 100 && !isHome(); look++) await new Promise((later) => setTimeout(later, 100))
    const [home, isBack] = [stage!.stand(), isHome()]
    await OScene.saveCurrentRoutStop()
    await OScene.saveRoutStop()
    await new Promise((resolve) => setTimeout(resolve, 1000))
    await OScene.pauseRoutStop()
    // The camera was at home when the flight began; a lower or more northern place after one
    // second shows that it left.
    const inFlight = stage!.stand()
    return {
      closer,
      same: Math.hypot(turned[0] - x, turned[1] - y) < 1e-4,
      heading: Math.round(heading),
      north: Math.round(north) % 360,
      home: isBack,
      flies: inFlight.y > home.y || inFlight.z < start.z,
    }
  })
  expect(moved.closer).toBeGreaterThan(0.35)
  expect(moved.closer).toBeLessThan(0.7)
  expect(moved).toMatchObject({ same: true, heading: 90, north: 0, home: true, flies: true })

  // A flight is kept with the scene at once; the rest waits for "save".
  const again = await page.evaluate(async () => {
    const { OScene } = scene
    const session = await scene.sceneSession()
    // Recording the flight must not mark the scene as changed, while hiding a layer must. After
    // closing without saving, the flight is still there and the layer is visible again.
    const isModified = session.modified
    await OScene.setVisible('Towers', false)
    const isChanged = session.modified
    await OScene.closeWorkspace()
    await OScene.openScence('Quarter')
    return [isModified, isChanged, await OScene.getFlyRouteNames(), (await OScene.getLayerList())[0]?.visible]
  })
  expect(again).toEqual([false, true, [{ name: 'Quarter_1' }], true])

  const roof = await page.evaluate(async () => {
    const { data } = await scene.engine()
    const path = '/Quorvi/User/Customer/Data/Datasource/Plateau.pqb'
    await data.createDatasource(path)
    await data.openDatasource(path)
    // The raster takes the reference system and the bounds of the towers' own data, so the new
    // ground is sure to lie under them.
    const { crs, bounds } = await data.dataset(
      (await scene.sceneSession()).stage!.things.get('Towers')!.houses!.data,
    )
    await data.createRaster(path, {
      name: 'Plateau',
      type: 84,
      crs,
      bounds: bounds!,
      width: 2,
      height: 2,
      bands: 1,
    })
    const window = { column: 0, row: 0, width: 2, height: 2 }
    // All four cells hold 300, which makes a level plateau: any point between them is 300 as well.
    await data.writeRaster({ path, dataset: 'Plateau' }, window, [new Float32Array(4).fill(300)])
    await data.closeDatasource(path)
    await scene.OScene.addTerrainCacheLayer(`${path}/Plateau`, 'Plateau')
    const { stage } = await scene.sceneSession()
    await stage!.still()
    // Corners alternate between foot and roof, so the second one is on the roof. Ground at 300 and
    // a tower of 20 give the expected 320.
    const [, corner] = stage!.things.get('Towers')!.houses!.corners(0)
    return stage!.widget.scene.ellipsoid.cartesianToCartographic(corner!).height
  })
  // The lowest tower, on its new ground.
  expect(roof).toBeCloseTo(320, 0)
})

test('a scene that nobody moves rests, is awake with the next touch, and draws nothing for whoever leaves it', async ({
  context,
}) => {
  const page = await start(context)
  const [looks, pictures, awake, farewells] = await page.evaluate(async () => {
    await scene.make()
    await scene.OScene.openScence('Quarter')
    const { stage } = await scene.sceneSession()
    await stage!.still()
    const { scene: drawn, canvas } = stage!.widget
    const sleep = (ms: number) => new Promise((later) => setTimeout(later, ms))
    let [asked, painted] = [0, 0]
    // preUpdate is raised each time the scene is asked whether it has to draw, postRender only
    // when it did draw. Counting both tells a resting scene from a busy one.
    drawn.preUpdate.addEventListener(() => asked++)
    drawn.postRender.addEventListener(() => painted++)
    // Late tiles may still cause drawing, so the measurement waits for two whole seconds without a
    // picture.
    do {
      painted = 0
      await sleep(2000)
    } while (painted)
    asked = 0
    await sleep(2000)
    // Fewer than 12 questions in two seconds means fewer than six a second at rest. The count
    // isn't reset before the touch, so the check below subtracts it: more than 10 new ones must
    // come within half a second.
    const rest = [asked, painted]
    canvas.dispatchEvent(
      new PointerEvent('pointerdown', { pointerId: 1, pointerType: 'touch', bubbles: true }),
    )
    await sleep(500)
    rest.push(asked)
    // Counting starts afresh right before closing, so that pictures drawn after the touch aren't
    // blamed on the farewell.
    painted = 0
    await scene.OScene.closeWorkspace()
    await sleep(500)
    return [...rest, painted]
  })
  expect(looks).toBeLessThan(12)
  expect(pictures).toBe(0)
  expect(awake! - looks!).toBeGreaterThan(10)
  expect(farewells).toBe(0)
  // The stage itself outlives the workspace; only the things on it have to go.
  const isEmpty = () => page.evaluate(async () => (await scene.sceneSession()).stage!.things.size === 0)
  await expect.poll(isEmpty).toBe(true)
})

test('a scene rests also while a server owes it a part of its ground', async ({ context }) => {
  const page = await start(context)
  const pictures = await page.evaluate(async () => {
    const { scene: drawn } = (await scene.sceneSession()).stage!.widget
    const world = drawn.imageryLayers.get(0)
    // The provider is borrowed from this layer, so the layer has to be ready first.
    while (!world.ready) await new Promise(requestAnimationFrame)
    // The copy inherits everything from the real provider except the request for a picture, whose
    // promise never settles. The tiles of this layer therefore stay owed for good.
    const silent = { requestImage: { value: () => new Promise(() => {}) } }
    drawn.imageryLayers.addImageryProvider(Object.create(world.imageryProvider, silent))
    const sleep = (ms: number) => new Promise((later) => setTimeout(later, ms))
    let painted = 0
    drawn.postRender.addEventListener(() => painted++)
    do {
      painted = 0
      await sleep(2000)
    } while (painted > 12)
    // The loop lets up to 12 pictures in two seconds pass as rest, and a scene that never rests
    // runs into the test's time limit. That tilesLoaded is false shows that the rest came while
    // tiles were still owed.
    return [painted, drawn.globe.tilesLoaded]
  })
  expect(pictures).toEqual([expect.any(Number), false])
})

test('lines and regions are seen on a bridge over the ground', async ({ context }) => {
  const page = await start(context)
  const places = await page.evaluate(async () => {
    const place = { x: 10.005, y: 50.005, z: 150, heading: 0, pitch: 0 }
    const bridge = await scene.bringBridge(place, false)
    // Only the ground and the bridge are kept, so no tower can stand in the places whose colours
    // are read.
    await scene.make('Valley', ([ground]) => [ground!, bridge])
    await scene.OScene.openScence('Valley')
    const { stage } = await scene.sceneSession()
    // The camera looks straight down with north at the top, so south of the middle is lower on the
    // screen. A duration of 0 puts it there without a flight.
    await stage!.goTo({ ...place, z: 700, pitch: -90 }, 0)
    await stage!.still()
    const { clientWidth: x, clientHeight: y } = stage!.widget.canvas
    // The places lie 40 pixels above the middle, in the middle and 40 pixels below it.
    return [-40, 0, 40].map((down) => ({ x: x / 2, y: y / 2 + down }))
  })
  const white = '255 255 255'
  // All three are white at first, so any other colour later on comes from the marks.
  await expect.poll(() => colorsAt(page, places)).toEqual([white, white, white])
  await page.evaluate(async () => {
    const session = await scene.sceneSession()
    const mark = (kind: 'line' | 'region', corners: [number, number][]) => ({
      ...{ kind, text: '' },
      positions: corners.map(([x, y]): [number, number, number] => [10.005 + x, 50.005 + y, 0]),
    })
    const line = mark('line', [
      [-0.001, 0],
      [0.001, 0],
    ])
    // The region ends 0.0001 degrees south of the line, which keeps the two colours apart.
    const region = mark('region', [
      [-0.001, -0.001],
      [0.001, -0.001],
      [0.001, -0.0001],
      [-0.001, -0.0001],
    ])
    session.change((document) => ({ ...document, marks: [line, region] }))
    await session.stage!.still()
  })
  // Above the line the bridge stays white. The region's colour is the line's blue at about 35
  // percent over white: for red, 255 - 0.35 * 225 is 176.
  await expect.poll(() => colorsAt(page, places)).toEqual([white, '30 111 255', '176 205 255'])
})

test('what is damaged, silent or unreadable is told, and the rest stands', async ({ context }) => {
  const page = await start(context)
  const told = await page.evaluate(async () => {
    const { files, faults, OScene } = scene
    // Nine floats make the 36 bytes of the buffer. Both accessors read from its start: the
    // positions use all of it, the picture coordinates the first 24 bytes.
    const buffer = new Float32Array([0, 0, 0, 9, 0, 0, 0, 9, 0])
    const uri = `data:application/octet-stream;base64,${btoa(String.fromCharCode(...new Uint8Array(buffer.buffer)))}`
    const accessor = { bufferView: 0, componentType: 5126, count: 3 }
    /** A triangle with a picture that only a decoder reads. */
    const packed = {
      asset: { version: '2.0' },
      extensionsUsed: ['KHR_texture_basisu'],
      scene: 0,
      scenes: [{ nodes: [0] }],
      nodes: [{ mesh: 0 }],
      meshes: [{ primitives: [{ attributes: { POSITION: 0, TEXCOORD_0: 1 }, material: 0 }] }],
      materials: [{ pbrMetallicRoughness: { baseColorTexture: { index: 0 } } }],
      textures: [{ extensions: { KHR_texture_basisu: { source: 0 } } }],
      images: [{ uri: 'wall.ktx2', mimeType: 'image/ktx2' }],
      accessors: [
        { ...accessor, type: 'VEC3', min: [0, 0, 0], max: [9, 9, 0] },
        { ...accessor, type: 'VEC2' },
      ],
      bufferViews: [{ buffer: 0, byteLength: 36 }],
      buffers: [{ byteLength: 36, uri }],
    }
    // The file begins like a binary model but ends before any content.
    await files.write('/in/broken.glb', 'glTF but no more')
    await files.write(
      '/in/packed/wall.ktx2',
      new Uint8Array([0xab, 0x4b, 0x54, 0x58, 0x20, 0x32, 0x30, 0xbb]),
    )
    await files.write('/in/packed/packed.gltf', JSON.stringify(packed))
    const place = { x: 10.005, y: 50.005, z: 50, heading: 0, pitch: 0 }
    const model = { kind: 'model', visible: true, selectable: true, place, scale: 1 } as const
    // The faulty layers join the usual ones, so that the test can tell whether the towers still
    // stand beside them.
    await scene.make('Mixed', (layers) => [
      ...layers,
      { ...model, name: 'Broken', source: { path: '/in/broken.glb' } },
      { ...model, name: 'Packed', source: { path: '/in/packed/packed.gltf' } },
      { ...model, name: 'Gone', source: { path: '/in/gone.glb' } },
      {
        kind: 'tiles',
        name: 'Silent',
        visible: true,
        selectable: true,
        source: { url: 'http://localhost:9/t.json' },
      },
    ])
    // Opening succeeds although four layers fail; their failures are reported one by one through
    // the faults.
    const isOpen = await OScene.openScence('Mixed')
    const session = await scene.sceneSession()
    await session.stage!.still()
    return { isOpen, faults, standing: [...session.stage!.things.keys()] }
  })
  expect(told.isOpen).toBe(true)
  expect(told.standing).toContain('Towers')
  // The layers fail in whatever order their loading ends, so the faults are sorted by name before
  // they are compared.
  const sorted = [...told.faults].sort((a, b) => a.layer!.localeCompare(b.layer!))
  expect(sorted).toEqual([
    { kind: 'layer', layer: 'Broken', reason: 'damaged' },
    { kind: 'layer', layer: 'Gone', reason: 'missing' },
    { kind: 'layer', layer: 'Packed', reason: 'textures' },
    { kind: 'layer', layer: 'Silent', reason: 'silent' },
  ])
})

test('a scene that the device stopped drawing is drawn anew where one stood, with its changes', async ({
  context,
}) => {
  const page = await start(context)
  const after = await page.evaluate(async () => {
    await scene.make()
    await scene.OScene.openScence('Quarter')
    const session = await scene.sceneSession()
    const first = session.stage!
    // This view differs from the one the scene opens with, so finding it again shows that the
    // camera was carried over.
    await first.goTo({ x: 10.004, y: 50, z: 300, heading: 10, pitch: -30 }, 0)
    await scene.OScene.setVisible('Ground', false)
    // The listener is set before the context is lost, so the new stage can't be missed. It passes
    // over an empty stage and the first one and waits for a different one.
    const replaced = new Promise<void>((resolve) => {
      session.onStage((stage) => stage && stage !== first && resolve())
    })
    // Asking the canvas again returns the context already in use, and the extension makes it fail
    // as a real loss would.
    first.widget.canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!.loseContext()
    await replaced
    await session.stage!.still()
    // The session is asked anew, because "first" still points to the stage that was lost. Ground
    // is missing from the things since it was hidden before, and the change still counts as
    // unsaved.
    const { x, heading } = session.stage!.stand()
    return [
      scene.faults,
      x.toFixed(3),
      Math.round(heading),
      [...session.stage!.things.keys()],
      session.modified,
    ]
  })
  expect(after).toEqual([[{ kind: 'lost' }], '10.004', 10, ['Towers'], true])
})

test('a device without 3D graphics says so, and no scene claims to be open', async ({ context }) => {
  await context.addInitScript(() => {
    // This must be in place before the page's scripts run, and it refuses every kind of context.
    HTMLCanvasElement.prototype.getContext = () => null
  })
  const page = await openScript(context, 'scene.tsx')
  const told = await page.evaluate(async () => {
    // The opening isn't awaited, so the test goes on however it ends.
    void scene.open()
    await scene.make()
    // A rejected call and an answer of false count the same: the scene isn't open.
    const isOpen = await scene.OScene.openScence('Quarter').catch(() => false)
    return [isOpen, scene.faults, await scene.OScene.getMapList()]
  })
  expect(told).toEqual([false, [{ kind: 'graphics' }], []])
})

test('older callers hide a house, colour another one, a model and tiles, and see the data of today', async ({
  context,
}) => {
  const page = await openScript(context, 'sceneTouch.ts')
  await page.evaluate(() => scene.open())
  const places = await page.evaluate(async () => {
    const place = { x: 10.00525, y: 50.002, z: 150, heading: 0, pitch: 0 }
    const bridge = await scene.bringBridge(place, true)
    const [, tiles] = await fingers.platesAt(10.00525, 50.0035, 100)
    // The order matters further down: the towers are layer 1, the bridge 2 and the tiles 3,
    // counted from 0.
    await scene.make('Quarter', (layers) => [...layers, bridge, tiles!])
    await scene.OScene.openScence('Quarter')
    const { stage } = await scene.sceneSession()
    await stage!.goTo({ ...place, y: 50.004, z: 1500, pitch: -90 }, 0)
    await stage!.still()
    const { houses } = stage!.things.get('Towers')!
    const middleOf = (feature: number) => {
      // The odd corners are those of the roof. The first and the third lie opposite each other, so
      // halfway between them is the middle: 0, 0 and 10, 6 give 5, 3.
      const roof = houses!.corners(feature).filter((_, n) => n % 2)
      const at = roof.map((corner) => stage!.widget.scene.cartesianToCanvasCoordinates(corner)!)
      return { x: (at[0]!.x + at[2]!.x) / 2, y: (at[0]!.y + at[2]!.y) / 2 }
    }
    const { clientWidth, clientHeight } = stage!.widget.canvas
    // One degree of longitude is about 71,690 m at this latitude, so the point lies 30 m east of
    // the plates' place.
    const [x, y] = await fingers.pixelOf([10.00525 + 30 / 71_690, 50.0035, 160])
    // The list holds the three roofs, then the bridge, then the plate. The checks below pick
    // colours by this order.
    return [0, 1, 2].map(middleOf).concat({ x: clientWidth / 2, y: clientHeight * 0.66 }, { x, y })
  })
  const [first, , third, white] = await colorsAt(page, places)
  expect(white).toBe('255 255 255')
  const done = await page.evaluate(async () => {
    const layers = Object.assign(new scene.Layer3Ds(), { _OVLayer3DsId: 'scene' })
    const [towers, bridge, plates] = [
      (await layers.get(1))!,
      (await layers.get(2))!,
      Object.assign(new scene.Layer3DOSGBFile(), { _OVLayer3DId: (await layers.get(3))!._OVLayer3DId }),
    ]
    const houses = Object.assign(new scene.Feature3Ds(), { _OVFeature3DsId: towers._OVLayer3DId })
    // Features are counted from 1 here but from 0 on the stage: feature 1 is the roof at
    // places[0], feature 2 the one at places[1].
    const [ash, birch] = [(await houses.findFeature(1))!, (await houses.findFeature(2))!]
    await ash.visable(false)
    await (await birch.getGeometry3D())!.setColor(255, 0, 0, 1)
    await bridge.setObjectsColor(1, 0, 0, 255, 1)
    await plates.setObjectsColor(1, 255, 0, 0, 1)
    const { stage, document } = await scene.sceneSession()
    const { source } = document!.layers[1]!
    const { data } = await scene.engine()
    const corner = [10.001, 50.001]
    // The ring ends with the corner it began with, as a polygon's ring must.
    const ground = [corner, [10.0012, 50.001], [10.0012, 50.0012], corner]
    const shed = { geometry: { type: 'Polygon' as const, coordinates: [ground] }, values: {} }
    if ('data' in source) await data.append(source.data, [shed])
    // The shed is appended to the data after the houses were drawn, so it appears only through
    // this update. The houses then number four, and the hidden and coloured ones must keep their
    // state through the rebuilding.
    const isNew = await towers.updateData()
    await stage!.still()
    return [
      isNew,
      stage!.things.get('Towers')!.houses!.ids.length,
      await ash.visable(),
      await birch.visable(),
    ]
  })
  expect(done).toEqual([true, 4, false, true])
  // The third house was left alone and keeps its colour, while the bridge turns from white to
  // blue. Polling gives the new colours time to be drawn.
  await expect.poll(async () => (await colorsAt(page, places)).slice(2, 4)).toEqual([third, '0 0 255'])
  const [gone, red, , , plate] = await colorsAt(page, places)
  expect(gone).not.toBe(first)
  // Light and shade change the exact red, so any value with red from 200 up and the other two
  // below 100 passes.
  expect([red, plate]).toEqual([0, 1].map(() => expect.stringMatching(/^2\d\d \d\d? \d\d?$/)))
})
