/*
 * Edits parcels, roads and trees through the map's tools and compares what is stored with what was
 * committed. Each test begins with a new map and works in coordinates of degrees; the stored sizes
 * and geometries are the proof. Between the steps come the troubles of a real device: files that
 * can't be written, the back key, and a restart in the middle of an edit or a drawing.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixtures/land'
import { drawnSteps, underWay } from './fixtures/underWay'

const file = 'Datasource/Field.pqb'
/** Square metres of the parcel. */
const whole = 1_230_907

/** Nothing can be written to the device's files, or everything again. */
async function failWrites(page: Page, isFull: boolean): Promise<void> {
  // The files are written from workers, so the change must be made in each of them and not in the
  // page.
  for (const worker of page.workers())
    await worker.evaluate((full) => {
      // Changing the prototype also reaches the file handles that are already open.
      const handle = (globalThis as unknown as { FileSystemSyncAccessHandle: { prototype: Handle } })
        .FileSystemSyncAccessHandle.prototype
      // Kept only the first time. On a second call write may already be the failing one, and the
      // real one would be lost.
      handle.usualWrite ??= handle.write
      handle.write = full
        ? () => {
            throw new DOMException('The device is full', 'QuotaExceededError')
          }
        : handle.usualWrite
    }, isFull)
}

interface Handle {
  write(...args: unknown[]): number
  usualWrite?: Handle['write']
}

test('a parcel is split, united and cut out, and only what was committed is kept @both', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Surveying', 'MAP_COLLECTION', viewport!)
  await app.tap('Edit')
  await map.tapAt([0.005, 0.005])
  await app.tap('Split')
  // A cut from above to below the parcel at 0.004 of its width of 0.01, hence the shares 0.4 and
  // 0.6.
  await map.drag([0.004, 0.0115], [0.004, -0.0015])
  await map.use('Commit')
  await expect(app.control('Cancel')).toBeVisible()
  const halves = (await map.stored(file, 'Parcels')).map(({ size }) => size / whole)
  // Sorted, because the order in which the two halves are stored doesn't matter.
  expect(halves.sort()).toEqual([expect.closeTo(0.4, 3), expect.closeTo(0.6, 3)])

  // Starts afresh, so the union works on the halves as they were stored.
  await app.open()
  await map.open('Surveying')
  await app.tap('Edit')
  await map.tapAt([0.002, 0.005])
  await app.tap('Union')
  await map.tapAt([0.008, 0.005])
  await app.tap('Draw Hollow')
  // A ring of 0.002 by 0.002 in a parcel of 0.01 by 0.01 takes 4 % of it, which leaves the 0.96
  // expected at the end.
  await map.drag([0.002, 0.002], [0.002, 0.004], [0.004, 0.004], [0.004, 0.002], [0.002, 0.002])
  await map.drag([0.006, 0.006], [0.006, 0.008], [0.008, 0.008], [0.008, 0.006], [0.006, 0.006])
  // Takes back only the second ring. Had both been committed, 0.92 would remain.
  await map.use('Undo')
  await map.use('Commit')
  await expect(app.control('Cancel')).toBeVisible()
  await map.tapAt([0.008, 0.005])
  await app.tap('Patch Hollow')
  // Fills the hollow again, but the edit is then left without saving, so the hollow must still be
  // there.
  await map.tapAt([0.003, 0.003])
  await map.use('Back')
  await app.tap("Don't Save")
  await expect(app.control('Cancel')).toBeVisible()
  const [united, ...others] = await map.stored(file, 'Parcels')
  expect(others).toEqual([])
  expect(united.size / whole).toBeCloseTo(0.96, 3)
})

test('an edit outlives a full device and the back key, and a node snaps to its neighbour', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Surveying', 'MAP_COLLECTION', viewport!)
  await app.tap('Edit')
  await map.tapAt([0.005, 0.012])
  await app.tap('Add Nodes')
  // Adds a node halfway along the road; it is the middle one of the three coordinates checked
  // below.
  await map.tapAt([0.005, 0.012])
  await app.tap('Edit Nodes')
  // Drags the road's end to a place just beside 0.01, 0.01. The stored node lies exactly there, so
  // it has snapped.
  await map.drag([0.01, 0.012], [0.011, 0.007], [0.0102, 0.0098])

  await failWrites(app.page, true)
  await map.use('Commit')
  await app.says('Failed to Save')
  await failWrites(app.page, false)

  await map.backKey()
  const question = app.page.getByText('Would you like to save your changes?')
  await expect(question).toBeVisible()
  // The first back key asks, the second only closes the question, and the third asks again. The
  // edit must survive all that until "Save".
  await map.backKey()
  await expect(question).toBeHidden()
  await map.backKey()
  await app.tap('Save')
  await expect(app.control('Collect')).toBeInViewport()
  const [road] = await map.stored(file, 'Roads')
  expect(road.geometry).toMatchObject({
    coordinates: [
      [0, 0.012],
      [expect.closeTo(0.005, 4), 0.012],
      [0.01, 0.01],
    ],
  })
  // In metres, about 556.6 for the first 0.005 degrees and 598.9 for the slanting rest.
  expect(road.size).toBeCloseTo(1155.5, 0)
})

test('an edit and a drawing that the device cut off are offered at the next map, and go on', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Surveying', 'MAP_COLLECTION', viewport!)
  await app.tap('Edit')
  await map.tapAt([0.005, 0.012])
  await app.tap('Move')
  await map.drag([0.005, 0.012], [0.005, 0.014])
  // No commit came before it: what is offered next can only come from what the app kept of the
  // unfinished edit.
  await app.restart()
  await map.open('Surveying')
  await expect(app.page.getByText(/never saved:\s+Roads/)).toBeVisible()
  await app.picture('unfinished edit')
  await app.tap('Continue editing')
  await expect(app.control('Move')).toBeInViewport()
  await app.picture('edit goes on')
  await map.use('Commit')
  await expect(app.control('Move')).toHaveCount(0)
  await map.use('Cancel')

  await app.tap('Layer')
  await app.tap('Menu Roads')
  await app.tap('Collect on the current layer')
  await map.hasTool('Submit')
  await map.tapAt([0, 0.002], [0.004, 0.002])
  // Waits until both points are drawn, or the restart could come before the second one.
  await drawnSteps(app, 'Tracks', 2)
  await app.restart()
  await map.open('Surveying')
  await app.picture('unfinished drawing')
  await app.tap('Continue drawing')
  await map.hasTool('Submit')
  // The third point, added after the restart, must follow the two from before it in one line.
  await map.tapAt([0.004, 0.006])
  await app.picture('drawing goes on')
  await app.tap('Submit')
  await underWay(app, 0)
  const [road, drawn] = await map.stored(file, 'Roads')
  // The road lies at 0.014, as it was dragged before the first restart and committed after it.
  expect(road.geometry?.coordinates[0]).toEqual([expect.closeTo(0, 4), expect.closeTo(0.014, 4)])
  expect(drawn.geometry?.coordinates).toEqual([
    [expect.closeTo(0, 4), expect.closeTo(0.002, 4)],
    [expect.closeTo(0.004, 4), expect.closeTo(0.002, 4)],
    [expect.closeTo(0.004, 4), expect.closeTo(0.006, 4)],
  ])
})

test('an object that was moved and then deleted is gone, and the next one can be edited', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Surveying', 'MAP_COLLECTION', viewport!)
  await app.tap('Edit')
  await map.tapAt([0.012, 0.005])
  await app.tap('Move')
  await map.drag([0.012, 0.005], [0.012, 0.003])
  // The move is still uncommitted here, and the deletion must not let it bring the tree back.
  await map.use('Delete')
  await app.press(app.page.getByRole('dialog').getByRole('button', { name: 'Delete' }))
  await app.says('Deleted Successfully')
  await map.tapAt([0.005, 0.012])
  await app.tap('Move')
  await map.drag([0.005, 0.012], [0.005, 0.013])
  await map.use('Commit')
  await expect(app.control('Move')).toHaveCount(0)
  expect(await map.stored(file, 'Trees')).toEqual([])
  const [road] = await map.stored(file, 'Roads')
  expect(road.geometry).toMatchObject({
    coordinates: [
      [0, expect.closeTo(0.013)],
      [0.01, expect.closeTo(0.013)],
    ],
  })
})
