/*
 * Adds datasets and whole maps to the open map and moves between maps with the tools of the map
 * screen. The buttons are pressed in the app, and `layersIn` then reads the stored map files, so
 * what counts is what was written. Copies of the sample datasource and map, made in the `more`
 * hook before the map opens, stand in for a fuller account.
 */
import type { Locator } from '@playwright/test'
import type { App } from './fixtures/app'
import { expect, test } from './fixtures/mapScreen'
import type { Field } from './pages/field'

declare const field: Field

const data = 'Quorvi/User/Customer/Data'

/** A button below the toolbar's content. */
const button = (app: App, name: string): Locator =>
  app.page.getByRole('toolbar').getByRole('button', { name, exact: true })

/**
 * Lists the layers in the order of the file, named like `Wells@Field`. A map that has no file yet
 * gives an empty list, so a caller can poll until it is there.
 */
const layersIn = async (app: App, map: string) =>
  [...((await app.files.text(`${data}/Map/${map}.xml`)) ?? '').matchAll(/<vector name="([^"]+)"/g)].map(
    ([, name]) => name,
  )

test('datasets of several datasources come onto the map together, under the marks @both', async ({
  app,
  map,
}) => {
  await map.start({
    async more(page) {
      await page.evaluate(async () => {
        const folder = '/Quorvi/User/Customer/Data/Datasource'
        // The dot in `Field.north` must not be taken for the start of a file extension. The other
        // two names belong to the app's own datasources and must not be offered.
        for (const name of ['Field.north', 'Label_Customer#', 'Field_plotting'])
          await field.files.copy(`${folder}/Field.pqb`, `${folder}/${name}.pqb`)
      })
    },
  })
  await app.tap('Add')
  await expect(app.control('FieldMap')).toBeVisible()
  for (const own of ['Label_Customer#', 'Field_plotting']) await expect(app.control(own)).toHaveCount(0)
  await app.tap('Field')
  for (const name of ['Wells', 'Roads']) await app.tap(name)
  await app.press(button(app, 'Back'))
  await app.tap('Field.north')
  await app.tap('Parcels')
  await map.backKey()
  await app.tap('Field')
  // What was chosen in one datasource has to survive a look into another.
  await expect(app.control('Wells')).toBeChecked()
  await expect(app.page.getByText('Geographic Coordinate System:WGS 84')).toHaveCount(3)
  await app.press(button(app, 'Commit'))
  await app.says('Added Successfully')
  await app.tap('No')

  await app.tap('Start')
  await app.tap('Save Map')
  await app.says('Saved Successfully')
  await map.reopen()
  expect(await layersIn(app, 'FieldMap')).toEqual([
    'Default_Tagging@Label_Customer#',
    'Parcels@Field.north',
    'Roads#1@Field',
    'Wells#1@Field',
    'Wells@Field',
    'Roads@Field',
    'Parcels@Field',
  ])
})

test('nothing is lost on the way from map to map @both', async ({ app, map }) => {
  await map.start({
    more: (page) =>
      page.evaluate(() => {
        const folder = '/Quorvi/User/Customer/Data/Map'
        return field.files.copy(`${folder}/FieldMap.xml`, `${folder}/site.north.xml`)
      }),
  })
  await app.tap('Add')
  await app.tap('site.north')
  // The added layers are not saved yet, which is why opening another map has to ask first.
  await app.says('Added Successfully')

  await app.tap('Start')
  await app.tap('Open Map')
  await app.tap('site.north')
  await expect(app.page.getByText('Would you like to save your changes?')).toBeVisible()
  // Cancel is looked for as a menu item, to press the one in the question.
  await app.press(app.page.getByRole('menuitem', { name: 'Cancel' }))
  await expect(app.control('FieldMap')).toContainText('Current Map')
  await app.tap('site.north')
  await app.tap('Save')
  await app.says('Switch Successfully')
  // FieldMap's own three layers, the three taken from `site.north`, and one more, as in the test
  // above.
  expect(await layersIn(app, 'FieldMap')).toHaveLength(7)

  await app.tap('Start')
  await app.tap('Recent')
  await expect(app.page.getByRole('listitem').first()).toContainText('site.northCurrent Map')
  await app.press(button(app, 'Cancel'))
  await app.tap('Start')
  await app.tap('Save As')
  // The proposed name has a blank where the map's name has a dot.
  await expect(app.field()).toHaveValue('site north')
  await app.field().fill('FieldMap')
  await app.page.keyboard.press('Enter')
  await app.says('That name was taken. The new one is: FieldMap_1')
  // The name was taken, so a new file is written and FieldMap keeps its seven layers. Polling
  // allows for a file that appears after the message.
  await expect.poll(() => layersIn(app, 'FieldMap_1')).toHaveLength(4)
  await map.reopen()
  await app.tap('Start')
  await app.tap('Open Map')
  await expect(app.control('FieldMap_1')).toBeVisible()
  // Saving under another name makes a copy; the open map remains the one it was.
  await expect(app.control('site.north')).toContainText('Current Map')

  await app.press(button(app, 'Cancel'))
  await app.tap('Start')
  await app.tap('Recent')
  // Removed while the list is already shown, so the app can notice it only when the entry is
  // tapped. That entry has to go, and the others must stay.
  await app.files.remove('Quorvi/User/Customer/Data/Map/FieldMap.xml')
  await app.tap('FieldMap')
  await app.says('This file is no longer on the device.')
  await expect(app.control('FieldMap')).toHaveCount(0)
  await expect(app.control('site.north')).toBeVisible()
})
