/*
 * Drives the layer list of a map in a browser: rows are changed by menu, switch or long press, and
 * their texts are read back, partly after the map was saved and opened again. The tests make a map
 * before they open the list, because layers() reads only what the page shows. Since the page
 * catches up in its own time, the lists are mostly compared through expect.poll. slowMarks and
 * noteShifts run inside the page instead: one delays the storing of marks, the other counts jumps
 * of a row in window.shifts, which the test fetches.
 */
import type { App } from './fixtures/app'
import { expect, type SiteMap, test } from './fixtures/siteMap'

/** The rows of a section, as they are called and in their order. */
async function layers(app: App, section: string | RegExp = /My Layers/): Promise<string[]> {
  const rows = app.page.getByRole('region', { name: section }).getByRole('listitem')
  return (await rows.allInnerTexts()).map((name) => name.trim())
}

/**
 * Without exact, a name that merely contains this one would match as well.
 */
const eye = (app: App, layer: string) =>
  app.page.getByRole('switch', { name: `Visible ${layer}`, exact: true })

/** Does something by the menu of a layer. */
async function choose(app: App, layer: string, entry: string): Promise<void> {
  await app.tap(`Menu ${layer}`)
  await app.tap(entry)
}

async function move(app: App, layer: string, ...ways: string[]): Promise<void> {
  // Holding the press for 700 ms makes it a long press, which opens the menu with the ways to
  // move. That menu takes several taps in a row, so all the ways go through one opening.
  await app.control(layer).click({ delay: 700 })
  for (const way of ways) await app.tap(way)
}

/**
 * Leaves the layer list open again, so that callers can compare rows straight away. Reopening
 * comes only after the success message; before it the map might not be written yet.
 */
async function saveAndReopen(app: App, map: SiteMap): Promise<void> {
  await map.return()
  await map.back()
  await app.tap('Save')
  await app.says('Saved Successfully')
  await map.reopen()
  await app.tap('Layer')
}

test('order, eyes, names and states of the layers are kept with the map @both', async ({ app, map }) => {
  await map.make()
  await app.tap('Layer')
  // Each matcher called on this object polls the rows afresh, so one object serves for all the
  // checks of order below.
  const order = expect.poll(() => layers(app))
  await order.toEqual(['Wells', 'Tracks', 'Blocks'])

  await move(app, 'Blocks', 'Top')
  await order.toEqual(['Blocks', 'Wells', 'Tracks'])
  await move(app, 'Blocks', 'Bottom')
  await order.toEqual(['Wells', 'Tracks', 'Blocks'])
  // The menu stays open for one step after another, and nothing crosses into the other sections.
  await move(app, 'Wells', 'Move Up', 'Move Down', 'Move Down', 'Move Down', 'Move Up', 'Cancel')
  // Wells starts first, so Move Up changes nothing. Two steps down bring it to the end, the third
  // has no effect there, and the last step up puts it between Tracks and Blocks.
  await order.toEqual(['Tracks', 'Wells', 'Blocks'])

  await app.press(eye(app, 'Wells'))
  await expect(eye(app, 'Wells')).not.toBeChecked()
  await choose(app, 'Tracks', 'Optional')
  await expect(app.control('Not Optional')).toBeVisible()
  await map.backKey()
  await choose(app, 'Tracks', 'Rename')
  // The name is typed with a space before it and an ideographic space behind. trim() in layers()
  // strips both kinds, so the rows compare as plain 'Paths'.
  await app.field().fill(' Paths\u3000')
  await app.tap('Confirm')
  await expect(app.page.getByRole('textbox')).toHaveCount(0)
  await order.toEqual(['Paths', 'Wells', 'Blocks'])

  await saveAndReopen(app, map)
  await order.toEqual(['Paths', 'Wells', 'Blocks'])
  await expect(eye(app, 'Wells')).not.toBeChecked()
  await app.tap('Menu Paths')
  await expect(app.control('Not Optional')).toBeVisible()
})

const tile = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==',
  'base64',
)

test('layers leave the map alone, and its base map makes room for another', async ({ app, map, context }) => {
  await map.make()
  await app.tap('Layer')
  await choose(app, 'My Marks', 'Full Extent')
  await app.says('No data')
  await app.tap('Layer')
  await app.settled()
  // Measured while the list is still open and at rest, since the message is compared with the
  // place where the row was.
  const row = (await app.control('My Marks').last().boundingBox())!
  await choose(app, 'My Marks', 'Set as Current Layer')
  const message = app.page.getByText('The current layer is')
  const top = async () => (await message.boundingBox())?.y
  // It leaves in sight what it speaks of.
  await expect.poll(top, { intervals: [100] }).toBeGreaterThan(row.y + row.height)
  const names = expect.poll(async () => [await layers(app), await layers(app, 'My Basemap')])
  await choose(app, 'Tracks', 'Remove')
  await names.toEqual([['Wells', 'Blocks'], ['OpenStreetMap']])
  await choose(app, 'OpenStreetMap', 'Remove')
  await names.toEqual([['Wells', 'Blocks'], ['No base map']])
  await choose(app, 'No base map', 'Remove')
  await app.says('Empty base map, please change first')
  await names.toEqual([['Wells', 'Blocks'], ['No base map']])

  await choose(app, 'No base map', 'Switch Basemap')
  await app.tap('BingMap')
  await app.says('No source is set for this map')
  await app.tap('OpenStreetMap')
  await app.says('Network Request Failed')
  // Until here the tiles couldn't be fetched and the switch failed. Now each request gets the same
  // picture, and the CORS header lets the page read it from a foreign origin.
  await context.route(/openstreetmap/, (route) =>
    route.fulfill({ contentType: 'image/png', body: tile, headers: { 'access-control-allow-origin': '*' } }),
  )
  await app.tap('OpenStreetMap')
  const switched = [['Wells', 'Blocks'], ['OpenStreetMap']]
  await names.toEqual(switched)
  await saveAndReopen(app, map)
  await names.toEqual(switched)

  // What was seen of it is still there in the field.
  await context.route(/openstreetmap/, (route) => route.abort())
  // Playwright asks the route added last first, so requests now fail although the answering route
  // is still registered. The switch can therefore succeed only with tiles kept from before.
  await choose(app, 'OpenStreetMap', 'Remove')
  await choose(app, 'No base map', 'Switch Basemap')
  await app.tap('OpenStreetMap')
  await names.toEqual(switched)

  for (const layer of ['Wells', 'Blocks']) await choose(app, layer, 'Remove')
  await expect(app.page.getByRole('region', { name: /My Layers/ })).toContainText('Map › Add')
})

/** A device that takes its time to store the user's marks. */
function slowMarks() {
  const post = Worker.prototype.postMessage as (message: { method?: string; args?: unknown[] }) => void
  Worker.prototype.postMessage = function (this: Worker, ...call: [{ method?: string; args?: unknown[] }]) {
    const [{ method = '', args = [] }] = call
    // Only calls that create data whose first argument names a Label_ path are held back.
    // Everything else passes at once and may overtake them.
    const isSlow = method.startsWith('createDatas') && String(args[0]).includes('Label_')
    if (isSlow) setTimeout(() => post.apply(this, call), 1500)
    else post.apply(this, call)
  }
}

/** Counts how often the row of a layer moves while a finger could meet it. */
function noteShifts(layer: string) {
  // Height of the row in the previous frame, or undefined if it couldn't be touched then. That way
  // its first appearance isn't counted as a shift.
  let last: number | undefined
  const seen = Object.assign(window, { shifts: 0 })
  const look = () => {
    const rows = [...document.querySelectorAll('[role=listitem]')]
    const row = rows.find(({ textContent }) => textContent?.includes(layer))
    const { x = 0, y = 0, width = 0, height = 0 } = row?.getBoundingClientRect() ?? {}
    // The row is in reach if its middle is really what lies on top there. A row that is covered,
    // outside the window or absent doesn't count.
    const isInReach = row?.contains(document.elementFromPoint(x + width / 2, y + height / 2))
    if (isInReach && last !== undefined && last !== y) seen.shifts++
    last = isInReach ? y : undefined
    requestAnimationFrame(look)
  }
  look()
}

test('no layer moves under a finger when marks arrive', async ({ app, map, context }) => {
  await context.addInitScript(slowMarks)
  await map.make()
  // Counting starts before the list is opened, so the frames in which it appears are watched too.
  await app.page.evaluate(noteShifts, 'Wells')
  const shifts = () => app.page.evaluate(() => (window as unknown as { shifts: number }).shifts)
  await app.tap('Layer')
  await expect.poll(() => layers(app, 'My Marks')).toHaveLength(1)
  await expect(app.control('Wells')).toBeVisible()
  expect(await shifts()).toBe(0)

  await app.tap('Add My Marks')
  await app.field().fill('Trees')
  await app.tap('Confirm')
  await expect.poll(() => layers(app, 'My Marks')).toHaveLength(2)
  await expect(app.page.getByRole('textbox')).toHaveCount(0)
  await app.settled()
  expect(await shifts()).toBe(0)
})

test('whoever has no room for more marks hears it, and can try again', async ({ app, map, context }) => {
  await map.make()
  await app.tap('Layer')
  await app.tap('Add My Marks')
  await app.field().fill('Trees')
  const device = await context.newCDPSession(app.page)
  const { origin } = new URL(app.page.url())
  // With a quota of one byte, storing the new marks has to fail. The override goes through the
  // DevTools protocol, which Playwright offers only for Chromium.
  await device.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
  await app.tap('Confirm')
  await app.says(/Create failed\s.*no room left/)
  await expect(app.field()).toHaveValue('Trees')
})
