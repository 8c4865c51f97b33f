import { begin, expect, register, test } from './fixtures/team'

test('logs in, and is still there after a start without the service', async ({ app }) => {
  const ann = await register('Ann')
  await begin(app, ann)
  await app.tap('Profile')
  await app.picture('mine')
  await expect(app.control(ann.name)).toBeVisible()
  await app.restart()
  await app.tap('Profile')
  await expect(app.control(ann.name)).toBeVisible()
})
