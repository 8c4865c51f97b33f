/*
 * Takes marks drawn on one user's map to a second user by two ways, saved files and a chat
 * message, and checks that they look the same on arrival. Small helpers drive the screens; the one
 * long test strings them together and depends on their order. The colours at four fixed places of
 * the screen tie both ends together: the pattern read on the sender's map is expected again on the
 * receiver's.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { home } from '../host/home.mjs'
import type { App } from './fixtures/app'
import { befriend } from './fixtures/befriend'
import { colorsAt } from './fixtures/colorsAt'
import { back } from './fixtures/home'
import { begin, expect, register, test } from './fixtures/team'
import { testCamera } from './fixtures/testCamera'

/**
 * Finds photo buttons by a name that starts with a date and a digit of the time, such as
 * "2031-04-05 1", so the test needs no knowledge of when it runs.
 */
const photo = (app: App) => app.page.getByRole('button', { name: /^20\d\d-\d\d-\d\d \d/ }).and(app.inReach)

interface File {
  name: string
  content: Buffer
}

/**
 * Reads the four parts of one shapefile. They share the base name parcels, which is what makes
 * them belong together when they are imported in one go.
 */
const shapefile = (): Promise<File[]> =>
  Promise.all(
    ['shp', 'shx', 'dbf', 'prj'].map(async (ending) => {
      const name = `parcels.${ending}`
      return { name, content: await readFile(join(home, 'journeys/fixtures/data', name)) }
    }),
  )

async function bringIn(app: App, files: File[]): Promise<void> {
  await app.tap('Profile')
  await app.tap('Import')
  // The wait starts before the tap that opens the chooser; started afterwards, it could miss the
  // event and hang.
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('Add files')
  const given = files.map(({ name, content }) => ({ name, mimeType: '', buffer: content }))
  await (await chooser).setFiles(given)
  await app.tap('Import now')
}

async function openMap(app: App, tile: string): Promise<void> {
  await app.tap('Home')
  await app.tap(tile)
  // A sample is offered, and not wanted.
  await app.tap('Cancel')
  await expect(app.control('Zoom in')).toBeVisible()
}

/** Two marks a finger's width apart, what lies between them in their region, and what lies outside. */
const places = [
  { x: 58, y: 412 },
  { x: 68, y: 412 },
  { x: 78, y: 412 },
  { x: 30, y: 385 },
]
/**
 * The region's outline encloses the first three places and leaves out the fourth: x 58, 68 and 78
 * lie between 38 and 98, while 30 doesn't. Moving either list means checking the other.
 */
const corners = [
  { x: 38, y: 394 },
  { x: 98, y: 394 },
  { x: 98, y: 455 },
  { x: 38, y: 455 },
]

/** Which places look alike: each says the first one of its colour. */
async function pattern(app: App): Promise<number[]> {
  const colors = await colorsAt(app.page, places)
  // With marks at the first and third place, colours such as red, green, red, white give [0, 1, 0,
  // 3]. Comparing positions keeps the test free of exact colours.
  return colors.map((color) => colors.indexOf(color))
}

/** Draws marks, each by touching its places. */
async function draw(app: App, tool: string, ...marks: (typeof corners)[]): Promise<void> {
  await app.tap(tool)
  await expect(app.control('Commit')).toBeInViewport()
  for (const mark of marks) {
    // The screen has to be at rest before the next mark, as the taps go to bare coordinates and
    // don't wait for any control.
    await app.settled()
    for (const { x, y } of mark) {
      await app.page.touchscreen.tap(x, y)
      // A quicker finger has tapped twice.
      await app.page.waitForTimeout(350)
    }
    await app.tap('Commit')
  }
  // The tool stays chosen after a Commit, which lets several marks follow each other; Cancel puts
  // it away.
  await app.tap('Cancel')
}

/** A map of the parcels by their areas, with marks on it. */
async function makeMap(app: App): Promise<void> {
  for (const step of ['Start', 'New Map']) await app.tap(step)
  await app.field().fill('Parish')
  await app.tap('Confirm')
  await app.says('Created Successfully')
  for (const step of ['Add', 'Land', 'parcels', 'Commit', 'Turn on', 'Create']) await app.tap(step)
  await app.press(app.page.getByRole('button', { name: /^Unique Values/ }))
  for (const step of ['parcels', 'AREA']) await app.tap(step)
  await app.says('Created Successfully')
  await app.tap('Mark')
  await draw(app, 'Dot Region', corners)
  // Two marks of one place each. The place between them stays untouched, so that it shows the
  // region's own look.
  await draw(app, 'Create Point', [places[0]!], [places[2]!])
  await back(app)
}

async function share(app: App, target: string): Promise<void> {
  await app.tap('Menu: My Marks')
  await app.tap('Share Mark')
  await app.tap(target)
  await app.field('Please enter the data name').fill('Kerbs')
  await app.press(app.page.getByRole('dialog').getByRole('button', { name: 'Share' }))
}

test('marks over a theme go to a colleague with their map and photos, as files and by chat', async ({
  app,
  second,
}) => {
  const [ann, bo] = await Promise.all([register('Ann'), register('Bo')])
  await befriend(ann, bo)
  // Has to come before the pages are begun, because an init script acts only on documents loaded
  // after it was added.
  await app.context.addInitScript(testCamera)
  for (const { context } of [app, second]) {
    await context.grantPermissions(['geolocation'])
    await context.setGeolocation({ longitude: 9.0002, latitude: 49.6525, accuracy: 4 })
  }
  await Promise.all([begin(app, ann), begin(second, bo)])
  await bringIn(app, await shapefile())
  await app.field().fill('Land')
  await app.tap('Confirm')
  await app.says('Imported Successfully')
  await back(app)
  await openMap(app, 'Thematic Map')
  await makeMap(app)
  await app.tap('Tools')
  await app.tap('Camera')
  await app.tap('Take photo')
  await app.tap('Confirm')
  await expect(photo(app)).toBeVisible()
  // Polled, since the map may still be painting. The second place differs from the marks, and the
  // fourth from both.
  await expect.poll(() => pattern(app)).toEqual([0, 1, 0, 3])
  await app.picture('taken')
  await back(app)
  await app.tap('Save')
  for (const step of ['Profile', 'Map', 'Menu: Parish', 'Share Map', 'Local']) await app.tap(step)
  const map = await app.saved(() => app.tap('Save to device'))
  await back(app)
  await app.tap('Mark')
  await share(app, 'Local')
  await app.says('Exported Successfully')
  const marks = await app.saved(() => app.tap('Save to device'))

  await bringIn(second, [map, marks])
  await second.says('Imported Successfully')
  await second.picture('imported')
  await back(second)
  await second.tap('Mark')
  await expect(second.control('Kerbs')).toBeVisible()
  await second.picture('marks')
  await back(second)

  await share(app, 'Contacts')
  await app.control(bo.name).waitFor()
  await app.settled()
  // A box measured during a transition could be off, hence the wait for rest just before. The
  // contact's entry must be as wide as the screen.
  expect(await app.control(bo.name).boundingBox()).toMatchObject({ width: app.page.viewportSize()!.width })
  await app.tap(bo.name)
  await app.says('Send successfully')
  await app.picture('sent')
  await app.tap('Back')
  await expect(app.control('Menu: My Marks')).toBeVisible()
  await second.tap('Contacts')
  await second.tap(ann.name)
  // The same message is pressed twice, with a different outcome: the first time it is received,
  // the second time what was received is imported.
  for (const done of ['Receive successfully', 'Import success']) {
    await second.press(second.page.getByRole('button', { name: /^Kerbs\.zip, Mark/ }))
    await second.tap('Yes')
    await second.says(done)
  }
  await second.picture('received')
  await second.tap('Back')
  await openMap(second, 'Map View')
  for (const step of ['Start', 'Open Map', 'Parish']) await second.tap(step)
  await second.says('Switch Successfully')
  await expect.poll(() => pattern(second)).toEqual([0, 1, 0, 3])
  await second.picture('map')
  await second.press(photo(second).last())
  await expect(second.page.getByRole('button', { name: /jpg$/ }).and(second.inReach)).toBeVisible()
  await second.settled()
  await second.picture('photo')
})
