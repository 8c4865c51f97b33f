import type { App } from './fixtures/app'
import { befriend } from './fixtures/befriend'
import { back } from './fixtures/home'
import { begin, expect, register, test } from './fixtures/team'
import { testCamera } from './fixtures/testCamera'

const photo = (app: App) => app.page.getByRole('button', { name: /^20\d\d-\d\d-\d\d \d/ }).and(app.inReach)

async function openMap(app: App): Promise<void> {
  await app.tap('Home')
  await app.tap('Map View')
  // A sample is offered, and not wanted.
  await app.tap('Cancel')
  await expect(app.control('Zoom in')).toBeVisible()
}

async function share(app: App, target: string): Promise<void> {
  await app.tap('Menu: My Marks')
  await app.tap('Share Mark')
  await app.tap(target)
  await app.field('Please enter the data name').fill('Kerbs')
  await app.press(app.page.getByRole('dialog').getByRole('button', { name: 'Share' }))
}

test('marks go to a colleague with their photos, as a file and by chat', async ({ app, second }) => {
  const [ann, bo] = await Promise.all([register('Ann'), register('Bo')])
  await befriend(ann, bo)
  await app.context.addInitScript(testCamera)
  for (const { context } of [app, second]) {
    await context.grantPermissions(['geolocation'])
    await context.setGeolocation({ longitude: 0.005, latitude: 0.002, accuracy: 4 })
  }
  await Promise.all([begin(app, ann), begin(second, bo)])
  await openMap(app)
  await app.tap('Tools')
  await app.tap('Camera')
  await app.tap('Take photo')
  await app.tap('Confirm')
  await expect(photo(app)).toBeVisible()
  await app.picture('taken')
  await back(app)
  // The photo stays with the other marks, whatever becomes of the map.
  await app.tap("Don't Save")
  await app.tap('Profile')
  await app.tap('Mark')
  await share(app, 'Local')
  await app.says('Exported Successfully')
  const { name, content } = await app.saved(() => app.tap('Save to device'))

  await second.tap('Profile')
  await second.tap('Import')
  const chooser = second.page.waitForEvent('filechooser')
  await second.tap('Add files')
  await (await chooser).setFiles({ name, mimeType: 'application/zip', buffer: content })
  await second.tap('Import now')
  await second.says('Imported Successfully')
  await second.picture('imported')
  await back(second)
  await second.tap('Mark')
  await expect(second.control('Kerbs')).toBeVisible()
  await second.picture('marks')
  await back(second)

  await share(app, 'Contacts')
  await app.tap(bo.name)
  await app.says('Send successfully')
  await app.picture('sent')
  await app.tap('Back')
  await expect(app.control('Menu: My Marks')).toBeVisible()
  await second.tap('Contacts')
  await second.tap(ann.name)
  for (const done of ['Receive successfully', 'Import success']) {
    await second.press(second.page.getByRole('button', { name: /^Kerbs\.zip, Mark/ }))
    await second.tap('Yes')
    await second.says(done)
  }
  await second.picture('received')
  await second.tap('Back')
  await openMap(second)
  await second.page.waitForTimeout(3000)
  await second.picture('map')
  await second.press(photo(second).last())
  await expect(second.page.getByRole('button', { name: /jpg$/ }).and(second.inReach)).toBeVisible()
  await second.settled()
  await second.picture('photo')
})
