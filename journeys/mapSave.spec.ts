/*
 * Follows unsaved changes of a map through the ways of leaving it: saving without room,
 * cancelling, discarding and restarting. `change` makes the map differ from its file by turning
 * one switch on, and `overlaps` finds that switch again to see whether the change lasted. Tests
 * call `map.start` first, then `change`, and only then leave, because without a change nothing
 * would be asked.
 */
import type { App } from './fixtures/app'
import { expect, type MapScreen, test } from './fixtures/mapScreen'

/** Changes the map in a way that is kept with it, and returns to it. */
async function change(app: App, map: MapScreen): Promise<void> {
  await app.tap('Setting')
  await app.tap('Basic Settings')
  await app.press(overlaps(app))
  // Expects the switch to be on after one press, so it has to be off beforehand. Calling this
  // twice on the same map would fail here.
  await expect(overlaps(app)).toBeChecked()
  await map.backKey()
  await map.return()
}

/**
 * Defined below `change`, which works because it is read only when a test runs, after the whole
 * module has loaded.
 */
const overlaps = (app: App) => app.page.getByRole('switch', { name: 'Show Overlays' })

test('a map that can not be saved stays open with its changes @both', async ({ app, map, context }) => {
  await map.start()
  await change(app, map)
  const device = await context.newCDPSession(app.page)
  const { origin } = new URL(app.page.url())
  // With room for a single byte, writing the map must fail. The later call without `quotaSize`
  // gives the origin its normal quota back. The protocol session needs a Chromium browser.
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
  // The back key raises the question, and pressed once more it closes the question like Cancel,
  // without leaving the map.
  await map.backKey()
  await expect(question).toBeVisible()
  await map.backKey()
  await expect(question).toHaveCount(0)
  await map.back()
  await app.tap("Don't Save")
  await expect(app.control('Map View')).toBeVisible()
})

test('sample data are not offered over a question about unsaved changes', async ({ app, map, context }) => {
  let answer = () => {}
  // Holds the server's answer back until `answer` is called. The promise runs its callback at
  // once, so `answer` is already the real release before the route can be asked.
  const asked = new Promise<void>((release) => {
    answer = release
  })
  await context.route('**/online/web/datas.json*', async (route) => {
    await asked
    const sample = { id: 'USA', fileName: 'USA_EXAMPLE.zip', size: 9, userName: 'quorvi.samples' }
    await route.fulfill({ json: { content: [sample] } })
  })
  const offer = () => app.page.getByText('Data Download')
  await map.start()
  await change(app, map)
  await map.back()
  await expect(app.control("Don't Save")).toBeVisible()
  // Starts waiting before the answer is released, since a response that came earlier would be
  // missed.
  const arrived = app.page.waitForResponse('**/online/web/datas.json*')
  answer()
  await (await arrived).finished()
  // The offer's absence means something only after the page has had the whole response and time to
  // react to it.
  await app.settled()
  await expect(offer()).toHaveCount(0)
  await app.tap('Cancel')
  await expect(offer()).toBeVisible()
  // Cancelling keeps the changes as one draft, from which the restarted app offers to continue.
  await expect.poll(() => app.files.list('Quorvi/User/Customer/Data/Drafts')).toHaveLength(1)

  await app.restart()
  await app.tap('Map View')
  await expect(app.control('Continue with the changes')).toBeVisible()
  await expect(offer()).toHaveCount(0)
  await app.tap('Cancel')
  await expect(offer()).toBeVisible()
})
