/*
 * Drives the map with touches and positions, then reads the stored geometry back to see what they
 * did. Each test opens the script page through openField, works on the fingers object inside it,
 * and later opens a second page in the same context to prove that the result was kept. Between
 * them, drag and tap turn map coordinates into touches, and stored returns the geometry from the
 * dataset rather than from the screen.
 */
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import type { Fingers } from './pages/fingers'

declare const fingers: Fingers

const wgs84 = { name: 'WGS 84', code: 4326, definition: '+proj=longlat +datum=WGS84 +no_defs' }

async function openField(context: BrowserContext): Promise<Page> {
  const page = await openScript(context, 'fingers.ts')
  await page.evaluate(() => fingers.openField())
  return page
}

/** One finger goes from place to place on the map, a little further with every step. */
async function drag(page: Page, places: number[][], steps = 8): Promise<void> {
  const points = await page.evaluate((all) => fingers.onScreen(all), places)
  // Playwright's touchscreen offers a tap but no movement, so the drag is sent through the
  // browser's debugging protocol.
  const touches = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    touches.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', points[0])
  for (let leg = 1; leg < points.length; leg++)
    for (let step = 1; step <= steps; step++) {
      const [a, b] = [points[leg - 1], points[leg]]
      // The part of the leg that is done: with 30 steps, step 15 gives 0.5, and the last gives 1,
      // which lands exactly on the place.
      const share = step / steps
      await touch('touchMove', { x: a.x + (b.x - a.x) * share, y: a.y + (b.y - a.y) * share })
    }
  await touch('touchEnd')
  await touches.detach()
}

async function tap(page: Page, place: number[]): Promise<void> {
  const [{ x, y }] = await page.evaluate((all) => fingers.onScreen(all), [place])
  await page.touchscreen.tap(x, y)
}

/** The positions of every stored object of a dataset, in the order of their ids. */
const stored = (page: Page, dataset: string) =>
  page.evaluate(async (name) => {
    const { data, path } = await fingers.engine()
    const ref = { path: path('Field')!, dataset: name }
    // One page of ten rows, enough for these tests; a dataset with more objects would come back
    // cut short.
    const { rows } = await data.records(ref, { page: 0, size: 10 })
    const features = await data.features(
      ref,
      rows.map(([id]) => Number(id)),
    )
    return features.map(({ geometry }) => geometry?.coordinates)
  }, dataset)

test('a corner of a parcel with 5,000 follows the finger, and what is cut stays cut', async ({ context }) => {
  const page = await openField(context)
  await page.evaluate(async (crs) => {
    const session = await fingers.engine()
    const path = session.path('Field')!
    await session.data.createDataset(path, { name: 'Parcels', type: fingers.DatasetType.REGION, crs })
    // A circle of radius 0.01 around 0, 0. Corner 1250 is a quarter of the way round, at 0, 0.01,
    // which is where the drag below takes hold.
    const corners = Array.from({ length: 5000 }, (_, n) => {
      const angle = (n / 5000) * 2 * Math.PI
      return [0.01 * Math.cos(angle), 0.01 * Math.sin(angle)]
    })
    // A polygon's ring has to end where it began, so the first corner is repeated.
    const geometry = { type: 'Polygon' as const, coordinates: [[...corners, corners[0]]] }
    await session.data.append({ path, dataset: 'Parcels' }, [{ geometry, values: {} }])
    await fingers.OMap.addLayers(['Parcels'], 'Field')
    await fingers.OMap.setAction(fingers.Action.SELECT)
  }, wgs84)
  await tap(page, [0.002, 0.002])
  const selected = () => page.evaluate(() => fingers.OMap.getSelectionAttributeByLayer('Parcels@Field', 0, 1))
  await expect.poll(selected).toMatchObject({ total: 1 })

  await page.evaluate(() => fingers.OMap.setAction(fingers.Action.VERTEXEDIT))
  // Started but not awaited, so that the frames are measured while the finger moves: two legs of
  // 30 steps each.
  const frames = page.evaluate(() => fingers.usualFrame(60))
  await drag(
    page,
    [
      [0, 0.01],
      [0, 0.012],
      [0, 0.0104],
    ],
    30,
  )
  expect(await frames).toBeLessThan(100)
  await page.evaluate(() => fingers.OMap.setAction(fingers.Action.SPLIT_BY_LINE))
  // Both ends lie outside the circle, so the line crosses the whole parcel at x = 0.005.
  await drag(page, [
    [0.005, 0.0125],
    [0.005, -0.0125],
  ])
  // The moved corner and the cut count as one step each.
  await expect.poll(() => page.evaluate(() => fingers.OMap.getMapHistoryCount())).toBe(2)
  // Until submit the dataset still holds the one undivided parcel; the changes are in the map's
  // history so far.
  expect(await stored(page, 'Parcels')).toHaveLength(1)
  expect(await page.evaluate(() => fingers.OMap.submit())).toBe(true)
  await page.close()

  const later = await openField(context)
  const [large, small] = (await stored(later, 'Parcels')) as number[][][][]
  // The finger went up to 0.012 and came back, so the corner must be where it was let go and not
  // at the furthest point.
  expect(Math.max(...large[0].map(([, y]) => y))).toBeCloseTo(0.0104, 5)
  // The smaller piece lies to the right of the cut, so its lowest x is the cut itself.
  expect(Math.min(...small[0].map(([x]) => x))).toBeCloseTo(0.005, 5)
})

test('a walk goes on after the page has died', async ({ context }) => {
  await context.grantPermissions(['geolocation'])
  const walkTo = (longitude: number, latitude: number) => context.setGeolocation({ longitude, latitude })
  const step = (page: Page) => page.evaluate(() => fingers.OCollector.addGPSPoint())
  const page = await openField(context)
  await page.evaluate(async () => {
    const target = { datasourceName: 'Field', datasetName: 'Paths', datasetType: fingers.DatasetType.LINE }
    await fingers.OCollector.setDataset(target)
    await fingers.OCollector.initCollect(fingers.OVCollectorType.LINE_GPS_PATH)
  })
  for (const x of [0, 0.001, 0.002]) {
    // The position has to be set before the step, which adds a point from wherever the device is
    // then.
    await walkTo(x, 0)
    await step(page)
  }
  const crash = page.waitForEvent('crash')
  // This navigation kills the page and can't end normally, so it isn't awaited and its error is
  // swallowed; the crash event tells when it is over.
  page.goto('chrome://crash').catch(() => {})
  await crash
  await page.close()

  const later = await openField(context)
  const [track] = await later.evaluate(() => fingers.OCollector.getUnfinishedTracks())
  expect(track).toMatchObject({ dataset: 'Paths', count: 3 })
  // Resuming returns the layer to collect into. Its path and the track's own mode then set up the
  // collector again, in the same order as at the start.
  const layer = await later.evaluate((id) => fingers.OCollector.resumeTrack(id), track.id)
  await later.evaluate(
    async ([layerPath, mode]) => {
      await fingers.OCollector.setDataset({ layerPath })
      await fingers.OCollector.initCollect(mode)
    },
    [layer.path, track.mode] as const,
  )
  await walkTo(0.002, 0.0002)
  await step(later)
  expect(await later.evaluate(() => fingers.OCollector.submit())).toBe(true)
  // Three points from before the crash and one from after it, joined in a single line without a
  // gap or a repeated point.
  expect(await stored(later, 'Paths')).toEqual([
    [
      [0, 0],
      [0.001, 0],
      [0.002, 0],
      [0.002, 0.0002],
    ],
  ])
  // Submitting also ends the track, so it isn't offered for resuming again.
  expect(await later.evaluate(() => fingers.OCollector.getUnfinishedTracks())).toEqual([])
})
