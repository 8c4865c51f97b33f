/*
 * Touches on a 3D scene are checked against places known in degrees and metres. A place is turned
 * into a pixel by the page, tapped there, and what the scene tells its listeners is collected and
 * compared. The steps of the first test share one page and one open scene, so their order counts:
 * the mark set on the roof of Birch is looked for again when the box cuts. The second test builds
 * a scene from tiles and reads the attributes they carry.
 */
import { expect, type Page, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import type { ScenePage } from './pages/scene'
import type { Fingers } from './pages/sceneTouch'

declare const scene: ScenePage
declare const fingers: Fingers

type Place = readonly [x: number, y: number, z: number]

/** Half up the towers of the quarter. */
const [ash, birch, cedar]: Place[] = [
  [10.00325, 50.005, 58],
  [10.00525, 50.005, 70],
  [10.00725, 50.005, 80],
]
const roof: Place = [10.00525, 50.0052, 93]

async function tap(page: Page, place: Place): Promise<void> {
  // The pixel is asked for at each tap and not kept, so it fits the view of that moment.
  const pixel = await page.evaluate((at) => fingers.pixelOf(at), place)
  await page.touchscreen.tap(...pixel)
}

/** What the scene tells of a touch. */
async function touch(page: Page, place: Place): Promise<unknown> {
  await tap(page, place)
  const told = await page.evaluate(() => fingers.told())
  // Exactly one answer is allowed. A step that leaves something untold behind would make the next
  // touch fail here, which is why the steps read what they have caused before they end.
  expect(told).toHaveLength(1)
  return told[0]
}

test('in a scene fingers touch objects, measure, mark and cut', async ({ context }) => {
  const page = await openScript(context, 'sceneTouch.ts')
  await page.evaluate(async () => {
    await scene.open()
    await scene.make()
    await fingers.open('Quarter')
    await fingers.OScene.addAttributeListener(fingers)
    await fingers.OScene.addCircleFlyListen(fingers)
  })

  await test.step('an object tells its attributes', async () => {
    expect(await touch(page, ash)).toMatchObject({ name: 'Ash', height: 20 })
    expect(await touch(page, cedar)).toMatchObject({ name: 'Cedar', height: 60 })
  })

  await test.step('a long press asks for a flight round the place', async () => {
    await page.mouse.move(...(await page.evaluate((at) => fingers.pixelOf(at), [10.005, 50.004, 40])))
    await page.mouse.down()
    // The button is still down while this waits, so the answer must come from the holding and not
    // from the release.
    await expect.poll(() => page.evaluate(() => fingers.told())).toEqual(['circle'])
    await page.mouse.up()
    await page.evaluate(() => fingers.OScene.clearCirclePoint())
  })

  await test.step('lengths and areas follow the slope', async () => {
    // The heights follow the slope: from 50.004 to 50.0065 are 0.0025 degrees, which at 10,000
    // metres to a degree raise the ground by 25, from 40 to 65.
    const corners: Place[] = [
      [10.0035, 50.004, 40],
      [10.007, 50.004, 40],
      [10.007, 50.0065, 65],
    ]
    /** Metres of a degree there, and how much the ground rises on one to the north. */
    const [across, up, rise] = [71_690, 111_229, 10_000]
    const measured = async (kind: 'setMeasureLineAnalyst' | 'setMeasureSquareAnalyst') => {
      await page.evaluate(async (kind) => {
        await fingers.OScene.checkoutListener('startMeasure')
        await fingers.OScene[kind](fingers)
      }, kind)
      const points: { x: number; y: number; length: number; totalArea: number }[] = []
      // The corners are touched one after another, as each answer has to belong to its own touch.
      // The last one carries the whole length or area.
      for (const corner of corners) points.push((await touch(page, corner)) as (typeof points)[number])
      return points
    }
    const line = await measured('setMeasureLineAnalyst')
    // Both legs are taken from the places the scene has told, not from the corners asked for, so a
    // tap that lands a fraction of a pixel beside them doesn't spoil the comparison.
    const [east, north] = [1, 2].map((n) => [line[n]!.x - line[n - 1]!.x, line[n]!.y - line[n - 1]!.y])
    const long = ([x, y]: number[]) => Math.hypot(x! * across, y! * up, y! * rise)
    // The first leg is 0.0035 degrees to the east, about 250.9 metres. The second is 278.1 to the
    // north and 25 up, about 279.2 along the slope. Of the sum, some 530 metres, the result may
    // differ by less than 0.05 percent.
    expect(line[2]!.length / (long(east!) + long(north!))).toBeCloseTo(1, 3)

    // The callback is built inside the page, because a function can't be handed over as an
    // argument. The point travels as JSON text, which is also how the call takes it.
    const unmarked = await page.evaluate(
      (point) => fingers.unmarked(() => fingers.OScene.displayDistanceOrArea([point])),
      JSON.stringify(line[0]),
    )
    expect(unmarked).toBe(0)
    // A single point makes no line, so zeros are told. Reading them here also clears the way for
    // the next measurement.
    expect(await page.evaluate(() => fingers.told())).toEqual([{ x: 0, y: 0, z: 0, length: 0 }])

    const [a, b, c] = await measured('setMeasureSquareAnalyst')
    // Half the cross product of two sides, in square degrees. It is positive because the corners
    // run counterclockwise, here about 0.0035 * 0.0025 / 2.
    const plane = ((b!.x - a!.x) * (c!.y - a!.y) - (c!.x - a!.x) * (b!.y - a!.y)) / 2
    // The ground rises to the north alone, so just that side is stretched, from 111,229 to about
    // 111,678 metres a degree. The triangle comes to roughly 35,027 square metres.
    const area = plane * across * Math.hypot(up, rise)
    expect(c!.totalArea / area).toBeCloseTo(1, 3)
    await page.evaluate(() => fingers.OScene.closeAnalysis())
  })

  await test.step('marks stand where a finger put them, also when the scene is opened again', async () => {
    await page.evaluate(async () => {
      await fingers.OScene.checkoutListener('startLabelOperate')
      await fingers.OScene.startDrawFavorite('POI')
    })
    await tap(page, roof)
    // Asks for the session each time, so that after the scene is opened again the marks come from
    // the new document and not from the closed one.
    const marks = () => page.evaluate(async () => (await fingers.sceneSession()).document!.marks)
    await expect.poll(marks).toHaveLength(1)
    await page.evaluate(async () => {
      // Saving has to come before closing, since the marks are read from the scene as it is opened
      // afresh.
      await fingers.OScene.save()
      await fingers.OScene.closeWorkspace()
      await fingers.open('Quarter')
    })
    const [{ text, positions }] = (await marks()) as [Awaited<ReturnType<typeof marks>>[number]]
    expect(text).toBe('POI')
    const [x, y, z] = roof
    // Four decimals allow 0.00005 degrees, which is about 5.6 metres to the north, and the height
    // may be off by less than half a metre.
    expect(positions).toEqual([[expect.closeTo(x, 4), expect.closeTo(y, 4), expect.closeTo(z, 0)]])
  })

  await test.step('a box keeps what is inside, or what is outside, of the chosen layers', async () => {
    const [left, bottom] = await page.evaluate((at) => fingers.pixelOf(at), [10.005, 50.005, 48])
    const [right, top] = await page.evaluate((at) => fingers.pixelOf(at), [10.0055, 50.005, 94])
    // Pixels count downwards, so taking 10 from the top edge makes the box higher. From west to
    // east it spans 10.005 to 10.0055, which holds Birch at 10.00525 but neither Ash nor Cedar.
    const corners = { startX: left, startY: bottom, endX: right, endY: top - 10 }
    const box = await page.evaluate(
      (corners) => fingers.OScene.clipByBox({ ...corners, clipInner: true, layers: [] }),
      corners,
    )
    const [x, y] = await page.evaluate((at) => fingers.pixelOf(at), roof)
    // Looks 12 pixels above the point where the mark stands.
    const pin = [x, y - 12]
    const seen = async (more: Partial<typeof box>) => {
      await page.evaluate(
        async (box) => {
          await fingers.OScene.clipByBox(box)
          // The taps wait until the scene is still, otherwise they could meet the towers as they
          // were before the cut.
          await fingers.still()
        },
        { ...box, ...more },
      )
      for (const place of [ash, birch, cedar]) await tap(page, place)
      const told = await page.evaluate(() => fingers.told())
      const isMarked = await page.evaluate((at) => fingers.isMarked(at), pin)
      return [...(told as { name: string }[]).map(({ name }) => name), isMarked]
    }
    const chosen = (name: string) => [{ name, selected: true }]
    // With no layers named, the box cuts all of them, and Birch stays with the mark on its roof.
    expect(await seen({})).toEqual(['Birch', true])
    // Turned round, the box takes Birch away, and the mark goes too, although just the towers were
    // chosen.
    expect(await seen({ clipInner: false, layers: chosen('Towers') })).toEqual(['Ash', 'Cedar', false])
    // When only the ground is cut, the towers outside the box remain and all three answer.
    expect(await seen({ layers: chosen('Ground') })).toEqual(['Ash', 'Birch', 'Cedar', true])
    await page.evaluate(() => fingers.OScene.clipSenceClear())
  })
})

test('models and tiles tell what their own tables say', async ({ context }) => {
  const page = await openScript(context, 'sceneTouch.ts')
  const [x, y, z] = [10.00525, 50.003, 60]
  await page.evaluate(
    async ([x, y, z]) => {
      await scene.open()
      // The layers are made first and kept in the page, where the function given to make() can
      // still reach them.
      const layers = await fingers.platesAt(x!, y!, z!)
      await scene.make('Plates', () => layers)
      await fingers.open('Plates')
      await fingers.OScene.addAttributeListener(fingers)
    },
    [x, y, z],
  )
  // 30 metres to the east or west, in degrees: about 0.00042. The two taps thus land 60 metres
  // apart, on plates with different loads.
  const away = 30 / 71_690
  expect(await touch(page, [x + away, y, z + 60])).toEqual({ load: 30 })
  expect(await touch(page, [x - away, y, z])).toEqual({ load: 12.5 })
})
