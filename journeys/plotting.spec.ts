import { expect, test } from './fixtures/land'
import { stroke } from './fixtures/stroke'

test('a plan is drawn with one pick, there after a reload, and bent by a finger @both', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Plotting', 'MAP_PLOTTING', viewport!)
  await app.tap('Start')
  await app.tap('New Map')
  await expect(app.field()).toBeFocused()
  await app.page.keyboard.type('Drill')
  await app.tap('Confirm')
  await expect(app.page.getByRole('textbox')).toHaveCount(0)
  await app.tap('Plot')
  await app.tap('Group')
  await app.tap('Lines and areas')
  await app.tap('Attack')
  await map.hasTool('Submit')
  await map.touch(-100, 60)
  await map.touch(-20, -60)
  await map.touch(80, 0)
  await app.tap('Submit')
  await map.touch(-100, 140)
  await map.touch(60, 140)
  await app.picture('second arrow')
  await app.tap('Submit')
  await map.painted()
  await app.picture('drawn')
  await app.tap('Complete')
  await expect(app.control('Plot')).toBeInViewport()

  await app.restart()
  await map.open('Plotting')
  await map.painted()
  await app.picture('kept')
  await app.tap('Edit')
  await map.touch(-20, 140)
  await app.tap('Edit Nodes')
  await app.settled()
  await app.picture('edited')
  const [x, y] = [viewport!.width / 2, viewport!.height / 2]
  await stroke(app.page, [
    { x: x + 60, y: y + 140 },
    { x: x + 60, y: y + 80 },
  ])
  await app.picture('bent')
  await map.use('Commit')
  await expect(app.control('Edit Nodes')).toHaveCount(0)

  const stored = await map.stored('Datasource/Drill_plotting.pqb', 'PlotEdit_Drill')
  expect(stored).toMatchObject([{ style: { plot: { code: 601 } } }, { style: { plot: { code: 601 } } }])
  const ends = stored.map(({ geometry }) => (geometry!.coordinates as number[][][])[0]!)
  expect(ends.map(({ length }) => length)).toEqual([3, 2])
  expect(ends[1]![1]![1]).toBeGreaterThan(ends[1]![0]![1]!)
})
