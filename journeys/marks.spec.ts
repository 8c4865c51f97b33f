/*
 * Draws marks on a map by hand and checks what ends up in the user's label dataset. Between them
 * the tests cover styles and deletion, a line interrupted by a restart, and a new map that can't
 * be replaced for lack of room. The screen is used to wait for a tool to open or close, and the
 * stored objects are the final proof. Those are read straight from the file, so a mark that is
 * merely visible doesn't pass.
 */
import { agree } from './fixtures/home'
import { expect, test } from './fixtures/land'
import { drawnSteps } from './fixtures/underWay'

const file = 'Label/Label_Customer#.pqb'
const dataset = 'Default_Tagging'

test('marks of every kind keep their own style until they are deleted', async ({ app, map, viewport }) => {
  await map.make('Map View', 'MAP_EDIT', viewport!)
  // Whoever has looked at a layer doesn't want their marks in it.
  await app.tap('Layer')
  // With this layer chosen, the marks still have to land in the default dataset that is read at
  // the end.
  await app.press(app.page.getByRole('button', { name: /^Trees/ }).and(app.inReach))
  await map.return()
  await app.tap('Mark')
  await expect(app.page.getByText('Mark › My Marks')).toBeVisible()
  await app.tap('Create Point')
  await map.tapAt([0.002, 0.014])
  // Commit stores the mark but leaves the tool open; Cancel puts the tool away so that the next
  // one can be chosen.
  await map.use('Commit')
  await map.use('Cancel')
  await app.tap('Free Region')
  await expect(app.control('Commit')).toBeInViewport()
  // Around a tree.
  await map.drag([0.01, 0.003], [0.01, 0.007], [0.013, 0.007], [0.013, 0.003], [0.01, 0.003])
  await map.use('Commit')
  await map.use('Cancel')
  await app.tap('Create Text')
  await map.tapAt([0.002, 0.008])
  await app.field().fill('Well 3')
  await app.tap('Confirm')
  await expect(app.control('Cancel')).toBeVisible()
  await expect(app.control('Zoom in')).toHaveCount(0)
  await map.use('Cancel')

  await app.tap('Edit Object')
  // Just right of and below the place where the text was set, which hits the text while it is
  // still level.
  await map.tapAt([0.0025, 0.0077])
  await app.tap('Styles Edit')
  await app.tap('Color')
  await app.tap('#FF0000')
  await map.use('Menu')
  await app.tap('Font')
  await app.tap('Bold')
  await map.use('Menu')
  await app.tap('Rotation')
  // The slider takes a share of its length: 45 of 360 is 0.125, and 45 is the angle expected in
  // the store.
  await map.slide(45 / 360)
  await map.use('Commit')
  // The slider has to be gone before the next tap, which is meant for the region on the map.
  await expect(app.page.getByRole('slider')).toHaveCount(0)
  await map.tapAt([0.0122, 0.0048])
  await app.tap('Styles Edit')
  await map.use('Menu')
  await app.tap('Foreground')
  await app.tap('None')
  await map.use('Commit')
  await expect(app.control('Commit')).toHaveCount(0)

  const point = { geometry: { coordinates: [expect.closeTo(0.002), expect.closeTo(0.014)] } }
  // 0.003 by 0.004 degrees.
  const region = { style: { fill: { color: null } }, size: expect.closeTo(147_709, 0) }
  const text = { text: 'Well 3', style: { text: { color: '#FF0000', bold: true, angle: 45 } } }
  // The marks come in the order they were made, and an array must match in length too, so a stray
  // fourth mark would fail here.
  expect(await map.stored(file, dataset)).toMatchObject([point, region, text])

  // Opening the program anew makes sure the deletion works on marks read from storage.
  await app.open()
  await map.open()
  await app.tap('Mark')
  await app.tap('Edit Object')
  // The text now slants by 45 degrees, so the tap goes 0.0005 degrees right of and above its
  // anchor.
  await map.tapAt([0.0025, 0.0085])
  await map.use('Delete')
  await expect(app.control('Styles Edit')).toHaveCount(0)
  expect(await map.stored(file, dataset)).toMatchObject([point, region])
})

test('a line that is being drawn is only dropped when the user says so @both', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Map View', 'MAP_EDIT', viewport!)
  await app.tap('Mark')
  await app.tap('Dot Line')
  await map.tapAt([0, 0.014], [0.004, 0.014], [0.008, 0.008])
  // All three taps have to be recorded before the restart, or there would be less to continue
  // with.
  await drawnSteps(app, 'Edits', 3)
  await app.restart()
  await map.open()
  await app.picture('unfinished mark')
  await app.tap('Continue drawing')
  await expect(app.control('Commit')).toBeInViewport()
  await app.picture('mark goes on')
  // Takes back the third point, so the line that is saved has one stretch left, from 0 to 0.004
  // degrees.
  await map.use('Undo')
  await map.backKey()
  await app.tap('Save')
  await expect(app.control('Mark')).toBeInViewport()

  await app.tap('Mark')
  await app.tap('Free Line')
  // Once the menu is gone the drag reaches the map and draws.
  await expect(app.control('Free Line')).toHaveCount(0)
  await map.drag([0, 0.006], [0.008, 0.006])
  await map.backKey()
  await app.tap("Don't Save")
  await expect(app.control('Mark')).toBeInViewport()
  const lines = await map.stored(file, dataset)
  // 0.004 degrees along the equator are about 445.28 m. A single entry also proves that the free
  // line was dropped.
  expect(lines).toMatchObject([{ size: expect.closeTo(445.28, 1) }])
})

test('a new map with nothing but marks stays while the device has no room for another one, and is asked about', async ({
  app,
  map,
  context,
}) => {
  await app.open()
  await agree(app)
  await map.open()
  await app.tap('Start')
  await app.tap('New Map')
  await app.field().fill('Harbour')
  await app.tap('Confirm')
  await app.says('Created Successfully')
  await app.tap('Mark')
  await app.tap('Free Line')
  await expect(app.control('Free Line')).toHaveCount(0)
  await map.drag([0, 0.006], [0.008, 0.006])
  await map.use('Commit')
  await map.use('Cancel')
  await expect(app.control('Free Line')).toBeVisible()
  await map.backKey()

  const device = await context.newCDPSession(app.page)
  const { origin } = new URL(app.page.url())
  // Squeezed after the mark is committed, so storing the mark succeeds and making the next map
  // fails.
  await device.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
  await app.tap('Start')
  await app.tap('New Map')
  await app.tap("Don't Save")
  await app.field().fill('Quay')
  await app.tap('Confirm')
  await app.says(/Create failed\s.*no room left/)
  // Without a size the override is lifted, which the save at the end depends on.
  await device.send('Storage.overrideQuotaForOrigin', { origin })
  // The first step back closes the name field, the second returns to the map.
  await map.backKey()
  await expect(app.page.getByRole('textbox')).toHaveCount(0)
  await map.backKey()
  await expect(app.control('Mark')).toBeInViewport()

  await map.back()
  // The question names Harbour: the failed attempt has neither replaced the map nor made it forget
  // its unsaved changes.
  await expect(app.page.getByText(/save your changes\?\s.*Harbour/)).toBeVisible()
  await app.tap('Save')
  await app.says('Saved Successfully')
  expect(await app.files.list('Quorvi/User/Customer/Data/Map')).toContain('Harbour.xml')
})
