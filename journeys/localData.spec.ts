import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { home } from '../host/home.mjs'
import { type App, expect, test } from './fixtures/app'
import { agree, back } from './fixtures/home'

const sample = (name: string) => join(home, 'journeys/fixtures/data', name)
const wells = ['shp', 'shx', 'dbf', 'prj', 'cpg'].map((ending) => sample(`wells.${ending}`))

async function addFiles(app: App, files: string[]): Promise<void> {
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('Add files')
  await (await chooser).setFiles(files)
}

async function makeDatasource(app: App, name: string): Promise<void> {
  await app.tap('Menu')
  await app.tap('Create Datasource')
  await app.page.getByRole('textbox').fill(name)
  await app.tap('Confirm')
}

const said = (app: App, text: string) => expect(app.page.getByText(text).last()).toBeVisible()

test('a file of another program comes in, and goes out to the device in another format @both', async ({ app }) => {
  await app.open()
  await agree(app)
  await app.tap('Mine')
  await app.picture('mine')
  await app.tap('Data')
  await makeDatasource(app, 'Field')
  await expect(app.control('Field')).toBeVisible()
  await app.picture('datasources')
  await back(app)

  await app.tap('Import')
  await addFiles(app, wells)
  await app.tap('wells')
  await app.picture('import')
  await app.tap('Import Data')
  await app.tap('Field')
  await said(app, 'Imported Successfully')
  await back(app)

  await app.tap('Data')
  await app.tap('Field')
  await app.picture('datasets')
  await app.tap('Menu: wells')
  await app.tap('Share Dataset')
  await app.picture('share')
  await app.tap('Local')
  await app.picture('formats')
  await app.tap('*.geojson')
  await app.tap('Confirm')
  await said(app, 'Data have been exported to:')
  await app.picture('exported')
  const file = await app.saved(() => app.tap('Save to device'))
  expect(file.name).toBe('wells.geojson')
  expect(JSON.parse(file.content.toString()).features).toHaveLength(2)
})
