/*
 * Draws prepared layers through a script page, without the app's screens, and compares colours at
 * places given from the middle of the screen. A test opens the page with start, puts layers on the
 * map with show, and then reads colours with seen or asks with touched what lies at a place.
 * Layers are named from top to bottom, while hits come back from bottom to top. The last test
 * compares whole screenshots instead, after a reload and in a second browser context.
 */
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { colorsAt } from './fixtures/colorsAt'
import { openScript } from './fixtures/openScript'
import type { LookPage, Wanted } from './pages/mapLook'

declare const look: LookPage

type Settings = Parameters<LookPage['show']>[1]

async function start(context: BrowserContext): Promise<Page> {
  const page = await openScript(context, 'mapLook.tsx')
  await page.evaluate(() => look.open())
  return page
}

/**
 * The three values travel as one tuple, because page.evaluate hands over a single argument; they
 * are spread again in the page.
 */
const show = (page: Page, layers: Wanted[], settings: Settings = {}, angle = 0) =>
  page.evaluate((view) => look.show(...view), [layers, settings, angle] as const)

/** What a finger finds at a place of the map, layer by layer from the bottom to the top. */
const touched = (page: Page, place: number[]) =>
  page.evaluate(async (at) => {
    const { view } = await look.engine()
    return [...(await view!.hitsAt(at, 0)).values()]
  }, place)

/** Colours at places counted from the middle of the screen, to the right and upwards. */
async function seen(page: Page, ...places: [x: number, y: number][]): Promise<string[]> {
  // Screen pixels count downwards from the top left corner, so the height is turned round. On a
  // screen 400 by 800, [50, 120] is read at pixel (250, 280).
  const { width, height } = page.viewportSize()!
  const colors = await colorsAt(
    page,
    places.map(([x, y]) => ({ x: width / 2 + x, y: height / 2 - y })),
  )
  // Rounding of half a colour is the browser's business.
  return colors.map((color) => color.replaceAll('128', '127'))
}

/**
 * The last one is the grey that red objects turn into in the third colour mode.
 */
const [red, blue, black, white, grey] = ['255 0 0', '0 0 255', '0 0 0', '255 255 255', '76 76 76']
/**
 * Places where each kind of object is met, as steps to the right and upwards from the middle.
 */
const [line, fill, border, mark]: [number, number][] = [
  [0, -80],
  [0, 120],
  [50, 120],
  [0, 0],
]

test('colour modes and adjustments reach what they are meant for', async ({ context }) => {
  const page = await start(context)
  const layers = ['Marks', 'Lines', 'Regions', 'Heights', 'Photo']
  // A row's index is the colour mode. Its first colour holds for line, fill, border and mark
  // alike; the other five belong to the places 195 pixels below the middle, from x = -180 to x =
  // 125.
  const modes: [objects: string, ground: string, low: string, high: string, red: string, black: string][] = [
    [red, white, black, white, red, black],
    [black, white, black, white, black, black],
    [grey, white, black, white, grey, black],
    [white, black, white, black, white, white],
    [red, black, white, black, red, white],
  ]
  for (const [colorMode, [objects, ...others]] of modes.entries()) {
    await show(page, layers, { colorMode: colorMode as 0 })
    const colors = await seen(
      page,
      ...[line, fill, border, mark],
      ...([-180, -125, -75, 75, 125].map((x) => [x, -195]) as [number, number][]),
    )
    expect(colors, `mode ${colorMode}`).toEqual([objects, objects, objects, objects, ...others])
  }

  // What each value makes of pure red. The same -100 gives black or a middle grey, depending on
  // which property it is set for.
  const adjustments: [value: number, color: string][] = [
    [-100, black],
    [100, '0 255 255'],
    [-100, '127 127 127'],
  ]
  for (let code = 1; code <= 12; code++) {
    // Codes run in threes, one group each for line, fill, border and mark. Code 8 gives 7 % 3 = 1,
    // so the value is 100, and floor(7 / 3) = 2, so the border alone changes to 0 255 255 and the
    // other three stay red.
    const [value, changed] = adjustments[(code - 1) % 3]
    await show(page, layers, { fixedColors: { [code]: value } })
    const expected = [red, red, red, red]
    expected[Math.floor((code - 1) / 3)] = changed
    expect(await seen(page, line, fill, border, mark), `adjustment ${code}`).toEqual(expected)
  }
})

test('pictures hide as much as they say, and classified ones have the colours of their classes', async ({
  context,
}) => {
  const page = await start(context)
  // Over white, half of red gives 255 127 127, and a fifth of blue gives 204 204 255, as 255 * 0.8
  // = 204. A fully opaque colour comes out unchanged.
  for (const [name, colors] of [
    ['Bands', [red, blue]],
    ['Cover', [red, black]],
    ['Glass', ['255 127 127', '204 204 255']],
    ['Tints', ['127 127 255', red]],
  ] as const) {
    await show(page, [name])
    expect(await seen(page, [75, -195], [125, -195]), name).toEqual(colors)
  }
})

test('layers cover each other in their order, and groups hand on what they say', async ({ context }) => {
  const page = await start(context)
  // The first layer named lies on top, while isCovered is listed from the bottom up: with Ponds
  // above Regions, the lower hit is the covered one. A group that is invisible or outside its
  // scale gives no hit at all, which leaves one entry.
  const cases: [Wanted[], string, isCovered: boolean[]][] = [
    [['Ponds', 'Regions'], blue, [true, false]],
    [['Regions', 'Ponds'], red, [true, false]],
    [[{ layers: ['Regions'], opacity: 0.5 }], '255 127 127', [false]],
    [[{ layers: ['Regions'], minScale: 1000 }, 'Ponds'], blue, [false]],
    [[{ layers: ['Regions'], visible: false }, 'Ponds'], blue, [false]],
  ]
  for (const [layers, color, covered] of cases) {
    await show(page, layers)
    expect(await seen(page, fill), JSON.stringify(layers)).toEqual([color])
    expect((await touched(page, fill)).map(({ isCovered }) => isCovered)).toEqual(covered)
  }
})

test('a layer looks the same with thousands of objects, and names lie above what would cover them', async ({
  context,
}) => {
  const page = await start(context)
  for (const name of ['Marks', 'Crowd']) {
    // Half of red over white is 255 127 127, for the crowded layer just as for the small one.
    await show(page, [{ layers: [name], opacity: 0.5 }])
    expect(await seen(page, mark), name).toEqual(['255 127 127'])
  }
  for (const name of ['Regions', 'Plots']) {
    await show(page, [name])
    // The border's outer edge must fall between 56 and 59 pixels in both layers, which pins its
    // width to a few pixels.
    expect(await seen(page, [56, 120], [59, 120]), `border of ${name}`).toEqual([red, white])
  }
  // A grid of 40 columns and 20 rows, 2 pixels apart, covering x from -40 to 38 and y from 95 to
  // 133. One blue point among the 800 is enough to show that a name lies above the red region.
  const places = Array.from({ length: 800 }, (_, n): [number, number] => [
    -40 + 2 * (n % 40),
    95 + 2 * Math.floor(n / 40),
  ])
  await show(page, ['Regions', 'Names'])
  expect(await seen(page, ...places)).toContain(blue)
})

test('a line across 180° goes the short way, and is seen from both sides', async ({ context }) => {
  const page = await start(context)
  await show(page, ['Strait'])
  // At the opening position the line must not be seen; a line drawn the long way round would pass
  // through here.
  expect(await seen(page, line)).toEqual([white])
  for (const side of [1, -1]) {
    await page.evaluate(async (x) => {
      const { view } = await look.engine()
      view!.moveTo({ center: [x, 0] })
      // The number is half the width of the Web Mercator world in metres, so both signs put the
      // 180° meridian in the middle. The line must reach 90 pixels to either side of it and end
      // before 120 on the right.
      await view!.drawn()
    }, side * 20037508.342789244)
    expect(await seen(page, [-90, -80], line, [90, -80], [120, -80]), `${side}`).toEqual([
      red,
      red,
      red,
      white,
    ])
  }
})

test('a picture is made lighter, and a cancel gives it back as it was', async ({ context }) => {
  const page = await start(context)
  await show(page, ['Photo'])
  const drawn = () => page.evaluate(async () => (await look.engine()).view!.drawn())
  // The style is fetched before the two changes and handed back to the test, which later sets it
  // as a whole to undo both.
  const before = await page.evaluate(async () => {
    const style = await look.OCartography.getLayerStyle('Photo@Look')
    await look.OCartography.setGridBrightness(100, 'Photo@Look')
    await look.OCartography.setGridOpaqueRate(50, 'Photo@Look')
    return style
  })
  await drawn()
  // This fits black raised to about 127 by the brightness and then mixed half and half with white:
  // (127 + 255) / 2 = 191.
  expect(await seen(page, [125, -195])).toEqual(['191 191 191'])
  await page.evaluate((style) => look.OCartography.setLayerStyle('Photo@Look', style), before)
  await drawn()
  expect(await seen(page, [125, -195])).toEqual([black])
})

test('the colours of a region run into each other in four ways', async ({ context }) => {
  const page = await start(context)
  // Expected at the centre of the region, 25 to the right, 25 up, and 25 to the left and down.
  // Linear follows x alone: 25 of 50 to the right is three quarters of the way, 191. Radial
  // follows the distance: 25 / 70.7 gives 90, and the diagonal 35.4 / 70.7 gives 127. Square
  // follows the larger of the two offsets, 25 / 50, so all three give 127.
  const cases: ['Linear' | 'Radial' | 'Square' | 'None', string[]][] = [
    ['Linear', ['255 127 127', '255 191 191', '255 127 127', '255 63 63']],
    ['Radial', ['255 0 0', '255 90 90', '255 90 90', '255 127 127']],
    ['Square', ['255 0 0', '255 127 127', '255 127 127', '255 127 127']],
    ['None', [red, red, red, red]],
  ]
  await show(page, ['Regions'])
  // The layer is shown once and each way replaces the one before. None comes last, so it also
  // shows that a gradient can be taken off again.
  for (const [way, expected] of cases) {
    await page.evaluate(async (kind) => {
      await look.OCartography[`setFill${kind}Gradient`]('Regions@Look')
      await (await look.engine()).view!.drawn()
    }, way)
    const colors = await seen(page, fill, [25, 120], [0, 145], [-25, 95])
    const shades = colors.map((color) => color.split(' ').map(Number))
    // Every channel may differ by less than 6, since gradients are not rounded alike everywhere.
    for (const [place, color] of expected.entries())
      for (const [part, value] of color.split(' ').map(Number).entries())
        expect(Math.abs(shades[place][part] - value), `${way} ${colors}`).toBeLessThan(6)
  }
})

test('texts keep clear of each other, and stay upright or turn with the map', async ({ context }) => {
  const page = await start(context)
  /** Which colours a text has between two corners. */
  const inks = async (left: number, top: number, right: number, bottom: number) => {
    // Samples every 3 pixels and keeps pure red and pure blue alone, in that fixed order, so
    // blended edge pixels do not count and the lists can be compared directly.
    const places: [number, number][] = []
    for (let x = left; x <= right; x += 3) for (let y = bottom; y <= top; y += 3) places.push([x, y])
    const colors = new Set(await seen(page, ...places))
    return [red, blue].filter((color) => colors.has(color))
  }
  // One strip lies to the right of the middle and the other below it: a text that stays upright
  // inks the first, one that turned by 90° the second.
  const right = () => inks(60, -2, 150, -40)
  const down = () => inks(-38, -60, -2, -150)
  const cases: [Settings, angle: number, right: string[], down: string[]][] = [
    [{ overlap: false }, 0, [red], []],
    [{ overlap: true }, 0, [red, blue], []],
    [{ fixedTextAngle: true }, 90, [red], []],
    [{ fixedTextAngle: false }, 90, [], [red]],
    [{ fixedTextAngle: false, fixedTextOrientation: true }, 180, [red], []],
  ]
  for (const [settings, angle, ...expected] of cases) {
    await show(page, ['Words'], settings, angle)
    expect([await right(), await down()], JSON.stringify([settings, angle])).toEqual(expected)
    // Overlap that is not set counts as off, so one text is left without room in each case but the
    // second.
    expect((await touched(page, [0, 0]))[0]?.withoutRoom).toHaveLength(settings?.overlap ? 0 : 1)
  }

  // Half a disc shows how a marker is turned.
  await page.evaluate(() => look.OMap.getSymbolGroups('point'))
  const halves = async (fixedMarkerAngle: boolean, angle: number) => {
    await show(page, [{ name: 'Marks', symbol: 129 }], { fixedMarkerAngle }, angle)
    return seen(page, [0, 12], [0, -12])
  }
  // The symbol may appear some time after the groups are asked for; two different colours above
  // and below the middle show that the half disc is there.
  await expect.poll(async () => new Set(await halves(true, 0)).size).toBe(2)
  const upright = await halves(true, 0)
  expect(await halves(true, 180)).toEqual(upright)
  // A marker that turns with the map has its halves swapped after 180°, while a fixed one keeps
  // them.
  expect(await halves(false, 180)).toEqual(upright.toReversed())
})

test('a map of all kinds of layers looks the same to the pixel after a reload and on another device', async ({
  context,
  browser,
}) => {
  const page = await start(context)
  const layers: Wanted[] = [
    'Words',
    { name: 'Marks', symbol: 129 },
    'Lines',
    { layers: ['Ponds', 'Regions'], opacity: 0.7 },
    'Heights',
    'Photo',
  ]
  // By the numbering tested above, code 5 acts on fills and code 10 on marks.
  const settings = { background: '#E8F0D8', fixedColors: { 5: 40, 10: 30 }, overlap: true }
  await page.evaluate(() => look.OMap.getSymbolGroups('point'))
  await show(page, layers, settings)
  const archive = await page.evaluate(async () => {
    await look.OMap.saveMapName('Look')
    const folder = '/Quorvi/User/Customer/Data/Temp/Look'
    await look.OMap.exportWorkspace(['Look'], `${folder}/Look.ovwu`)
    await look.files.zip([folder], '/Quorvi/Look.zip')
    // The bytes cross between page and test as a plain list of numbers and become a Uint8Array
    // again in the other tab.
    return [...(await look.files.read('/Quorvi/Look.zip'))]
  })
  const before = await page.screenshot()
  await page.close()

  // An empty list means that the map is already among the files of this context, so the import is
  // skipped and the saved map is opened straight away.
  const openMap = async (from: BrowserContext, bytes: number[]) => {
    const tab = await openScript(from, 'mapLook.tsx')
    await tab.evaluate(async (content) => {
      await look.showView()
      if (content.length) {
        await look.files.write('/Quorvi/Look.zip', new Uint8Array(content))
        await look.files.unzip('/Quorvi/Look.zip', '/Quorvi/Import')
        // The archive was made from the folder Look, so unpacking puts that folder below Import.
        await look.OMap.importWorkspaceInfo({ server: '/Quorvi/Import/Look/Look.ovwu', type: 9 })
      }
      await look.OMap.openMap('Look')
      await (await look.engine()).view!.drawn()
    }, bytes)
    return tab
  }
  const again = await openMap(context, [])
  // Screenshots are taken until one equals the first byte for byte, which leaves time for symbols
  // and texts that are drawn late.
  await expect.poll(async () => before.equals(await again.screenshot())).toBe(true)
  // A new context shares no storage with the first, so the map can come from the archive alone.
  // The viewport must be the same size, or the pictures could not be equal.
  const other = await browser.newContext({ viewport: page.viewportSize(), hasTouch: true, isMobile: true })
  const there = await openMap(other, archive)
  await expect.poll(async () => before.equals(await there.screenshot())).toBe(true)
  await other.close()
})
