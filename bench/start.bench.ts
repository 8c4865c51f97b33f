import { measure, test } from './measure'

test('start', async ({ app }) => {
  await measure('first start, empty device (ms)', () => app.open(), 1)
  await app.page.evaluate(() => navigator.serviceWorker.ready)
  await app.offline()
  await measure('start without a network (ms)', () => app.restart())
})
