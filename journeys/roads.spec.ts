/*
 * Plays four journeys of collecting roads: walking one with a simulated position, drawing and
 * editing several, moving them between datasets, and building a network from them. Each begins
 * with the same helper, which makes a map and stops at the collecting tools. The steps go through
 * the screen by visible names, and the results are then read from what was stored, as lengths, end
 * points or file names. Within a journey the order counts, since later taps land on roads that
 * earlier ones made.
 */
import type { App } from './fixtures/app'
import { expect, type LandMap, test } from './fixtures/land'
import { underWay, walkTo } from './fixtures/underWay'

const own = 'Datasource/default_increment_datasource@Customer.pqb'

/**
 * Ends with the walking tool ready, so Start can follow at once; journeys that draw choose another
 * method first.
 */
async function collectRoads(
  app: App,
  map: LandMap,
  viewport: { width: number; height: number },
): Promise<void> {
  await map.make('Navigation', 'MAP_NAVIGATION', viewport)
  await app.tap('Collect')
  await app.tap('Outdoor')
  await map.hasTool('Start')
}

async function chooseMethod(app: App, name: string): Promise<void> {
  await app.tap('Method')
  await app.tap(name)
}

test('a road is walked, kept and there after a reload', async ({ app, map, viewport }) => {
  await app.context.grantPermissions(['geolocation'])
  // Set before Start, so that the road begins at latitude -0.002 and the two steps after it take
  // it to -0.004.
  await app.context.setGeolocation({ longitude: 0.002, latitude: -0.002 })
  await collectRoads(app, map, viewport!)
  await app.tap('Start')
  await underWay(app, 1)
  await walkTo(app, [0.002, -0.003])
  await walkTo(app, [0.002, -0.004])
  await app.tap('Stop')
  await app.tap('Commit')
  await underWay(app, 0)
  await map.use('Cancel')
  await app.tap('Yes')
  await expect(app.control('Collect')).toBeInViewport()
  const [road, ...others] = await map.stored(own, 'Roads')
  expect(others).toEqual([])
  // Two thousandths of a degree northwards at the equator.
  expect(road.size).toBeCloseTo(221.15, 1)
})

/**
 * Longitude comes first, as in the stored coordinates that the journeys compare with.
 */
type Place = readonly [longitude: number, latitude: number]

/** Main street, an avenue across it, and a lane that ends before it. */
const streets: [Place, Place][] = [
  [
    [0.001, -0.005],
    [0.01, -0.005],
  ],
  [
    [0.005, -0.003],
    [0.005, -0.0075],
  ],
  [
    [0.008, -0.0065],
    [0.008, -0.009],
  ],
]

test('roads are drawn, cleaned up and kept as they are then', async ({ app, map, viewport }) => {
  await collectRoads(app, map, viewport!)
  await chooseMethod(app, 'Point Draw')
  for (const street of streets) {
    // Two taps give a street its ends, and Commit closes it, so that the next street becomes a
    // road of its own.
    await map.tapAt(...street)
    await app.tap('Commit')
  }
  await app.tap('Edit Object')
  await expect(app.page.getByText('Tap a road to edit it')).toBeVisible()

  await chooseMethod(app, 'Line Split')
  await map.tapAt([0.002, -0.005])
  await app.says('Please select the second line')
  // The avenue cuts the main street where they cross, at 0.005,-0.005. The avenue itself stays
  // whole, and the new eastern half goes to the end of the list.
  await map.tapAt([0.005, -0.007])
  await app.tap('Commit')
  await app.says('Successful operation')

  await chooseMethod(app, 'Extend')
  // Longitude 0.009 lies on the eastern half alone. The lane chosen next began at latitude -0.0065
  // and now reaches up to the main street at -0.005.
  await map.tapAt([0.009, -0.005])
  await app.says('Please select the line that needs to be extended')
  await map.tapAt([0.008, -0.007])
  await app.tap('Commit')
  await app.says('Successful operation')

  await chooseMethod(app, 'Smooth')
  await map.tapAt([0.008, -0.007])
  // One above the allowed range is refused, and the field stays open for the 5 that follows.
  await app.field().fill('11')
  await app.page.keyboard.press('Enter')
  await app.says('Smoothing coefficient should be 2 ~ 10 integers')
  await app.field().fill('5')
  await app.page.keyboard.press('Enter')
  await app.says('Successful operation')

  const roads = await map.stored(own, 'Roads')
  // Sums each road up as first point, last point and number of points. Smoothing leaves the ends
  // of the lane in place, so only its count, 11 instead of 2, shows that it happened.
  const ends = roads.map(({ geometry }) => {
    const line = geometry!.coordinates as number[][]
    const [first, last] = [line[0], line[line.length - 1]].map((each) => each.map((n) => n.toFixed(4)).join())
    return `${first} ${last} ${line.length}`
  })
  expect(ends).toEqual([
    '0.0010,-0.0050 0.0050,-0.0050 2',
    '0.0050,-0.0030 0.0050,-0.0075 2',
    '0.0080,-0.0050 0.0080,-0.0090 11',
    '0.0050,-0.0050 0.0100,-0.0050 2',
  ])
})

test('a dataset of roads takes in another one, gets a name that is free, and goes after a question', async ({
  app,
  map,
  viewport,
}) => {
  await collectRoads(app, map, viewport!)
  await chooseMethod(app, 'Point Draw')
  await map.tapAt(...streets[0])
  await app.tap('Commit')
  await app.tap('Switch dataset')
  await app.press(app.control('Append Dataset Roads').last())
  await app.tap('Roads')
  await app.tap('Confirm')
  await app.says('Merged successfully')

  await app.tap('Switch dataset')
  // Only fills in the open field. After the refusal of Parcels it is called again without opening
  // the field anew.
  const rename = async (name: string) => {
    await app.field('Rename').fill(name)
    await app.page.keyboard.press('Enter')
  }
  await app.press(app.control('Rename Roads').last())
  await rename('Parcels')
  await app.says('Invalid dataset name or the name already exists')
  await rename('Streets')
  await expect(app.control('Rename Streets')).toBeVisible()
  // Whoever only looks goes on with the same dataset.
  await app.tap('Streets')
  await app.tap('Cancel')
  // Cancel leaves the line dataset Roads and the method Point Draw as they were, although Streets
  // had been tapped.
  await expect(app.page.getByText(/^Line.*Roads.*Point Draw$/)).toBeVisible()
  await app.tap('Switch dataset')
  await app.tap('Delete Roads')
  await expect(app.page.getByRole('dialog').last()).toContainText('Roads')
  await app.tap('Delete')
  await expect(app.control('Delete Roads')).toHaveCount(0)
  await app.tap('Streets')
  await app.tap('Confirm')
  await map.hasTool('Commit')
  // What was drawn before can still be taken back.
  await map.tapAt(...streets[1])
  await app.tap('Commit')
  await app.tap('Switch dataset')
  await app.press(app.control('Rename Streets').last())
  await rename('Lanes')
  await expect(app.control('Rename Lanes')).toBeVisible()
  await app.tap('Cancel')
  // Takes back the second street, drawn after the switch, even though its dataset has been renamed
  // since. That is why its length is missing from the two at the end.
  await map.use('Undo')
  // What came before lay in the dataset that has gone.
  await map.use('Undo')
  await map.use('Undo')
  await app.says('There is nothing to undo.')

  await map.reopen('Navigation')
  await app.tap('Layer')
  await expect(app.page.getByText('Lanes')).toBeVisible()
  await expect(app.page.getByText('Roads@')).toHaveCount(0)
  // Only the second length was drawn here: from 0.001 to 0.01 is 0.009 degrees. The first was in
  // the dataset before the other one was appended.
  const lengths = (await map.stored('Datasource/Field.pqb', 'Lanes')).map(({ size }) => size)
  // Ten and nine thousandths of a degree along the equator.
  expect(lengths).toEqual([expect.closeTo(1113.19, 0), expect.closeTo(1001.88, 0)])
})

test('a network is built from roads, listed, and never written over', async ({ app, map, viewport }) => {
  await collectRoads(app, map, viewport!)
  await chooseMethod(app, 'Point Draw')
  for (const street of streets.slice(0, 2)) {
    await map.tapAt(...street)
    await app.tap('Commit')
  }
  await map.use('Cancel')
  await app.tap('Yes')
  await app.tap('Network')
  await app.tap('New')
  await app.press(app.page.getByRole('radio', { name: 'Roads', exact: true }).first())
  await app.press(app.page.getByRole('radio', { name: 'Field', exact: true }))
  // Runs twice with the same name: the first time makes the file, the second must be refused and
  // leaves a dialog that has to be cancelled.
  const build = async () => {
    await app.tap('Confirm')
    await app.field().fill('town')
    await app.page.keyboard.press('Enter')
  }
  await build()
  await app.says('Successfully built')
  await build()
  await app.says('The file already exists')
  await app.press(app.page.getByRole('dialog').last().getByRole('button', { name: 'Cancel' }))
  await map.back()
  await app.tap('town')
  await expect(app.control('town')).toBeChecked()
  expect(await app.files.list('Quorvi/User/Customer/Data/Datasource')).toContain('town.onm')
})
