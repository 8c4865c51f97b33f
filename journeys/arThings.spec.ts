/*
 * Puts texts, pictures, a model, web pages and weather into the camera's picture and checks where
 * and whether they show. Most tests open a single screen through a small script page, with a
 * simulated phone that is brought into the context first; the last one walks through the whole
 * application instead. Positions are judged by bounding boxes on the screen and the model by
 * colours sampled from the picture. Several tests end a session or close the page, to see that
 * what was placed comes back.
 */
import type { BrowserContext, Page, Route } from '@playwright/test'
import { expect, test } from '@playwright/test'
import type { PageName } from '../src/utils/navigation/pages'
import { colorsAt } from './fixtures/colorsAt'
import { agree } from './fixtures/home'
import { test as inApplication } from './fixtures/mapScreen'
import { noteTaps } from './fixtures/noteTaps'
import { openScript } from './fixtures/openScript'
import { bringPlainPhone, bringTrackingPhone, stand } from './fixtures/phones'
import type { Things } from './pages/arThings'

declare const things: Things

const point = { x: 10.001, y: 50 }

/** Opens a page that works in the camera's picture, with the phone looking at the ground before it. */
async function open(context: BrowserContext, name: PageName, language?: 'FR' | 'AR'): Promise<Page> {
  const page = await openScript(context, 'arThings.tsx')
  await page.evaluate((code) => things.start(code), language)
  await stand(page, { down: 30 })
  // The browser gives the camera's picture to whoever has tapped.
  await page.mouse.click(1, 1)
  // Name and parameters cross into the browser as one argument; "as const" keeps them a pair, so
  // that each has its own type there.
  await page.evaluate(([to, params]) => things.open(to, params), [name, { point }] as const)
  // The list is declared further down, which works because it is read when a test runs, after the
  // module has loaded.
  if (placing.includes(name)) await button(page, 'Confirm').click()
  return page
}
/** Without a compass they ask their user to look south. */
const placing = ['ARTextView', 'ARImageView', 'ARWebView']
/**
 * Names are matched as a whole. Otherwise "Add" would also match "Add (1/1)".
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/**
 * Gives the height on the screen in pixels, counted from the top, so a smaller number is higher
 * up. The text must be visible, because there is no box to take apart otherwise.
 */
async function middleOf(page: Page, text: string): Promise<number> {
  const { y, height } = (await page.getByText(text).boundingBox())!
  return y + height / 2
}

// The same story runs on both kinds of phone. The kind is part of the title, since two tests in a
// file can't share one.
for (const [kind, bring] of [
  ['tracked', bringTrackingPhone],
  ['by sensors', bringPlainPhone],
] as const)
  test(`a text stands where it was put, also after a restart, and can be moved and deleted (${kind})`, async ({
    context,
  }) => {
    await bring(context)
    let page = await open(context, 'ARTextView')
    await button(page, 'Add').click()
    await page.getByRole('textbox').first().fill('Well 3')
    await button(page, 'Confirm').click()
    await button(page, 'Select Point').click()
    await page.mouse.click(195, 600)
    // A function and not a fixed locator, because page is replaced at the restart and the text
    // must then be looked up in the new one.
    const well = () => page.getByText('Well 3')
    await expect(well()).toBeVisible()
    await expect(button(page, 'Add')).toBeVisible()
    const placed = await middleOf(page, 'Well 3')

    await page.close()
    page = await open(context, 'ARTextView')
    // Polled, as the text may need a moment to reach its place; -1 accepts less than 5 pixels of
    // difference.
    await expect.poll(() => middleOf(page, 'Well 3')).toBeCloseTo(placed, -1)
    await button(page, 'Edit').click()
    await well().click()
    await button(page, 'to Current').click()
    // Before the lens the text stands higher in the picture than on the ground, here by more than
    // 50 pixels.
    await expect.poll(() => middleOf(page, 'Well 3')).toBeLessThan(placed - 50)
    // It hangs before the lens now, and the phone looks up to it.
    await stand(page, { down: 0 })
    await button(page, 'Delete').click()
    await well().click()
    await expect(well()).toHaveCount(0)
  })

test('a picture of the album outlasts a session that the device ends', async ({ context }) => {
  await bringPlainPhone(context)
  const page = await open(context, 'ARImageView')
  // Gives the album its one picture, which the "(1)" behind Camera Roll counts.
  await page.evaluate(() => things.takePhoto('/Quorvi/User/Customer/Data/Media/gate.png'))
  await button(page, 'Add').click()
  await button(page, 'Camera Roll (1)').click()
  await page.getByRole('checkbox', { name: 'gate.png' }).click()
  await button(page, 'Add (1/1)').click()
  await button(page, 'to Current').click()
  const gate = page.getByRole('img', { name: 'gate.png' })
  await expect(gate).toBeVisible()

  await page.evaluate(() => things.loseCamera())
  await expect(page.getByRole('alert')).toContainText('is saved')
  await expect(gate).toHaveCount(0)
  await button(page, 'Try again').click()
  // The new session asks for the look to the south again. After that the picture has to come back
  // without being placed a second time.
  await button(page, 'Confirm').click()
  await expect(gate).toBeVisible()

  await button(page, 'Edit').tap()
  await gate.tap()
  await button(page, 'Select Point').tap()
  const before = (await gate.boundingBox())!
  await page.touchscreen.tap(195, 600)
  // The tapped spot is on the ground, lower on the screen than where the picture hung, so its top
  // edge must move down by more than 20 pixels.
  await expect.poll(async () => (await gate.boundingBox())!.y).toBeGreaterThan(before.y + 20)
  await button(page, 'Delete').tap()
  await gate.tap()
  await expect(gate).toHaveCount(0)
})

test('the model of the town shows its parts one by one, turns and goes', async ({ context }) => {
  await bringPlainPhone(context)
  const page = await open(context, 'ARProjectModeView')
  // Six rows of 30 points, with x from 15 to 363: 180 samples across the part of the picture where
  // the model stands.
  const places = [520, 560, 600, 640, 680, 720].flatMap((y) =>
    Array.from({ length: 30 }, (_, n) => ({ x: 15 + n * 12, y })),
  )
  const colors = async () => (await colorsAt(page, places)).join()
  // Taken as the state to compare with while the model is still coming; the poll after it waits
  // until a part has changed the colours.
  const meadow = await colors()
  await expect.poll(colors).not.toBe(meadow)
  for (const work of [
    () => button(page, 'Turn left').click(),
    async () => {
      await button(page, 'Model').click()
      await page.getByRole('checkbox', { name: 'Building' }).click()
      await button(page, 'Model').click()
    },
  ]) {
    // Taken anew in each round, so every step has to change the picture by itself and not just
    // differ from the start.
    const before = await colors()
    await work()
    await expect.poll(colors).not.toBe(before)
  }
  await button(page, 'Sand table hide').click()
  // With the model hidden, one colour is left at all 180 points.
  await expect.poll(async () => new Set(await colorsAt(page, places)).size).toBe(1)

  await button(page, 'Back').click()
  await page.evaluate(() => things.keepModel([255, 0, 0]))
  await page.evaluate(() => things.open('ARProjectModeView'))
  // Pure red at one sample or more shows that the kept model is what the screen draws now.
  await expect.poll(() => colorsAt(page, places)).toContain('255 0 0')
})

test('web pages stand in a frame that reaches nothing of ours', async ({ context }) => {
  await bringPlainPhone(context)
  // Answers in place of the network. The script in the page tries to rename the document around
  // it, and its catch lets the text appear even when that is refused.
  await context.route('http://wells.example/**', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: '<script>try { parent.document.title = "taken" } catch {}</script>Level 12 m',
    }),
  )
  const page = await open(context, 'ARWebView')
  await button(page, 'Add').click()
  await page.getByRole('textbox').first().fill('http://wells.example/3')
  await button(page, 'Confirm').click()
  await button(page, 'to Current').click()
  await expect(page.frameLocator('iframe').getByText('Level 12 m')).toBeVisible()
  // Checked after the text is visible. The script stands before that text, so by now it has had
  // its try.
  await expect(page).not.toHaveTitle('taken')
})

test('weather plays over the picture: drawn, or as the film that a service offers', async ({ context }) => {
  await bringPlainPhone(context)
  // The size agrees with the four bytes of "film" that are sent as its content.
  const film = { id: 7, fileName: 'Clouds.mp4', userName: 'quorvi.weather', size: 4 }
  let isLost = false
  let first: Route | undefined
  // The order of the cases matters. While isLost is set everything fails, the list included;
  // otherwise the list names one film. The first request for the film itself is kept unanswered,
  // so the download stands at 0% until the test ends it, and later ones get the content at once.
  await context.route('**/online/web/datas**', (route) => {
    if (isLost) return route.abort()
    if (route.request().url().includes('.json')) return route.fulfill({ json: { content: [film] } })
    if (first) return route.fulfill({ body: 'film', contentType: 'video/mp4' })
    first = route
  })
  // Both scripts have to be added before the page is opened, because they run ahead of the page's
  // own code. savePower reads the isTap flag of the window.
  await context.addInitScript(noteTaps)
  await context.addInitScript(savePower)
  const page = await open(context, 'ARWeatherView')
  const effect = (name: string) => page.locator(`[data-effect=${name}]`)
  await expect(effect('Snow')).toBeVisible()
  await button(page, 'Hide the effect').click()
  await expect(effect('Snow')).toBeHidden()
  await button(page, 'Show the effect').click()
  await expect(effect('Snow')).toBeVisible()

  await button(page, 'Select Effect').click()
  await button(page, 'Download Clouds').click()
  await expect(button(page, '0% Clouds')).toBeVisible()
  // The button can show 0% before the request has reached the handler here, and first must be set
  // before it can be aborted.
  await expect.poll(() => first !== undefined).toBe(true)
  isLost = true
  // What is offered is asked for again, too.
  const unlisted = page.waitForEvent('requestfailed', (request) => request.url().includes('.json'))
  // The wait for the failing list is already set up, so its event can't slip by between the abort
  // and the check.
  await first!.abort()
  await expect(page.getByText('Failed to Download')).toBeVisible()
  await unlisted
  // Lifted after the list has failed as well; any earlier and that request would have been
  // answered.
  isLost = false
  await button(page, 'Download Clouds').click()
  await button(page, 'Switch Clouds').click()
  const clouds = page.locator('video[data-effect=Clouds]')
  // Attached is as much as can be asked: four bytes of text are no real film, so there may be no
  // picture to see.
  await expect(clouds).toBeAttached()
  await page.mouse.click(195, 300)
  await expect(clouds).toHaveAttribute('data-plays')
})

/** No film from a file begins by itself on this phone. */
function savePower(): void {
  const play = HTMLMediaElement.prototype.play
  // Streams, such as the camera's, still play for real. Being async, it turns the throw into a
  // rejected promise, which is how browsers refuse to play.
  HTMLMediaElement.prototype.play = async function () {
    if (this.srcObject) return play.call(this)
    if (!window.isTap) throw new DOMException('Nobody has tapped', 'NotAllowedError')
    // The real play is not called for a file. This mark stands in for it, and the test looks for
    // it after its tap.
    this.dataset.plays = ''
  }
}

inApplication(
  'a newcomer puts a text on the ground before them, and has the map again',
  async ({ app, map, context }) => {
    await bringPlainPhone(context)
    await context.grantPermissions(['geolocation', 'camera'])
    // Set before the application opens, so that "Auto location" finds a place.
    await context.setGeolocation({ longitude: 10.005, latitude: 50, accuracy: 4 })
    await app.open()
    await agree(app)
    await map.open('AR Collection')
    for (const name of ['AR Tool', 'AR Text', 'Auto location']) await app.tap(name)
    await app.says('Auto location succeed')
    for (const name of ['Sure', 'Confirm']) await app.tap(name)
    await stand(app.page, { down: 15 })
    await app.tap('Add')
    // A lone blank must count as no text, so the form refuses it and stays open for the real one.
    await app.field().first().fill(' ')
    await app.tapTooSoon('Confirm')
    await expect(app.page.getByRole('alert')).toHaveText('Please enter text')
    await app.field().first().fill('Well 3')
    for (const name of ['Confirm', 'Select Point']) await app.tap(name)
    await app.settled()
    await app.page.mouse.click(195, 600)
    await expect(app.page.getByText('Well 3')).toBeVisible()
    // Leaves by the phone's back key; the map's own "Scenery" control shows that the camera screen
    // is gone.
    await map.backKey()
    await expect(app.control('Scenery')).toBeVisible()
  },
)
