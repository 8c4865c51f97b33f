import { expect, test } from './fixtures/app'

test('opens on an empty device and again after it was ended @both', async ({ app }) => {
  await app.open()
  await expect(app.page.locator('#root')).toContainText('Quorvi')
  await app.picture('first start')
  await app.restart()
  await expect(app.page.locator('#root')).toContainText('Quorvi')
})
