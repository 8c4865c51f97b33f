/*
 * Drives route planning and connectivity analysis through the phone's interface and judges a
 * planned way by the colours drawn on the map. `at` turns metres of the network into screen
 * positions, `place` switches a tool on and touches such positions, and `way` runs the analysis
 * and samples the sides of the square. The long test is one chain: its steps share the network
 * 'ways' and the stations still on the map, so a step depends on those before it. The second test
 * starts without a network and builds one from a road layer.
 */
import type { App } from './fixtures/app'
import { openTable } from './fixtures/attributeTable'
import { colorsAt } from './fixtures/colorsAt'
import { expect, test } from './fixtures/mapScreen'

/** Places of the network, in metres, where a phone shows them beside the tool. */
const at = (x: number, y: number) => ({ x: 60.5 + 2.69 * x, y: 443 - 2.69 * y })
/**
 * Screen y grows downwards, so the northing is subtracted. The square's corners land at (60.5,
 * 443) for a, (329.5, 443) for b and (329.5, 174) for c; apart lies below the south side at (195,
 * 604.4), off the square.
 */
const [a, b, c, apart] = [at(0, 0), at(100, 0), at(100, 100), at(50, -60)]

async function place(app: App, mode: string, ...points: { x: number; y: number }[]) {
  await app.tap(mode)
  // A touch means whatever the active mode makes of it, so the button has to report itself pressed
  // before the first point is touched.
  await expect(app.control(mode)).toHaveAttribute('aria-pressed', 'true')
  for (const { x, y } of points) {
    await app.settled()
    await app.page.touchscreen.tap(x, y)
  }
}

/** Which sides of the square the way takes: south, east and west. */
async function way(app: App): Promise<boolean[]> {
  await app.tap('Analyze')
  await app.settled()
  // Takes one spot on each of three sides, 30 metres from a corner, so that a corner shared by two
  // sides can't be mistaken for either. On the south side, at(30, 0) is (141.2, 443) and the pixel
  // read is (142.7, 444.5).
  const colors = await colorsAt(
    app.page,
    [at(30, 0), at(100, 30), at(0, 30)].map(({ x, y }) => ({ x: x + 1.5, y: y + 1.5 })),
  )
  // Anything but pure white counts as the way, so a side that isn't taken must be white at its
  // sampled spot.
  return colors.map((color) => color !== '255 255 255')
}

test('ways are planned on a network: around barriers, in the best order, and told where there is none', async ({
  app,
  map,
}) => {
  await map.start({ tile: 'Data Processing', module: 'MAP_ANALYST', make: 'makeSquare' })
  await app.tap('Layer')
  await app.tap('Menu Roads')
  await app.tap('Rename')
  await app.field().fill('Streets')
  await app.tap('Confirm')
  await map.return()
  await app.tap('Analysis')
  await app.tap('Optimal Path')
  await app.picture('networks')
  await app.tap('empty')
  // The renamed layer is an unsaved change, so opening a network asks about it first. This time
  // the change is declined, and further down it is saved.
  await app.tap("Don't Save")
  await app.says('Failed to load module')
  await app.tap('Back')
  // Beside the table, the map itself.
  await map.touch(0, -200)
  await app.tap('Layer')
  // A network that fails to load must leave the open map as it was, including the new name that
  // wasn't saved.
  await expect(app.control('Streets')).toBeVisible()
  await map.return()
  await app.tap('Analysis')
  await app.tap('Optimal Path')
  await app.tap('ways')
  await app.tap('Save')
  await map.hasTool('Add Stations')

  await place(app, 'Add Stations', a, c)
  expect(await way(app)).toEqual([true, true, false])
  await app.picture('path')
  // b is the corner where the south and east sides meet, so blocking it closes both at once and
  // leaves only the way by the west.
  await place(app, 'Add Barrier Nodes', b)
  expect(await way(app)).toEqual([false, false, true])
  await app.picture('around')
  await app.tap('Undo')
  // The stations aren't placed again, so this also shows that Undo took back the barrier alone.
  expect(await way(app)).toEqual([true, true, false])
  await place(app, 'Add Stations', apart)
  // Called only for its press on Analyze; the colours don't matter where no way exists.
  await way(app)
  await expect(app.control('Did not find suitable path')).toBeVisible()
  await app.picture('no path')

  await app.tap('Cancel')
  await expect(app.control('ways')).toHaveAttribute('aria-current', 'true')
  await app.tap('Back')

  await app.tap('Connectivity Analysis')
  await app.tap('ways')
  await map.hasTool('Destination')
  await app.tap('Analyze')
  await expect(app.control('Set a starting point and a destination first.')).toBeVisible()
  await place(app, 'Starting Point', a)
  await place(app, 'Destination', apart)
  await app.tap('Analyze')
  await expect(app.control('The two nodes are not connected')).toBeVisible()
  // a isn't set again: a new destination replaces the former one and the starting point stays.
  await place(app, 'Destination', c)
  await app.tap('Analyze')
  await expect(app.control('The two nodes are connected')).toBeVisible()
  await app.picture('connected')
  await app.tap('Complete')
  await expect(app.control('Destination')).toHaveCount(0)

  // Who makes the south side count for more is led around it.
  const table = await openTable(app, 'ways')
  // With 900 as its length, this row makes the way by the south and east longer than the one by
  // the west, so the same two stations now give the opposite result.
  await table.edit(1, 'ovLength', '900')
  await table.expectCell(1, 'ovLength', '900')
  await map.return()
  await app.tap('Analysis')
  await app.tap('Optimal Path')
  await app.tap('ways')
  await map.hasTool('Add Stations')
  await place(app, 'Add Stations', a, c)
  expect(await way(app)).toEqual([false, false, true])
})

test('whoever has roads but no network builds one on the way to the analysis', async ({ app, map }) => {
  await map.start({ tile: 'Data Processing', module: 'MAP_ANALYST' })
  await app.tap('Analysis')
  await app.tap('Optimal Path')
  await expect(app.control('Create Navigation Data')).toBeVisible()
  await app.settled()
  await app.picture('offer')
  await app.tap('Create Navigation Data')
  await app.press(app.page.getByRole('radio', { name: 'Roads', exact: true }))
  await app.tap('Select the Road Name Field')
  await app.tap('name')
  await app.press(app.page.getByRole('radio', { name: 'Field', exact: true }))
  await app.tap('Confirm')
  await expect(app.field()).toBeVisible()
  // Enter accepts the name that the field already offers, which is why the new network is looked
  // for as 'Roads_1' below.
  await app.page.keyboard.press('Enter')
  await app.says('Successfully built')
  await app.tap('Back')
  await app.tap('Roads_1')
  await map.hasTool('Add Stations')
  await app.picture('ready')
})
