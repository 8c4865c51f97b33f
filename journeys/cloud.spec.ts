import { join } from 'node:path'
import { home } from '../host/home.mjs'
import type { App } from './fixtures/app'
import { back } from './fixtures/home'
import { begin, expect, register, test } from './fixtures/team'

const archive = join(home, 'samples/Tovela_EXAMPLE.zip')
const patiently = { timeout: 60_000 }

async function openImport(app: App): Promise<void> {
  await app.tap('Profile')
  await app.tap('Import')
}

test('a map that is shared comes to another device, and is published for those without one', async ({
  app,
  second,
}) => {
  const ann = await register('Ann')
  await begin(app, ann)
  await openImport(app)
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('Add files')
  await (await chooser).setFiles(archive)
  await app.tap('Tovela')
  await app.tap('Import Data')
  await app.says('Imported Successfully', patiently)
  await back(app)

  await app.tap('Map')
  await app.tap('Menu: Tovela')
  await app.tap('Share Map')
  await app.picture('targets')
  await app.tap('Online')
  await app.picture('question')
  await app.tap('Share')
  await app.says('Shared Successfully', patiently)
  // Nothing of it is left but what the user has.
  expect(await app.files.list('.unfinished')).toEqual([])

  await begin(second, ann)
  await openImport(second)
  await second.tap('Tovela')
  await second.picture('online data')
  await second.tap('Import Data')
  await second.says('Imported Successfully', patiently)
  expect(await second.files.list('.unfinished')).toEqual([])
  await second.tap('Tovela')
  await second.tap('Publish')
  await second.says('Published Successfully')
  await back(second)
  await second.tap('Map')
  await expect(second.control('Tovela')).toBeVisible()
  await back(second)

  await second.tap('Service')
  const section = (name: string) => second.page.getByRole('list', { name }).and(second.inReach)
  await expect(section('Private Service').getByRole('button', { name: 'Tovela', exact: true })).toBeVisible()
  await second.settled()
  await second.picture('services')
  await second.tap('Tovela')
  await second.picture('maps')
  await second.tap('Tovela')
  const page = second.page.frameLocator('iframe')
  await expect(page.locator('canvas').first()).toBeVisible()
  await second.settled()
  await second.picture('a private map')
  await back(second)
  await back(second)

  await second.tap('Menu: Tovela')
  await second.tap('Set as Public Service')
  await expect(section('Public Service').getByRole('button', { name: 'Tovela', exact: true })).toBeVisible()
  await second.tap('Menu: Tovela')
  await second.tap('Delete')
  await second.says('Deleted Successfully')
  await expect(section('Public Service').getByText('No Service')).toBeVisible()
})
