import type { Locator } from '@playwright/test'
import type { App } from './fixtures/app'
import { expect, test } from './fixtures/mapScreen'

/** A long press on the number of a row opens its fields. */
async function hold(app: App, name: string): Promise<void> {
  await app.control(name).click({ delay: 700 })
}

async function openSettings(app: App, group: string): Promise<void> {
  await app.tap('Setting')
  await app.tap(group)
}

const value = (app: App, name: string): Locator => app.control(name)

async function type(app: App, field: string, text: string): Promise<void> {
  await app.page.getByRole('textbox', { name: field, exact: true }).fill(text)
  await app.page.keyboard.press('Enter')
}

test('changed settings are asked about, and kept only when saved @both', async ({ app, map }) => {
  const overlays = () => app.page.getByRole('switch', { name: 'Show overlays' })
  const leaveSettings = async () => {
    for (const headers of [3, 2]) {
      await map.backKey()
      await expect(app.page.getByRole('banner')).toHaveCount(headers)
    }
    await map.back()
  }
  await map.start()
  await openSettings(app, 'Basic Settings')
  await overlays().tap()
  await app.tap('Rotation Angle')
  await type(app, '输入框', '361')
  await app.tap('Confirm')
  await expect(app.page.getByText('Rotation angle should be between -360° and 360°')).toBeVisible()
  await type(app, '输入框', '30')
  await app.page.waitForTimeout(1600)
  await app.tap('Confirm')
  await expect(value(app, 'Rotation Angle')).toContainText('30°')
  await leaveSettings()
  await app.tap('Save')
  await expect(app.page.getByText('Saved Successfully')).toBeVisible()

  await map.reopen()
  await openSettings(app, 'Basic Settings')
  await expect(overlays()).toBeChecked()
  await leaveSettings()
  // North is up whenever a map opens. That is no change.
  await expect(app.page.getByText('Closing')).toBeVisible()

  await map.reopen()
  await openSettings(app, 'Basic Settings')
  await overlays().tap()
  await expect(overlays()).not.toBeChecked()
  await leaveSettings()
  await app.tap("Don't Save")
  await map.reopen()
  await openSettings(app, 'Basic Settings')
  await expect(overlays()).toBeChecked()
})

test('the map shows what was typed, and refuses what makes no sense @both', async ({ app, map, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await map.start()
  await openSettings(app, 'Bounds Settings')
  await hold(app, 'Map Scale')
  for (const refused of ['abc', '0']) {
    await type(app, 'Map Scale 1:', refused)
    await expect(app.page.getByText('Input error! Please enter a number').last()).toBeVisible()
  }
  await type(app, 'Map Scale 1:', '50000')
  await expect(value(app, 'Map Scale')).toHaveText('1:50,000')

  await hold(app, 'Map Center')
  await type(app, 'Map Center x:', '116.39')
  await type(app, 'Map Center y:', '39.90')
  await expect(value(app, 'Map Center')).toHaveText(/^116.390000\/\W*39.900000$/)
  await app.picture('bounds')

  await app.tap('Current View Bounds')
  const left = (await value(app, 'Left').textContent()) ?? ''
  await app.tap('Copy')
  await expect(app.page.getByText('Coping success!')).toBeVisible()
  const lines = (await app.page.evaluate(() => navigator.clipboard.readText())).split('\n')
  expect(lines.map((line) => line.split(':')[0])).toEqual(['Left', 'Bottom', 'Right', 'Top', ''])
  const [west, , east] = lines.map((line) => Number(line.split(':')[1]))
  expect((west! + east!) / 2).toBeCloseTo(116.39, 6)

  await hold(app, 'Left')
  await type(app, 'Left', '117')
  await expect(app.page.getByText(/Both height and width/)).toBeVisible()
  await expect(value(app, 'Left')).toHaveText(left)
})
