/*
 * Shows themes on a real map page and judges them by the colours at chosen places of the screen.
 * Places are counted from the middle of the screen, so the same numbers serve as map positions
 * when one pixel covers one unit and the map is centred on zero. The first test also touches the
 * places it has looked at, and the later ones move or zoom the map to see whether names and dots
 * keep to their ground.
 */
import { expect, type Page, test } from '@playwright/test'
import { colorsAt } from './fixtures/colorsAt'
import { openScript } from './fixtures/openScript'
import type { ThemeLookPage } from './pages/themeLook'

declare const themes: ThemeLookPage

/**
 * Taken from the second parameter of show, so the cases below stop compiling when the page's idea
 * of a theme changes.
 */
type Theme = Parameters<ThemeLookPage['show']>[1]

const [red, green, blue, white] = ['255 0 0', '0 128 0', '0 0 255', '255 255 255']
const two = { kind: 'distinct', colors: ['#FF0000', '#0000FF'] } as const

/** The colours at places counted from the middle of the screen, to the right and upwards. */
function seen(page: Page, places: [x: number, y: number][]): Promise<string[]> {
  // Screen coordinates grow downwards, hence the minus for y: on a screen of 400 by 800 the place
  // [45, 120] becomes x 245, y 280. A page without a fixed viewport has no size here and would
  // fail.
  const { width, height } = page.viewportSize()!
  return colorsAt(
    page,
    places.map(([x, y]) => ({ x: width / 2 + x, y: height / 2 - y })),
  )
}

test('each kind of theme says on the map what its values are, and is touched wherever it is drawn', async ({
  context,
}) => {
  const page = await openScript(context, 'themeLook.ts')
  await page.evaluate(() => themes.open())
  const text = await page.evaluate(() => themes.text)
  const label = { field: 'NAME', style: text, back: 'none', backColor: null } as const
  const item = (color: string) => ({ color, visible: true })
  // Shared by pies and columns. Growth by the square root gives a quarter of the people half the
  // size, as √(1/4) = 1/2: the upper pie is still red 45 to the right of its middle, the lower one
  // is red at 20 but already white at 45.
  const graph = {
    kind: 'graph',
    fields: ['MEN', 'WOMEN'],
    growth: 'squareRoot',
    size: 20,
    greatest: 400,
    scheme: two,
  } as const

  // Each case holds a name for the failure message, the theme, and places with the colour expected
  // there. A positive y lies on the first block, with a value of 400, a negative one on the
  // second; white stands for nothing drawn. With the break at 200, for instance, the first block
  // takes the second item and turns blue, while the second block turns red.
  const cases: [string, Theme, [x: number, y: number, color: string][]][] = [
    [
      'labels on a ground of their own',
      { kind: 'label', label: { ...label, back: 'diamond', backColor: '#008000' } },
      [
        [0, 120, '0 0 0'],
        [0, 150, green],
        [0, -120, '0 0 0'],
        [60, 150, white],
      ],
    ],
    [
      'labels by value',
      {
        ...{ kind: 'uniqueLabel', field: 'POP', label },
        classes: { scheme: two, items: [{ ...item('#0000FF'), value: 400 }] },
      },
      [
        [0, 120, blue],
        [0, -120, '0 0 0'],
      ],
    ],
    [
      'labels by range',
      {
        ...{ kind: 'rangeLabel', field: 'POP', label },
        classes: { scheme: two, mode: 0, breaks: [200], items: [item('#FF0000'), item('#0000FF')] },
      },
      [
        [0, 120, blue],
        [0, -120, red],
      ],
    ],
    [
      'pies: a quarter of the people, half as wide',
      { ...graph, form: 'pie' },
      [
        [45, 120, red],
        [-45, 120, blue],
        [20, -120, red],
        [-20, -120, blue],
        [45, -120, white],
      ],
    ],
    [
      'columns: a quarter of the people, half as high',
      { ...graph, form: 'bar', greatest: 200 },
      [
        [-15, 210, red],
        [15, 210, blue],
        [-15, -80, red],
        [-15, -30, white],
      ],
    ],
    [
      'symbols that grow with the people',
      {
        ...{ kind: 'graduatedSymbol', field: 'POP', base: 400, growth: 'constant', size: 40 },
        ...{ symbol: 0, color: '#000000' },
      },
      [
        [50, 120, '38 38 38'],
        [10, -120, '38 38 38'],
        [25, -120, white],
      ],
    ],
  ]
  for (const [name, theme, places] of cases) {
    // The theme is handed over as an argument because the callback runs in the browser and cannot
    // see this loop's variables.
    await page.evaluate((each) => themes.show('Blocks', each), theme)
    const colors = await seen(
      page,
      places.map(([x, y]) => [x, y]),
    )
    expect(colors, name).toEqual(places.map(([, , color]) => color))
    // White places are left out of the touching, since nothing is drawn there that could answer.
    const drawn = places.filter(([, , color]) => color !== white)
    const touched = await page.evaluate(
      (on) => themes.touched([...on, [99, 10]]),
      drawn.map(([x, y]) => [x, y]),
    )
    expect(touched, name).toEqual([...drawn.map(([, y]) => [y > 0 ? 1 : 2]), []])
  }
})

test('a region whose middle is off the screen keeps its name where it is seen', async ({ context }) => {
  const page = await openScript(context, 'themeLook.ts')
  await page.evaluate(() => themes.open())
  const style = { ...(await page.evaluate(() => themes.text)), size: 4 }
  const label = { field: 'NAME', style, back: 'none', backColor: null } as const
  // Centring the map on x 200 pushes the block out to the left, so its name is looked for at -127,
  // on the left of the screen.
  await page.evaluate((theme) => themes.show('Blocks', theme, { center: [200, 120] }), {
    kind: 'label',
    label,
  } as const)
  expect(await seen(page, [[-127, 0]])).toEqual(['0 0 0'])
  // A finger moves the map by less than was drawn beyond its edges.
  await page.evaluate(() => themes.moveTo([180, 120]))
  expect(await seen(page, [[-117, 0]])).toEqual(['0 0 0'])
})

test('dots lie where they lay when the map is moved and zoomed', async ({ context }) => {
  const page = await openScript(context, 'themeLook.ts')
  await page.evaluate(() => themes.open())
  // A CSS pixel is 25.4 / 96 mm wide, so this factor makes one pixel cover the given number of
  // millimetres: a metre at 1000, half a metre at 500.
  const show = (center: number[], scale: number) =>
    page.evaluate(([place, theme]) => themes.show('Blocks', theme, place), [
      { center, scale: (96 / 25.4) * scale },
      { kind: 'dotDensity', field: 'POP', value: 4, size: 4, symbol: 0, color: '#FF0000' },
    ] as const)
  // A lattice of 40 by 40 places, 5 apart, over the upper block: x runs from -98 to 97 and y from
  // 22 to 217.
  const grid = Array.from({ length: 1600 }, (_, n): [number, number] => [
    5 * (n % 40) - 98,
    5 * Math.floor(n / 40) + 22,
  ])
  await show([0, 0], 1000)
  // A place with red all around lies near the middle of a dot.
  const around = [0, 4, -4].flatMap((x) => [0, 4, -4].map((y) => [x, y] as const))
  // Nine samples for each lattice place, up to 2.8 pixels away in x and y. They stay in lattice
  // order, so those of place n are found from index 9 × n on.
  const colors = await seen(
    page,
    grid.flatMap(([x, y]) => around.map(([dx, dy]): [number, number] => [x + dx * 0.7, y + dy * 0.7])),
  )
  const dots = grid.filter((_, n) => colors.slice(9 * n, 9 * n + 9).every((color) => color === red))
  // With too few dots the share worked out at the end would say little.
  expect(dots.length).toBeGreaterThan(20)
  await show([20, 120], 500)
  // Zooming doubles distances from the new centre, so only places less than 70 from x 20 are
  // taken, which end up within 140 of the middle of the screen.
  const near = dots.filter(([x]) => Math.abs(x - 20) < 70)
  const later = await seen(
    page,
    near.map(([x, y]) => [2 * (x - 20), 2 * (y - 120)]),
  )
  // Where dots overlapped, the place between them is free now. Others scattered anew would hit a quarter.
  expect(later.filter((color) => color === red).length).toBeGreaterThan(0.6 * near.length)
})

test('a heat map counts every point, also where many fall on one', async ({ context }) => {
  const page = await openScript(context, 'themeLook.ts')
  await page.evaluate(() => themes.open())
  const scheme = { kind: 'ordered', colors: ['#0000FF', '#FF0000'] } as const
  const heat = { kind: 'heat', radius: 40, blur: 1, weight: 0.1, scheme } as const
  await page.evaluate((theme) => themes.show('Points', theme), heat)
  // Turns each colour into its three channels, so index 0 is red and index 2 is blue.
  const [crowd, single, far] = (
    await seen(page, [
      [0, 120],
      [0, -120],
      [100, 0],
    ])
  ).map((color) => color.split(' ').map(Number))
  // A single point stays at the blue end of the scheme, so red at the upper place can only come
  // from points that add up. Beyond the reach of any point the map must stay quite white, not take
  // the scheme's lowest colour.
  expect(crowd![0]).toBeGreaterThan(240)
  expect(crowd![2]).toBeLessThan(50)
  expect(single![2]).toBeGreaterThan(240)
  expect(far).toEqual([255, 255, 255])
})
