import type { App } from './fixtures/app'
import { expect, type MapScreen, test } from './fixtures/mapScreen'

/** Changes the map in a way that is kept with it, and returns to it. */
async function change(app: App, map: MapScreen): Promise<void> {
  await app.tap('Setting')
  await app.tap('Basic Settings')
  await app.press(overlaps(app))
  await expect(overlaps(app)).toBeChecked()
  await map.backKey()
  await map.return()
}

const overlaps = (app: App) => app.page.getByRole('switch', { name: 'Show Overlays' })

test('a map that can not be saved stays open with its changes @both', async ({ app, map, context }) => {
  await map.start()
  await change(app, map)
  const device = await context.newCDPSession(app.page)
  const { origin } = new URL(app.page.url())
  await device.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
  await map.back()
  await app.tap('Save')
  await app.says('Failed to Save')
  await expect(map.scale).toBeVisible()

  await device.send('Storage.overrideQuotaForOrigin', { origin })
  await map.back()
  await app.tap('Save')
  await app.says('Saved Successfully')
  await map.reopen()
  await app.tap('Setting')
  await app.tap('Basic Settings')
  await expect(overlaps(app)).toBeChecked()
})

test('whoever cancels stays on the map and is asked again, also by the back key', async ({ app, map }) => {
  await map.start()
  await change(app, map)
  const question = app.page.getByText('Would you like to save your changes?')
  await map.back()
  await app.tap('Cancel')
  await expect(question).toHaveCount(0)
  await map.backKey()
  await expect(question).toBeVisible()
  await map.backKey()
  await expect(question).toHaveCount(0)
  await map.back()
  await app.tap("Don't Save")
  await expect(app.control('Map View')).toBeVisible()
})
