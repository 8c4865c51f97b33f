/*
 * Checks what the map really paints and how it answers fingers, keys and the device, without the
 * app's screens around it. `start` opens a page made from a script and its global `mapView`; tests
 * call that inside `page.evaluate` and get the live view from `mapView.engine()`. Usually a place
 * on the ground is turned into a place on the screen with `toScreen`, and `colorsAt` reads the
 * colour there. Awaiting `drawn` before reading matters, since moves and painting go on after a
 * call returns.
 */
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { colorsAt } from './fixtures/colorsAt'
import { openScript } from './fixtures/openScript'
import { stroke } from './fixtures/stroke'
import type { FarViewsPage, Kind } from './pages/farViews'
import type { MapViewPage } from './pages/mapView'

/**
 * Both exist only in the browser page, so Node code outside `evaluate` can't reach them, and
 * values used inside have to be passed as arguments.
 */
declare const mapView: MapViewPage
declare const farViews: FarViewsPage

interface Corner {
  x: number
  y: number
}

/**
 * The arguments of `show`: the view, settings of the map, settings of the layer, and the
 * coordinate system. The tests pick them by index.
 */
type View = Parameters<MapViewPage['show']>

async function start(context: BrowserContext): Promise<Page> {
  const page = await openScript(context, 'mapView.tsx')
  await page.evaluate(() => mapView.open())
  return page
}

const red = '255 0 0'
const white = '255 255 255'

test('a parcel of another coordinate system lies in its place, however the map is looked at', async ({
  context,
}) => {
  const page = await start(context)
  // Its datum is that of the map, which nothing moves that the map was told of others.
  const transformation = { method: 9606, parameters: [100, 200, 300, 0, 0, 1, 5] }
  // Pairs of the first and the fourth argument of `show`: how the map is looked at, and what its
  // coordinate system is told.
  const ways: [View[0], View[3]?][] = [
    [{}],
    [{ angle: 35 }],
    [{ slant: 40 }],
    [{ angle: -120, slant: 30, scale: 4000 }],
    [{}, { transformation }],
  ]
  for (const way of ways) {
    const places = await page.evaluate(async ([view, crs]) => {
      await mapView.show(view, {}, {}, crs)
      const { view: shown } = await mapView.engine()
      // Half the parcel's side is 65 units here: a metre of the ground is longer in this system.
      const [x, y] = shown!.center()
      // `toScreen` follows turning, slant and scale, so the same spots on the ground are tested in
      // each way of looking.
      const along = (east: number, up: number) => shown!.toScreen([x + east, y + up])
      // The side of the parcel lies 65 units from its middle. Points at 58 must be red and points
      // at 72 white, so a shift of more than 7 units along the tested directions is noticed.
      return [along(0, 0), along(58, 0), along(0, -58), along(72, 0), along(0, 72)]
    }, way)
    expect(await colorsAt(page, places), JSON.stringify(way)).toEqual([red, red, red, white, white])
  }
})

test('a map of half a continent shows the same place in another coordinate system, and again after undo', async ({
  context,
}) => {
  const page = await start(context)
  const middle = await page.evaluate(async () => {
    await mapView.show({ scale: 50_000_000 })
    const { view } = await mapView.engine()
    const blue = { marker: { symbol: 0, size: 9, color: '#0000FF', angle: 0, opacity: 1 } }
    view!.setOverlay('found', [{ geometry: { type: 'Point', coordinates: view!.center() }, style: blue }])
    await view!.drawn()
    // The mark stands in the centre, and its place on the screen is kept. After each change of
    // system the blue has to be at that same pixel.
    return view!.toScreen(view!.center())
  })
  const change = (act: 'undo' | 'set') =>
    page.evaluate(async (act) => {
      await (act === 'undo' ? mapView.OMap.undo() : mapView.OMap.setPrjCoordSys('GCS_WGS_1984'))
      const { view, document } = await mapView.engine()
      await view!.drawn()
      return [document!.crs.name, ...view!.center()]
    }, act)
  // The order counts, because `undo` takes back the `set` before it. Five decimals of a degree and
  // whole metres are about equally strict: both allow roughly half a metre.
  for (const [act, place] of [
    ['set', ['GCS_WGS_1984', expect.closeTo(116.39, 5), expect.closeTo(39.9, 5)]],
    ['undo', ['WGS 84 / Pseudo-Mercator', expect.closeTo(12_956_475.5, 0), expect.closeTo(4_851_421.2, 0)]],
  ] as const) {
    expect(await change(act)).toEqual(place)
    expect(await colorsAt(page, [middle])).toEqual(['0 0 255'])
  }
})

test('the whole extent is fitted into what nothing covers', async ({ context }) => {
  const page = await start(context)
  const [corners, covered] = await page.evaluate(async () => {
    await mapView.OMap.viewEntire()
    const { view } = await mapView.engine()
    await view!.drawn()
    // With -65 this gives the upper left corner and with 65 the lower right one, because the
    // offset is subtracted from the northing.
    const places = [-65, 65].map((off) => view!.toScreen([12_956_475.5 + off, 4_851_421.2 - off]))
    return [places, mapView.covered] as const
  })
  const { width, height } = page.viewportSize()!
  const [{ x: left, y: top }, { x: right, y: bottom }] = corners as [Corner, Corner]
  const free = { width: width - covered.right, height: height - covered.bottom - covered.top }
  // All four corners must lie inside the part that is covered neither above, below nor on the
  // right.
  expect([left > 0, top > covered.top, right < free.width, bottom < height - covered.bottom]).toEqual(
    Array(4).fill(true),
  )
  // Without a lower limit, a tiny map in the middle would pass too. The parcel has to fill over
  // 70% of the shorter free side.
  expect((right - left) / Math.min(free.width, free.height)).toBeGreaterThan(0.7)
})

test('a single point is shown with what lies around it', async ({ context }) => {
  const page = await start(context)
  const scale = await page.evaluate(async () => {
    const { view } = await mapView.engine()
    // What a change of systems leaves of no size at all.
    view!.fit({ left: 12_956_475, bottom: 4_851_421, right: 12_956_475 + 1e-8, top: 4_851_421 })
    await view!.drawn()
    return view!.scale()
  })
  // An extent without size can't set a scale, since fitting it exactly would zoom in without end.
  // The view has to settle at 1:5000.
  expect(scale).toBeCloseTo(5000, 0)
})

test('one more position of a long track paints only what is near it, and all looks as if painted anew', async ({
  context,
}) => {
  const page = await start(context)
  const { strokes, differing } = await page.evaluate(async () => {
    const { view } = await mapView.engine()
    await view!.drawn()
    const [x, y] = view!.center()
    const pixel = view!.pixel()
    // A spiral that crosses what it has painted before.
    const place = (n: number) => [
      x + pixel * n * 0.12 * Math.cos(n / 29),
      y + pixel * n * 0.24 * Math.sin(n / 17),
    ]
    const way = Array.from({ length: 1500 }, (_, n) => place(n))
    // Half opacity makes mistakes visible: a piece painted twice over itself would be darker than
    // it should.
    const style = { line: { symbol: 0, width: 1.5, color: '#0000FF', opacity: 0.5 } }
    const mark = { marker: { symbol: 0, size: 6, color: '#00AA00', angle: 0, opacity: 1 } }
    const frame = () => new Promise(requestAnimationFrame)
    const show = async (count: number) => {
      const coordinates = way.slice(0, count)
      view!.setOverlay('track', [{ geometry: { type: 'LineString', coordinates }, style }])
      // The mark moves along with the end of the track, so its former place has to be cleared and
      // the track beneath it restored.
      view!.setOverlay('mark', [
        { geometry: { type: 'Point', coordinates: coordinates.at(-1)! }, style: mark },
      ])
      // Callbacks of the first frame run before it is painted. By the second one, the painting
      // asked for has taken place.
      await frame()
      await frame()
    }
    const canvas = [...document.querySelectorAll<HTMLCanvasElement>('.ol-layers canvas')].at(-1)!
    // Where hardly any ink is, its colour says nothing.
    const ink = () =>
      canvas
        .getContext('2d')!
        .getImageData(0, 0, canvas.width, canvas.height)
        .data.filter((_, place) => place % 4 === 3)
    // The long beginning is painted before counting starts, so the count covers the added
    // positions alone.
    await show(1400)
    const { prototype } = CanvasRenderingContext2D
    const { lineTo } = prototype
    let strokes = 0
    // Counts the line pieces while still drawing them. The original method is put back before the
    // full repaint, which would otherwise be counted as well.
    prototype.lineTo = function (...to) {
      strokes++
      lineTo.apply(this, to)
    }
    for (let count = 1401; count <= 1500; count++) await show(count)
    prototype.lineTo = lineTo
    const grown = ink()
    // Has the whole track painted afresh, to compare with the picture that grew step by step.
    view!.set({})
    await view!.drawn()
    const anew = ink()
    // Counts pixels whose opacity differs by more than 24 of 255, so slight differences at
    // smoothed edges don't matter.
    const differing = grown.filter((value, place) => Math.abs(value - anew[place]!) > 24).length
    return { strokes: strokes / 100, differing }
  })
  // Painting the whole track would take at least 1400 pieces for each position, so fewer than 300
  // shows that most of it was left alone.
  expect(strokes).toBeLessThan(300)
  expect(differing).toBeLessThan(20)
})

test('a small map floats over the open one and shows the same, or another map of the account', async ({
  context,
}) => {
  const page = await start(context)
  const middles = [
    { x: 120, y: 120 },
    { x: 195, y: 400 },
  ]
  const seen = () => colorsAt(page, middles)
  await page.evaluate(async (point) => {
    // The map is saved while the parcel is in view. Then the open map goes to [0, 0], where
    // nothing lies, so red can come only from the saved map in the small one.
    await mapView.OMap.saveMapName('Parcel')
    await mapView.show({ center: [0, 0] })
    await mapView.float(point)
  }, middles[0]!)
  // At first the small map shows what the open one does, which is empty ground, so both places are
  // white.
  expect(await seen()).toEqual([white, white])
  const { x, y, width, height } = (await page.getByRole('application').last().boundingBox())!
  // Places are counted from below a header.
  expect([x + width / 2, y + height / 2]).toEqual([120, 120 + 52])
  await page.evaluate(() => mapView.OMapSuspension.openMapByName('Parcel'))
  await expect.poll(seen).toEqual([red, white])
  await page.evaluate(() => mapView.OMapSuspension.closeMap())
  await expect.poll(seen).toEqual([white, white])
})

test('settings of the map and its layer are seen', async ({ context }) => {
  const page = await start(context)
  // Each case expects the colour in the middle of the parcel and that of the ground near the
  // corner. Red at half opacity on white gives 255 127 127, and the background `#1E477C` is 30 71
  // 124. The expected colours suppose that nothing of an earlier case remains: full grey and white
  // follow after half transparency and reversed colours.
  const cases: [string, View[1], View[2], string[]][] = [
    ['half transparent', {}, { opacity: 0.5 }, ['255 127 127', white]],
    ['black and white reversed', { colorMode: 3 }, {}, [white, '0 0 0']],
    ['fills without colour', { fixedColors: { 6: -100 } }, {}, ['128 128 128', white]],
    ['another ground', { background: '#1E477C' }, { visible: false }, ['30 71 124', '30 71 124']],
    ['beyond its scales', {}, { minScale: 1000 }, [white, white]],
    [
      'outside of what the map is cut to',
      { clip: { left: 0, bottom: 0, right: 1, top: 1 } },
      {},
      [white, white],
    ],
  ]
  const { width, height } = page.viewportSize()!
  const places = [
    { x: width / 2, y: height / 2 },
    { x: 10, y: 10 },
  ]
  for (const [name, settings, layer, expected] of cases) {
    await page.evaluate((args) => mapView.show({}, ...args), [settings, layer] as [View[1], View[2]])
    const seen = await colorsAt(page, places)
    // Rounding of half a colour is the browser's business.
    expect(
      seen.map((color) => color.replaceAll('128', '127')),
      name,
    ).toEqual(expected.map((color) => color.replaceAll('128', '127')))
  }
})

test('an online map covers the packaged world, which is there until the network is, and its tiles stay', async ({
  context,
}) => {
  // One green pixel makes a tile; the eastern half of the world can't be fetched at first.
  let east = false
  const green = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAIAAACQd1PeAAAADElEQVR4nGNgaGAAAAEEAIFw9selAAAAAElFTkSuQmCC'
  await context.route(/openstreetmap/, (route) => {
    // A path like `/3/5/2.png` splits into an empty piece, the zoom, the column and the row.
    // `slice` drops the empty one, and the row is not used.
    const [z, x] = new URL(route.request().url()).pathname.split('/').slice(1).map(Number)
    // Zoom z has 2^z columns, and the upper half of them lies east of Greenwich. At zoom 3 these
    // are columns 4 to 7 of 0 to 7.
    if (x >= 2 ** z / 2 && !east) return route.abort()
    // The tiles come from another origin, so the page may read them only with the header that
    // allows it.
    return route.fulfill({
      contentType: 'image/png',
      body: Buffer.from(green, 'base64'),
      headers: { 'access-control-allow-origin': '*' },
    })
  })
  const page = await start(context)
  await page.evaluate(() => mapView.showOnline())
  const places = await page.evaluate(async () => {
    const { view } = await mapView.engine()
    // The Atlantic, the Sahara and the Mediterranean.
    return [
      [-2_200_000, 3_500_000],
      [500_000, 3_000_000],
      [2_000_000, 4_100_000],
    ].map((place) => view!.toScreen(place))
  })
  // The Atlantic place has a negative x, so its tile arrives and is green. The other two lie in
  // the east and still show the land and the sea of the packaged world.
  await expect.poll(() => colorsAt(page, places)).toEqual(['0 128 0', '244 242 235', '203 223 234'])
  await expect(page.getByText('© OpenStreetMap contributors')).toBeVisible()
  east = true
  // The browser itself was never offline, only some requests failed, so the test has to tell the
  // page that the network is back.
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await expect.poll(() => colorsAt(page, places)).toEqual(['0 128 0', '0 128 0', '0 128 0'])

  await page.close()
  // Playwright asks the route added last first, so from here on no tile can be fetched.
  await context.route(/openstreetmap/, (route) => route.abort())
  const later = await openScript(context, 'mapView.tsx')
  await later.evaluate(async () => {
    const device = await navigator.storage.getDirectory()
    // Empties the files the origin keeps on the device. Tiles that still appear must have been
    // kept in another store of the browser.
    for await (const name of device.keys()) await device.removeEntry(name, { recursive: true })
    await mapView.open()
    await mapView.showOnline()
  })
  // The places were measured on the first page and hold here too, as `showOnline` is expected to
  // give the same view.
  await expect.poll(() => colorsAt(later, places)).toEqual(['0 128 0', '0 128 0', '0 128 0'])
})

test('a tap is told at once, and the ground stays under one finger and under two', async ({ context }) => {
  const page = await start(context)
  await page.evaluate(async () => {
    const told: [string, number, unknown][] = []
    // Put on `window` so that a later `evaluate` can read what the listeners have noted.
    Object.assign(window, { told })
    const { events } = await mapView.engine()
    const { MAP_SINGLE_TAP, MAP_DOUBLE_TAP, MAP_LONG_PRESS } = mapView.EventConst
    for (const event of [MAP_SINGLE_TAP, MAP_DOUBLE_TAP, MAP_LONG_PRESS])
      events.on(event, (touch: unknown) => told.push([event.split('.').at(-1)!, performance.now(), touch]))
    // Listening on the window in the capture phase notes the lifted finger before handlers deeper
    // in the page can tell of a tap.
    addEventListener('pointerup', () => told.push(['up', performance.now(), null]), { capture: true })
  })
  await page.touchscreen.tap(195, 422)
  // Leaves time for a double tap or a long press to be told by mistake.
  await page.waitForTimeout(500)
  const told = await page.evaluate(() => (window as unknown as { told: [string, number, unknown][] }).told)
  // The lifted finger comes first, then one single tap and nothing else.
  expect(told.map(([name]) => name)).toEqual(['up', 'single_tap'])
  // Whoever waited for a second tap would tell it after 320 ms.
  expect(told[1][1] - told[0][1]).toBeLessThan(300)
  const { screenPoint, LLPoint } = told[1][2] as Record<string, { x: number; y: number }>
  expect(screenPoint).toEqual({ x: 195, y: 422 })
  expect([LLPoint.x.toFixed(5), LLPoint.y.toFixed(5)]).toEqual(['116.39000', '39.90000'])

  const touches = await context.newCDPSession(page)
  // Playwright's touchscreen can only tap, so drags are sent through the protocol. The index
  // serves as `id`, which lets the browser follow each finger from one event to the next.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: number[][]) =>
    touches.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map(([x, y], id) => ({ x, y, id })),
    })
  const ground = (x: number, y: number) =>
    page.evaluate(async (point) => (await mapView.engine()).view!.toMap(point), { x, y })
  // Compares whole units of the map, as fractions say nothing about holding the ground.
  const close = (place: number[]) => place.map((value) => Math.round(value))

  const held = await ground(100, 300)
  await touch('touchStart', [100, 300])
  // Eight steps of 15 and 20 pixels lead from (100, 300) to (220, 460), where the ground first
  // touched must lie now.
  for (let step = 1; step <= 8; step++) await touch('touchMove', [100 + step * 15, 300 + step * 20])
  expect(close(await ground(220, 460))).toEqual(close(held))
  // The finger rests before it is lifted, so the map gets no swing that would spoil the
  // measurements for the second part.
  await page.waitForTimeout(200)
  await touch('touchEnd')

  const scale = () => page.evaluate(async () => (await mapView.engine()).view!.scale())
  const before = await scale()
  const between = await ground(200, 400)
  // The fingers start 100 pixels apart and end 200 apart, at 100 and 300. That halves the scale
  // number, and the point midway between them must not move.
  await touch('touchStart', [150, 400], [250, 400])
  for (let step = 1; step <= 10; step++)
    await touch('touchMove', [150 - step * 5, 400], [250 + step * 5, 400])
  await touch('touchEnd')
  expect((before / (await scale())).toFixed(3)).toBe('2.000')
  expect(close(await ground(200, 400))).toEqual(close(between))
})

test('whoever zooms while the map still moves loses no step', async ({ context }) => {
  const page = await start(context)
  const nearer = await page.evaluate(async () => {
    await mapView.show({})
    const { view } = await mapView.engine()
    const before = view!.scale()
    for (let tap = 0; tap < 3; tap++) {
      // Each zoom comes while the former is still under way. Three doublings make 8; a step
      // reckoned from the scale reached so far, not from the one aimed at, would give less.
      await mapView.OMap.zoom(2)
      await new Promise((onTheWay) => setTimeout(onTheWay, 100))
    }
    await view!.drawn()
    return before / view!.scale()
  })
  expect(nearer).toBeCloseTo(8)
})

test('the map arrives also when the device sets its clock back on the way', async ({ context }) => {
  const page = await start(context)
  const [wanted, reached] = await page.evaluate(async () => {
    await mapView.show({})
    const { view } = await mapView.engine()
    const [x, y] = view!.center()
    // Not awaited, so that the clock can be changed in the middle of the move.
    view!.moveTo({ center: [x + 50, y] })
    await new Promise((onTheWay) => setTimeout(onTheWay, 100))
    const now = Date.now
    // Sets the clock ten minutes back. A move timed by `Date.now` would have to wait that long to
    // go on, and `drawn` with it.
    Date.now = () => now() - 600_000
    await view!.drawn()
    return [x + 50, view!.center()[0]]
  })
  expect(reached).toBeCloseTo(wanted)
})

test('the own position is seen in its true size, and the map goes along until somebody drags it', async ({
  context,
}) => {
  const stand = (longitude: number) => context.setGeolocation({ longitude, latitude: 39.9, accuracy: 40 })
  await stand(116.39)
  const page = await start(context)
  await page.evaluate(async () => {
    // Hides the parcel, so that any colour other than white comes from the position.
    await mapView.show({}, {}, { visible: false })
    await mapView.OMap.showOwnPosition(true)
  })
  /** The colour at the position, and whether there is any near the edge of the circle, inside and outside. */
  const around = async (longitude: number) => {
    const places = await page.evaluate(async (x) => {
      const { view } = await mapView.engine()
      // Web Mercator stretches lengths by 1/cos of the latitude, so at 39.9° a metre on the ground
      // is about 1.3 units of the map.
      const metre = 1 / Math.cos((39.9 * Math.PI) / 180)
      // Longitude in units of Web Mercator: half the world, 180°, is 20,037,508 units, so 116.39°
      // becomes about 12,956,475.
      const east = (x * 20037508.342789244) / 180
      // The circle has the accuracy of 40 m as its radius. At 38 m there has to be colour, at 42 m
      // none.
      return [0, 38, 42].map((away) => view!.toScreen([east + away * metre, 4_851_421.175]))
    }, longitude)
    const [dot, ...others] = await colorsAt(page, places)
    // The middle is compared by its exact colour, while for the rim it is enough to know whether
    // it is coloured at all.
    return [dot, ...others.map((color) => color !== white)]
  }
  const center = () => page.evaluate(async () => (await mapView.engine()).view!.center()[0])
  const fresh = ['26 115 232', true, false]
  const old = ['107 114 128', true, false]
  // Nobody is asked on opening.
  expect(await around(116.39)).toEqual([white, false, false])

  await context.grantPermissions(['geolocation'])
  await page.evaluate(() => mapView.OMap.moveToCurrent())
  await expect.poll(() => around(116.39)).toEqual(fresh)
  await stand(116.392)
  // The device moved and nobody touched the map, so the centre has to follow to longitude 116.392.
  await expect.poll(center).toBeCloseTo(12_956_698.17, 1)
  await stroke(page, [
    { x: 200, y: 400 },
    { x: 240, y: 500 },
  ])
  // Lets the map come to rest after the drag; the centre noted next must be its last one.
  await page.waitForTimeout(600)
  const dragged = await center()
  await stand(116.391)
  // Waiting until the new position is painted makes the next check worth something: the map has
  // heard of the move and still did not follow.
  await expect.poll(() => around(116.391)).toEqual(fresh)
  expect(await center()).toBe(dragged)
  await page.evaluate(() => mapView.OMap.showOwnPosition(false))
  // Switching it off keeps the last known position in sight, but in grey.
  expect(await around(116.391)).toEqual(old)
})

test('whoever has no finger on the map moves it with the keyboard', async ({ context }) => {
  const page = await start(context)
  const { width, height } = page.viewportSize()!
  const first = await page.evaluate(async () => (await mapView.engine()).view!.center())
  /** Where the first middle of the map lies now, from the middle of the screen. */
  const away = () =>
    page.evaluate(
      async ([center, middle]) => {
        const { view } = await mapView.engine()
        const { x, y } = view!.toScreen(center)
        // `Math.trunc` can give -0, which `toEqual` tells apart from 0. Adding 0 makes it a plain
        // 0.
        return [Math.trunc(x - middle.x) + 0, Math.trunc(y - middle.y) + 0, Math.round(view!.scale())]
      },
      [first, { x: width / 2, y: height / 2 }] as const,
    )
  // An arrow key moves the map by a quarter of the screen's width, upwards too.
  const step = Math.trunc(width / 4)
  // Brings the focus onto the map, without which the keys would not reach it.
  await page.keyboard.press('Tab')
  await page.keyboard.press('ArrowRight')
  // The map looks further east, so its first middle moves to the left. After the upward key it
  // lies below the middle as well.
  await expect.poll(away).toEqual([-step, 0, 2000])
  await page.keyboard.press('ArrowUp')
  await expect.poll(away).toEqual([-step, step, 2000])
  await page.keyboard.press('+')
  await expect.poll(async () => (await away())[2]).toBe(1000)
  await page.keyboard.press('-')
  await expect.poll(async () => (await away())[2]).toBe(2000)
})

test('callouts stand on their places, answer taps and keys, and let the map be dragged', async ({
  context,
}) => {
  const page = await start(context)
  await page.evaluate(async () => {
    await mapView.show({})
    const { view } = await mapView.engine()
    const [x, y] = view!.center()
    // Places are given in pixels to the right of the centre: Pump and Well stand 10 apart, Gate
    // far from both.
    const at = (title: string, right: number) => ({
      title,
      place: [x + right * view!.pixel(), y] as [number, number],
      // Writes into the page's title, which then shows which callouts answered, and in which
      // order.
      press() {
        document.title += ` ${title}`
      },
    })
    document.title = 'Pressed'
    view!.setCallouts('found', [at('Pump', 0), at('Well', 10), at('Gate', 150)])
  })
  const sign = (name: string) => page.getByRole('button', { name })
  const place = (name: string) => sign(name).boundingBox()
  await sign('Pump').click()
  // What stands behind another one has its turn.
  await sign('Pump').press('Enter')
  await sign('Gate').press('Enter')
  await expect(page).toHaveTitle('Pressed Pump Well Gate')
  // Pump and Well are so close that they share one button. Its first press answered for Pump and
  // the second for Well, which therefore has no button of its own.
  await expect(sign('Well')).toHaveCount(0)

  const before = (await place('Gate'))!
  const [x, y] = [before.x + 10, before.y + 10]
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x - 100, y + 40, { steps: 5 })
  await page.mouse.up()
  // The pointer goes 100 pixels to the left. Asking for more than 80 leaves some room for the
  // start of a drag, before the map follows.
  await expect.poll(async () => before.x - (await place('Gate'))!.x).toBeGreaterThan(80)
  // A drag that begins on a callout must not count as pressing it.
  await expect(page).toHaveTitle('Pressed Pump Well Gate')
})

test('from far the map has the ink of all objects, also where it leaves most of them out', async ({
  context,
}) => {
  const page = await openScript(context, 'farViews.ts')
  await page.evaluate(() => farViews.open())
  // The share by which the ink may be off, for each kind of object. Streets and winding roads are
  // allowed the most.
  const most: [kind: Kind, share: number][] = [
    ['even points', 0.05],
    ['clustered points', 0.05],
    ['streets', 0.15],
    ['winding roads', 0.15],
    ['parcels', 0.1],
    ['houses', 0.05],
  ]
  for (const [kind, share] of most) {
    await page.evaluate((which) => farViews.fill(which, 30_000), kind)
    for (const look of [{}, { ratio: 2 }, { ratio: 2, line: 0.2 }, { ratio: 2, isThemed: true }]) {
      const view = [kind, 1_000_000, look] as const
      const { missing, surplus } = await page.evaluate((terms) => farViews.astray(...terms), view)
      // `surplus` can be negative, so its size counts. The larger of the two has to stay below the
      // share, and the message names the kind and look that failed.
      expect(Math.max(missing, Math.abs(surplus)), JSON.stringify(view)).toBeLessThan(share)
    }
  }
})
