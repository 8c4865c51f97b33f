/*
 * Cuts a map with a rectangle, first into datasources that partly exist and then into a new map,
 * and counts the objects that end up in each file. The first half works through the app's screens,
 * where the helpers draw, open the tool and choose the targets. The second half closes the app and
 * reads the datasources from a script page in the same browser context, so the counts come from
 * what was stored and not from what the screen says.
 */
import type { App } from './fixtures/app'
import { expect, type MapScreen, test } from './fixtures/mapScreen'
import { openScript } from './fixtures/openScript'
import { stroke } from './fixtures/stroke'
import type { Exchange } from './pages/exchange'
import type { Field } from './pages/field'

declare const exchange: Exchange
declare const field: Field

const folder = '/Quorvi/User/Customer/Data/Datasource'

/** Draws a rectangle from the left edge to the middle of the map, between these shares of its height. */
async function draw(app: App, from: number, to: number): Promise<void> {
  // The stroke starts 3 pixels from the left edge and ends at half the width. On a screen 400 by
  // 800, shares 0.1 and 0.85 give a drag from (3, 80) to (200, 680).
  const { width, height } = app.page.viewportSize()!
  await stroke(app.page, [
    { x: 3, y: height * from },
    { x: width / 2, y: height * to },
  ])
}

async function openTool(app: App, map: MapScreen): Promise<void> {
  await app.tap('Tools')
  await app.tap('Rectangle Clip')
  await map.hasTool('Commit')
}

/** Sends the selected layers to a datasource that is named anew; `now` is the one that is proposed. */
async function sendTo(app: App, now: string, name: string): Promise<void> {
  // The setting applies to the layers selected at this moment, so the caller selects them first.
  // The name has to be tapped after it is confirmed, as creating a datasource and choosing it are
  // separate steps.
  await app.tap('Unified setting')
  const setting = app.page.getByRole('group', { name: 'Unified setting' })
  await app.press(setting.getByRole('button', { name: now }))
  await app.tap('New Datasource')
  await app.field('New Datasource').fill(name)
  await app.tap('Confirm')
  await app.tap(name)
  await app.settled()
  await app.picture('setting')
  await app.press(
    app.page.getByRole('group', { name: 'Unified setting' }).getByRole('button', { name: 'Confirm' }),
  )
}

test('half of a map goes into datasources that keep what they hold, and becomes a map of its own @both', async ({
  app,
  map,
}) => {
  await map.start({
    make: 'makeTrees',
    // The copy gives Old.pqb a dataset Trees before the cut, so the cut has to cope with a name
    // that is taken.
    more: (page) => page.evaluate((data) => field.files.copy(`${data}/Trees.pqb`, `${data}/Old.pqb`), folder),
  })
  await openTool(app, map)
  await app.tap('Commit')
  await app.says('Draw a rectangle')
  // A strip from 2 to 5 percent of the height, for which the clip is refused. The tool must stay
  // open afterwards for a second rectangle.
  await draw(app, 0.02, 0.05)
  await app.tap('Commit')
  await app.tap('Clip')
  await app.says('Failed to Clip')
  await map.backKey()
  await map.hasTool('Commit')
  await draw(app, 0.1, 0.85)
  await app.picture('rectangle')
  await app.tap('Commit')
  await expect(app.control('Clip')).toBeVisible()
  await app.settled()
  await app.picture('cut')

  await app.tap('Edit')
  await app.tapTooSoon('Add')
  await app.says('All layers are in the list')
  const caption = app.page.getByRole('group', { name: 'Land' }).getByRole('textbox')
  // Cancel must drop the typed caption: when the list is opened again, the layer is still called
  // Land.
  await caption.fill('Soil')
  await app.tap('Cancel')
  await app.tap('Edit')
  await expect(caption).toHaveValue('Land')
  // Taps switch the selection, which starts with both layers. This one leaves Trees alone for Old;
  // the next two swap the layers, so Land goes to New.
  await app.tap('Land')
  await sendTo(app, 'Trees', 'Old')
  await app.tap('Land')
  await app.tap('Trees')
  await sendTo(app, 'Old', 'New')
  await app.tap('Trees')
  await app.settled()
  await app.picture('edit')
  await app.tap('Confirm')
  await app.tap('Clip')
  await app.says('Clipped Successfully')

  await map.hasTool('Tools')
  await openTool(app, map)
  await draw(app, 0.1, 0.85)
  await app.tap('Commit')
  await app.tap('Save As')
  await app.field('Enter the map name').fill('West')
  await app.settled()
  await app.picture('name')
  await app.tap('Clip')
  await app.says('Clipped Successfully')

  await map.reopen()
  await app.tap('Open the saved map')
  await app.tap('Start')
  await app.tap('Open Map')
  await app.tap('West')
  await app.settled()
  await app.picture('west')
  await app.page.close()

  const page = await openScript(app.context, 'exchange.ts')
  const kept = await page.evaluate(async (data) => {
    // Keys join file and dataset, as in "Old.pqb Trees_1", because the same dataset name occurs in
    // several files.
    const sizes: Record<string, number> = {}
    for (const { name: file, path } of await exchange.files.list(data)) {
      if (!file.endsWith('.pqb')) continue
      const { datasets } = await exchange.data.openDatasource(path)
      for (const { name, count } of datasets) sizes[`${file} ${name}`] = count
    }
    return sizes
  }, folder)
  // The source keeps its 100 trees and the cut holds 50. In Old.pqb the cut is stored beside the
  // existing Trees, as Trees_1.
  expect(kept).toMatchObject({
    ...{ 'Trees.pqb Trees': 100, 'Trees.pqb Land': 1 },
    ...{ 'Old.pqb Trees': 100, 'Old.pqb Trees_1': 50, 'New.pqb Land': 1 },
    'West.pqb Trees': 50,
  })
  // The three are Trees and Land in Trees.pqb and Land in New.pqb. A fourth would mean that the
  // cut left something in the source or sent Trees to New as well.
  expect(Object.keys(kept).filter((name) => /^(New|Trees)/.test(name))).toHaveLength(3)
})
