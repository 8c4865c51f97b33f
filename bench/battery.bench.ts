/*
 * Hands noteMinute three situations to measure over ten seconds each: a resting map, a map whose
 * long GPS track keeps growing, and a resting scene. Walking ten hours is replaced by starting a
 * real recording, closing the app, appending 18,000 positions to its file and letting the app
 * continue from there. placeAfter supplies both the appended positions and the later live ones, so
 * the track goes on without a jump.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import { expect } from '@playwright/test'
import { openScript } from '../journeys/fixtures/openScript'
import { test } from '../journeys/fixtures/siteMap'
import type { ScenePage } from '../journeys/pages/scene'
import { noteMinute } from './measure'

declare const scene: ScenePage

// As fine as the screens of tablets. Taking the application to the device is another matter.
test.use({ deviceScaleFactor: 2, serviceWorkers: 'block' })

/** Ten hours of positions, one every two seconds. */
const walked = 18_000
/** Ms that are measured of each. */
const rest = 10_000
const tracks = 'Quorvi/User/Customer/Data/Tracks'

/** Up and down a field, in ever nearer lines: where somebody is after so many positions. */
function placeAfter(count: number): [longitude: number, latitude: number] {
  // 300 positions make a row, and odd rows run backwards. Position 299 is at step 299 of row 0 and
  // position 300 at 300 of row 1, so the turn is one ordinary step. Position 450 is halfway back.
  // Fractions work too.
  const [row, step] = [Math.floor(count / 300), count % 300]
  return [116.34 + (row % 2 ? 300 - step : step) * 3e-5, 39.912 - row * 2e-4 + Math.sin(count / 7) * 2e-5]
}

/** Runs in the page. */
async function addToTrack([folders, text]: [string[], string]): Promise<void> {
  let folder = await navigator.storage.getDirectory()
  for (const name of folders) folder = await folder.getDirectoryHandle(name)
  for await (const track of folder.values()) {
    if (!(track instanceof FileSystemFileHandle)) continue
    // Without keepExistingData the writer would begin with an empty file and the start of the
    // recording would be lost. For the same reason the text is written at the present size, behind
    // what is there.
    const writer = await track.createWritable({ keepExistingData: true })
    await writer.write({ type: 'write', position: (await track.getFile()).size, data: text })
    await writer.close()
  }
}

test('a map at rest, and while a long track grows', async ({ app, map }) => {
  const { context } = app
  const goTo = ([longitude, latitude]: readonly number[]) =>
    context.setGeolocation({ longitude: longitude!, latitude: latitude! })
  await context.grantPermissions(['geolocation'])
  await goTo(placeAfter(0))
  await map.make({ module: 'MAP_COLLECTION', withBaseMap: false }, 'Surveying')
  await sleep(3000)
  await noteMinute(context, 'map at rest', () => sleep(rest))

  await app.tap('Layer')
  await app.tap('Menu Tracks@Site')
  await app.tap('Collect on the current layer')
  await app.tap('Method')
  await app.tap('Collect Line by GPS')
  await app.tap('Start')
  // The first position has to be recorded before the page closes, so that there is a track to
  // append to.
  await expect(app.page.getByText(/^Positions: 1 /)).toBeVisible()
  await app.page.close()
  const page = await openScript(context, 'kept.ts')
  // The last position was heard two seconds ago and the first ten hours ago: 2000 ms times 18,000.
  const heard = (n: number) => ({ time: Date.now() - 2000 * (walked - n), accuracy: 5 })
  const steps = Array.from({ length: walked }, (_, n) => ({ positions: [placeAfter(n)], heard: heard(n) }))
  // Each line brings its line break in front, which parts the first one from what the recording
  // wrote before.
  const lines = steps.map((step) => `\n${JSON.stringify(step)}`).join('')
  await page.evaluate(addToTrack, [tracks.split('/'), lines] as [string[], string])
  await page.close()

  let count = walked
  const walk = async () => {
    for (const end = performance.now() + rest; performance.now() < end; await sleep(1000)) {
      // Half a position a second keeps the pace of one every two seconds.
      count += 0.5
      await goTo(placeAfter(count))
    }
  }
  await goTo(placeAfter(count))
  await app.open()
  await map.open('Surveying')
  await app.tap('Continue recording')
  // The second view zooms in from the first, and the walk goes on where it stopped, as `count` is
  // not reset.
  for (const [view, steps] of Object.entries({ 'all in view': 0, 'near the ground': 6 })) {
    for (let step = 0; step < steps; step++) {
      await app.page.locator('.ol-viewport').first().locator('xpath=ancestor::*[@tabindex][1]').press('+')
      await sleep(500)
    }
    await sleep(2000)
    await noteMinute(context, `map with a track of 18,000 positions that grows, ${view}`, walk)
  }
})

test('a scene at rest', async ({ context }) => {
  const page = await openScript(context, 'scene.tsx')
  await page.evaluate(async () => {
    await scene.open()
    await scene.make()
    await scene.OScene.openScence('Quarter')
    await (await scene.sceneSession()).stage!.still()
  })
  // Leaves the work of opening the scene out of the measurement.
  await sleep(5000)
  await noteMinute(context, 'scene at rest', () => sleep(rest))
})
