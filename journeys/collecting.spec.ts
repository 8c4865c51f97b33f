/*
 * These tests collect points, lines and regions on a map and compare them with what the device has
 * stored. Most let `map.make` prepare a map, choose a layer and a method, and draw by touch,
 * keyboard or position. `underWay` is awaited between the steps: 1 while an object is being drawn,
 * 0 once it has been submitted. `keptIn` reads the result and closes the application's page, so it
 * comes last in a test; `map.reopen` is for tests that go on afterwards.
 */
import type { App } from './fixtures/app'
import { colorsAt } from './fixtures/colorsAt'
import { openScript } from './fixtures/openScript'
import { expect, type SiteMap, test } from './fixtures/siteMap'
import { underWay, walkTo } from './fixtures/underWay'
import type { Kept } from './pages/kept'

/**
 * Only a type for the compiler. The object itself exists in the page that `keptIn` opens with
 * `kept.ts`, so it can be used solely inside `evaluate`.
 */
declare const kept: Kept

/** Ends the application at once and reads what the device has kept. */
async function keptIn(app: App, datasource: string) {
  // The page is closed without leaving any tool first, so only what was already stored can be
  // found. The new page belongs to the same context and therefore sees the same storage.
  await app.page.close()
  const page = await openScript(app.context, 'kept.ts')
  const objects = await page.evaluate((name) => kept.objectsIn(name), datasource)
  await page.close()
  return objects
}

/** By the button below the tool's own. What was submitted is stored before the map's own buttons come back. */
async function closeTool(app: App): Promise<void> {
  // `exact` and the toolbar keep this apart from other buttons whose name contains `Cancel`.
  await app.press(app.page.getByRole('toolbar').getByRole('button', { name: 'Cancel', exact: true }))
  await expect(app.control('Collect')).toBeInViewport()
}

test('a new survey: points by finger and by position are there after the application died', async ({
  app,
  map,
}) => {
  // Granted before the map is made, so no question about the position interrupts the test.
  await app.context.grantPermissions(['geolocation'])
  await app.context.setGeolocation({ longitude: 116.35, latitude: 39.9 })
  await map.make({ module: 'MAP_COLLECTION' }, 'Surveying')
  await app.tap('Start')
  await app.tap('New Map')
  await app.tap('Create with Symbols')
  // The proposed name gives way to what is typed at once.
  await expect(app.field()).toBeFocused()
  await app.page.keyboard.type('Survey1')
  await app.tap('Confirm')
  await expect(app.page.getByRole('textbox')).toHaveCount(0)
  await app.tap('Collect')
  await app.tap('Triangulation point')
  await map.hasTool('Submit')
  // This symbol is chosen and left without a single point. The saved map must show no trace of it,
  // which is checked at the end.
  await closeTool(app)
  await app.tap('Collect')
  await app.tap('GNSS control point')
  await map.hasTool('Submit')
  await map.touch()
  await underWay(app, 1)
  await app.tap('Submit')
  await underWay(app, 0)
  await map.touch(0, -100)
  await underWay(app, 1)
  await app.tap('Submit')
  await underWay(app, 0)
  await app.tap('Method')
  await app.tap('Collect Points by GPS')
  await app.tap('Add Points')
  await underWay(app, 1)
  // The position moves 0.001 degrees east, and the action passed to `walkTo` takes a point there.
  await walkTo(app, [116.351, 39.9], () => app.tap('Add Points'))
  await app.tap('Submit')
  // Two points by finger and two by position.
  await expect(app.page.getByText('Stored: 4')).toBeVisible()
  // The new object is seen through the mark of the own position.
  const red = '200 85 61'
  const { width, height } = app.page.viewportSize()!
  await expect.poll(() => colorsAt(app.page, [{ x: width / 2, y: height / 2 }])).toEqual([red])
  await closeTool(app)
  await app.tap('Add')
  await app.tap('Survey1_collection')
  await expect(app.control('GNSS control point')).toBeVisible()
  await app.press(app.page.getByRole('toolbar').getByRole('button', { name: 'Back', exact: true }))
  await closeTool(app)
  await app.tap('Start')
  await app.tap('Save Map')
  await app.says('Saved Successfully')
  await app.tap('Layer')
  await expect(app.control('GNSS control point')).toBeVisible()

  // Read before `keptIn`, which closes the application's page.
  const text = await app.files.text('Quorvi/User/Customer/Data/Map/Survey1.xml')
  // The set leaves each layer's name once, however often the file mentions it. A missing file or
  // no match gives an empty list, and the comparison fails.
  expect([...new Set(text?.match(/marker_\d+@\w+/g))]).toEqual(['marker_2@Survey1_collection'])
  const { marker_2: points } = await keptIn(app, 'Survey1_collection')
  const places = points?.map((each) => each.places as number[])
  // The second point was touched 100 pixels above the middle, so its latitude depends on the
  // scale: `closeTo` with 2 digits accepts less than 0.005 either way.
  expect(places).toEqual([
    [116.35, 39.9],
    [116.35, expect.closeTo(39.93, 2)],
    [116.35, 39.9],
    [116.351, 39.9],
  ])
})

test('a point is collected by keyboard alone, which never loses its place', async ({ app, map }) => {
  await map.make({ module: 'MAP_COLLECTION', withBaseMap: false }, 'Surveying')
  const { keyboard } = app.page
  await app.control('Collect').press('Enter')
  await app.control('GNSS control point').press('Enter')
  await map.hasTool('Submit')
  await keyboard.press('Tab')
  await expect(app.control('Undo')).toBeFocused()
  await app.page.getByRole('application', { name: 'Map' }).press('Enter')
  await underWay(app, 1)
  await app.control('Submit').press('Enter')
  await underWay(app, 0)
  // Closing the tool by keyboard returns the focus to the button that opened it, as closing the
  // menu does further down.
  await keyboard.press('Escape')
  await expect(app.control('Collect')).toBeFocused()

  await app.control('Layer').press('Enter')
  await app.control('Menu Wells').press('Enter')
  await expect(app.control('Remove')).toBeInViewport()
  await app.settled()
  // Round inside the menu, not to what it covers.
  await keyboard.press('Shift+Tab')
  await expect(app.control('Remove')).toBeFocused()
  // `Remove` is the last entry and `Visible` the first, so one step forward closes the circle.
  await keyboard.press('Tab')
  await expect(app.control('Visible')).toBeFocused()
  await keyboard.press('Escape')
  await expect(app.control('Menu Wells')).toBeFocused()
})

/** Begins a walk that becomes a line of the layer "Tracks". */
async function setOut(app: App, map: SiteMap): Promise<void> {
  await app.context.grantPermissions(['geolocation'])
  await app.context.setGeolocation({ longitude: 116.31, latitude: 39.9 })
  await map.make({ module: 'MAP_COLLECTION', withBaseMap: false }, 'Surveying')
  await app.tap('Layer')
  await app.tap('Menu Tracks')
  await app.tap('Collect on the current layer')
  await app.tap('Method')
  // The tool needs the room of the map's own buttons.
  await expect(app.control('Zoom in')).toHaveCount(0)
  await app.tap('Collect Line by GPS')
  await app.tap('Start')
}

test('a walk is recorded, and goes on with one tap after the application died @both', async ({
  app,
  map,
}) => {
  await setOut(app, map)
  // The first position has to be taken before the walk goes on, or the line would lack its
  // starting point.
  await underWay(app, 1)
  await walkTo(app, [116.311, 39.9])
  // A single digit for the seconds: the last position must be less than ten seconds old.
  await expect(app.page.getByText(/^Positions: \d+ · \d sec. ago · .*±/)).toBeVisible()
  await map.reopen('Surveying')
  await app.tap('Continue recording')
  await walkTo(app, [116.3112, 39.9])
  // A slip of the finger beside "Submit" takes nothing away.
  await app.press(app.control('Cancel').first())
  // Cancelling the question keeps the recording, so `Submit` still finds the whole line.
  await app.press(app.page.getByRole('dialog').getByRole('button', { name: 'Cancel' }))
  await app.tap('Submit')
  await underWay(app, 0)
  const { Tracks: tracks } = await keptIn(app, 'Site')
  // Five tracks belong to the prepared map, and the walk is the sixth. Its three places span the
  // restart: two from before it and one from after, in a single line.
  expect(tracks).toHaveLength(6)
  expect(tracks?.at(-1)?.places).toEqual([
    [116.31, 39.9],
    [116.311, 39.9],
    [116.3112, 39.9],
  ])
})

test('an iPhone that turns its screen off on the way says so at the first walk', async ({ app, map }) => {
  // Has to come before `setOut`, as an init script only affects pages loaded after it.
  // `standalone` is how Safari on an iPhone tells that a page was started from the home screen.
  await app.context.addInitScript(() => {
    Object.defineProperty(navigator, 'userAgent', { value: 'iPhone; CPU iPhone OS 17_5 like Mac OS X' })
    Object.defineProperty(navigator, 'standalone', { value: true })
  })
  await setOut(app, map)
  await expect(app.page.getByRole('dialog')).toContainText('“Auto-Lock”')
  await app.picture('dark screen')
  await app.tap('Close')
  await underWay(app, 1)
  await app.tap('Stop')
  await app.tap('Start')
  // The second recording takes a position first; an immediate look could find no dialog merely
  // because it hadn't appeared yet.
  await walkTo(app, [116.3102, 39.9])
  await expect(app.page.getByRole('dialog')).toHaveCount(0)
})

test('a template says what is collected, where it goes and what it gets @both', async ({ app, map }) => {
  await map.make({ module: 'MAP_COLLECTION', withBaseMap: false, forTemplates: true }, 'Surveying')
  await app.tap('Template')
  await app.tap('Torn')
  await app.says("The file is damaged, or it isn't what its ending says.")
  await app.tap('New')
  await app.tap('0100 NewFeature')
  await app.field('Element Name').fill('Oak')
  await app.tap('Datasources')
  await app.tap('Site')
  await app.tap('Datasets')
  await app.tap('Wells')
  // The ampersand must be escaped in the template's XML, yet reach the collected object as typed.
  await app.field('NAME').fill('oak & elm')
  // Arabic-Indic digits for 12, which are stored as `12`.
  await app.field('DEPTH').fill('١٢')
  await app.tap('Done')
  await app.tap('Add 0100 Oak')
  await app.tap('Create Chile Node')
  await app.tap('0100_0 NewFeature_0')
  await app.tap('Datasources')
  await app.tap('Site')
  await app.tap('Datasets')
  await app.tap('Sketch')
  await app.tap('Done')
  await app.tap('Complete')
  await app.field('Template Name').fill('TreeSurvey')
  await app.tap('Confirm')
  await app.tap('Oak')
  await map.hasTool('Submit')
  await map.touch(0, -100)
  await app.tap('Submit')
  await underWay(app, 0)
  // Nothing is drawn: the last one stays as it is.
  await app.tap('Submit')
  await map.touch(50, -100)
  // Waits until the point is on its way, since the next step ends the page and the point has to be
  // offered again after it.
  await underWay(app, 1)
  await map.reopen('Surveying')
  await app.tap('Continue drawing')
  await map.hasTool('Submit')
  await app.tap('Submit')
  await underWay(app, 0)
  await closeTool(app)
  await app.tap('Collect')
  await expect(app.control('Oak')).toBeVisible()
  await app.tap('NewFeature_0')
  await app.picture('shapes')
  await app.tap('Line')
  await map.hasTool('Submit')
  await map.touch(0, -100)
  await map.touch(50, -100)
  await app.tap('Submit')
  await underWay(app, 0)
  const data = 'Quorvi/User/Customer/Data'
  expect(await app.files.text(`${data}/Template/TreeSurvey.xml`)).toContain('value="oak &amp; elm"')
  expect(await app.files.text(`${data}/Map/Demo.exp`)).toContain('"Customer/Data/Template/TreeSurvey.xml"')

  const { Wells: wells, Sketch: sketch } = await keptIn(app, 'Site')
  // One object made of two places, from the two touches.
  expect(sketch?.map(({ places }) => places)).toEqual([[expect.any(Array), expect.any(Array)]])
  // The last three show that exactly two oaks were added after `W300`: one submitted directly and
  // one after the restart. The `Submit` with nothing drawn added none.
  const names = wells?.slice(-3).map(({ values }) => [values.NAME, values.DEPTH])
  expect(names).toEqual([
    ['W300', '300'],
    ['oak & elm', '12'],
    ['oak & elm', '12'],
  ])
})

test('lines and regions are collected by taps, strokes and positions', async ({ app, map }) => {
  await app.context.grantPermissions(['geolocation'])
  await map.make({ module: 'MAP_COLLECTION', withBaseMap: false }, 'Surveying')
  // Distances from the middle of the map, in pixels to the right and downwards; negative values of
  // the second lie above it.
  const corners = [
    [-100, -300],
    [60, -300],
    [60, -200],
  ] as const
  // `Undo` takes the third corner away and the first `Redo` brings it back. The second finds
  // nothing, so all three corners remain.
  const byTaps = async () => {
    for (const [right, down] of corners) await map.touch(right, down)
    await app.tap('Undo')
    await app.tap('Redo')
    await app.tap('Redo')
    await app.says('There is nothing to redo.')
  }
  const byStroke = async () => {
    const { width, height } = app.page.viewportSize()!
    const [[right, down], ...others] = corners
    await app.page.mouse.move(width / 2 + right, height / 2 + down)
    await app.page.mouse.down()
    // Eight moves for each side, as a finger would make them, though only the corners are expected
    // in the stored line.
    for (const [x, y] of others) await app.page.mouse.move(width / 2 + x, height / 2 + y, { steps: 8 })
    await app.page.mouse.up()
  }
  const byPositions = async () => {
    // Ten thousand pixels count as one degree, so (-100, -300) becomes 116.34, 39.87.
    for (const [right, down] of corners)
      await walkTo(app, [116.35 + right / 1e4, 39.9 + down / 1e4], () => app.tap('Add Points'))
  }
  // Each layer is drawn twice, first by taps and then by the method named here.
  const ways = [
    ['Tracks', 'Free Draw', byStroke],
    ['Blocks', 'Collect Points by GPS', byPositions],
  ] as const
  for (const [layer, method, collect] of ways) {
    await app.tap('Layer')
    await app.tap(`Menu ${layer}`)
    await app.tap('Collect on the current layer')
    await map.hasTool('Submit')
    await byTaps()
    // The side from (60, -200) to (0, -340) crosses the first one, at a height of -300 near 17.
    // Such a region is not accepted: `Correct it` returns to the drawing, and `Undo` removes the
    // fourth corner.
    if (layer === 'Blocks') {
      await map.touch(0, -340)
      await app.tap('Submit')
      await app.tap('Correct it')
      await app.tap('Undo')
    }
    await app.tap('Submit')
    await app.tap('Method')
    await app.tap(method)
    await map.hasTool('Submit')
    await collect()
    await app.tap('Submit')
    await closeTool(app)
  }
  const { Tracks: tracks = [], Blocks: blocks = [] } = await keptIn(app, 'Site')
  // The first five tracks and twelve blocks were there before; what follows was collected here, in
  // order.
  const [tapped, drawn] = tracks.slice(5)
  expect(tapped?.places).toHaveLength(3)
  // Equal places mean that the points between the corners of the stroke were dropped.
  expect(drawn?.places).toEqual(tapped?.places)
  // A region is a list of rings, and the first is its outline.
  const [region, walked] = blocks.slice(12).map(({ places }) => (places as number[][][])[0])
  expect(region?.slice(0, 3)).toEqual(tapped?.places)
  // The outline is closed by repeating its first place, hence four places for three corners. The
  // tapped region is compared by its first three for the same reason.
  expect(walked).toEqual([
    [expect.closeTo(116.34), expect.closeTo(39.87)],
    [expect.closeTo(116.356), expect.closeTo(39.87)],
    [expect.closeTo(116.356), expect.closeTo(39.88)],
    [expect.closeTo(116.34), expect.closeTo(39.87)],
  ])
})
