/*
 * Leads somebody along a route outside, into a building and in the camera's picture, and checks
 * what is shown, said and kept. The page under test is a script that `open` loads, and the
 * journeys steer it through its global `guidance`. Places come from the context's geolocation and
 * the phone's attitude from `stand`. A kind of phone has to be brought before `open`. Walks are
 * polls that take one more step at each try until the application reacts.
 */
import type { BrowserContext, Page } from '@playwright/test'
import { expect, test } from './fixtures/app'
import { colorsAt } from './fixtures/colorsAt'
import { noteTaps } from './fixtures/noteTaps'
import { openScript } from './fixtures/openScript'
import { bringPlainPhone, bringTrackingPhone, stand } from './fixtures/phones'
import type { GuidancePage } from './pages/guidance'

/**
 * Exists in the page and not in the test, so it can be used only inside functions given to
 * `evaluate`.
 */
declare const guidance: GuidancePage

/**
 * The init script has to be added first, since it runs only in documents loaded later. The number
 * of legs is handed over as an argument because the inner function runs in the page and can't see
 * the test's variables.
 */
async function open(context: BrowserContext, legs: 1 | 2 = 1) {
  await context.addInitScript(noteTaps)
  const page = await openScript(context, 'guidance.tsx')
  await page.evaluate(async (count) => {
    await guidance.open()
    await guidance.findRoute(count)
  }, legs)
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const text = (words: string) => page.getByText(words, { exact: true })
  return { page, button, text }
}

/** All that is said aloud. An iPhone stays silent until something was said in a tap itself. */
const listen = (page: Page) =>
  page.evaluateHandle(() => {
    // The list stays in the page and the caller gets a handle to it, so `jsonValue()` gives what
    // has been said up to that moment.
    const texts: string[] = []
    let speaks = false
    speechSynthesis.speak = ({ text }) => {
      // Once true, it stays true. An empty text spoken in a tap is enough to unlock the voice and
      // isn't listed, while a text spoken before that is lost.
      speaks ||= window.isTap === true
      if (speaks && text) texts.push(text)
    }
    return texts
  })

/** Nobody is led any more, nothing is left of the route, and what it had hidden is back. */
async function isAsBefore(page: Page): Promise<void> {
  // The values are read in one go, so they belong to the same moment, and polled because the end
  // of a route takes a while to reach them.
  const kept = () =>
    page.evaluate(() => {
      const { STARTNAME, ENDNAME, CURRENT_NAV_MODE, NAV_PARAMS } = guidance.registry()
      return { STARTNAME, ENDNAME, CURRENT_NAV_MODE, NAV_PARAMS, isFull: guidance.isFull }
    })
  await expect.poll(kept).toEqual({
    STARTNAME: 'Select Start',
    ENDNAME: 'Select Destination',
    CURRENT_NAV_MODE: '',
    NAV_PARAMS: [],
    isFull: false,
  })
  await expect(page.getByRole('button', { name: /Stop|Navigation/ })).toHaveCount(0)
}

test('whoever walks is led to each turn, along another way after a wrong one, and can stop', async ({
  context,
}) => {
  const walkTo = (longitude: number, latitude: number) =>
    context.setGeolocation({ longitude, latitude, accuracy: 5 })
  await context.grantPermissions(['geolocation'])
  await walkTo(10.02, 50)
  const { page, button, text } = await open(context)
  const spoken = await listen(page)
  await button('Start Navigation').tap()
  await expect(page.getByText('out of the bounds of map')).toBeVisible()

  await walkTo(10.001, 50)
  await button('Start Navigation').tap()
  await expect(text('Turn left · Oak Avenue')).toBeVisible()
  expect(await page.evaluate(() => guidance.isFull)).toBe(true)
  // Listening began before the refused start, so a list of one also shows that nothing was said
  // then.
  expect(await spoken.jsonValue()).toEqual([expect.stringContaining('Turn left')])
  // About 3 m north of the line walked so far, as 0.00003 degrees of latitude are. Such a small
  // error must not count as leaving the way.
  await walkTo(10.0045, 50.00003)
  await expect(text('35 m')).toBeVisible()
  // Null makes the browser report that no position is available.
  await context.setGeolocation(null)
  await expect(text('No signal').first()).toBeVisible()
  // Past the corner, and on and on.
  let east = 10.0057
  const isLedBack = async () => {
    // Each try goes about 7 m further east, so it doesn't matter how many readings the application
    // needs before it looks for another way. Who turned left walking east turns right coming back
    // west, hence the other text.
    east += 0.0001
    await walkTo(east, 50)
    return text('Turn right · Oak Avenue').isVisible()
  }
  await expect.poll(isLedBack, { intervals: [300] }).toBe(true)
  await button('Stop').tap()
  await isAsBefore(page)
})

test('the back key at the door of the building ends the route', async ({ context }) => {
  const { page, button, text } = await open(context, 2)
  await page.evaluate(() => guidance.hurry(20))
  await button('Simulated Navigation').tap()
  await expect(text('switch to indoor?')).toBeVisible()
  // A single step back has to close the question and end the route as well.
  await page.evaluate(() => history.back())
  await expect(text('switch to indoor?')).toHaveCount(0)
  await isAsBefore(page)
})

test('a simulated trip goes on into the building, and ends upstairs', async ({ context }) => {
  const { page, button, text } = await open(context, 2)
  const spoken = await listen(page)
  await page.evaluate(() => guidance.hurry(20))
  await button('Simulated Navigation').tap()
  await expect(text('switch to indoor?')).toBeVisible()
  // Set before the answer, so that it already holds when the way inside begins.
  await page.evaluate(() => guidance.hurry(4))
  await button('Yes').tap()
  await expect(text('Take the lift up').first()).toBeVisible()
  await expect(text('F1')).toBeVisible()
  await expect(text('F2')).toBeVisible()
  expect(await page.evaluate(() => guidance.floor())).toBe('F2')
  // The whole list is compared in order, so a text said twice or one too many fails here.
  expect(await spoken.jsonValue()).toEqual([
    'Turn left · Oak Avenue',
    'Door',
    'Take the lift up',
    'Destination',
  ])
  await expect(text('Arriving at the destination')).toBeVisible()
  await isAsBefore(page)
})

/** Points to the way for whoever looks elsewhere. */
const arrowAhead = (page: Page) => page.locator('svg path[fill="#1F6FEB"]')

/** These phones have no compass: their users are asked to do this. */
async function looksSouth(page: Page): Promise<void> {
  await expect(page.getByText('facing south')).toBeVisible()
  await page.getByRole('button', { name: 'Confirm', exact: true }).click()
}

/** The line on the ground of the camera's picture lies before one's feet. */
async function seesLine(page: Page): Promise<boolean> {
  // Fifteen points in three rows around the middle. One hit is enough, as the line needn't cross
  // them all.
  const places = [500, 600, 700].flatMap((y) => [165, 180, 195, 210, 225].map((x) => ({ x, y })))
  return (await colorsAt(page, places)).some((color) => {
    const [red, , blue] = color.split(' ').map(Number)
    // Little red tells blue from bright grey: 31 111 235 passes, while 180 180 180 has enough blue
    // but too much red.
    return blue! > 150 && red! < 110
  })
}

test("a line in the camera's picture leads along the road, and one learns of wrong ways and of the end", async ({
  context,
}) => {
  await bringPlainPhone(context)
  await context.grantPermissions(['geolocation'])
  const walkTo = (longitude: number, latitude: number) =>
    context.setGeolocation({ longitude, latitude, accuracy: 5 })
  await walkTo(10.001, 50)
  const { page, button, text } = await open(context)
  // The road runs east.
  await stand(page, { down: 30 })
  await page.mouse.click(1, 1)
  await page.evaluate(() => guidance.lookThrough())
  await expect(page.getByRole('heading', { name: 'AR Navi' })).toBeVisible()
  const arrow = arrowAhead(page)
  await looksSouth(page)
  await expect(arrow).toBeVisible()
  // South was confirmed at the attitude before, so a quarter turn to the left looks east, along
  // the road, and nothing has to point the way.
  await stand(page, { down: 30, right: -90 })
  await expect(arrow).toBeHidden()
  await expect.poll(() => seesLine(page)).toBe(true)
  await page.evaluate(() => guidance.loseCamera())
  // The phone is turned back first, because trying again asks for south once more.
  await stand(page, { down: 30 })
  await button('Try again').click()
  await looksSouth(page)
  await expect(arrow).toBeVisible()

  let north = 50.001
  const isWarned = async () => {
    // About 11 m further north at each try, away from a road that runs east.
    north += 0.0001
    await walkTo(10.002, north)
    return text('Deviated from the navigation path').first().isVisible()
  }
  await expect.poll(isWarned, { intervals: [300] }).toBe(true)
  let east = 10.0052
  const hasArrived = async () => {
    // Only about 7 cm at each try: one stays at the destination, yet each reading differs from the
    // last.
    east += 0.000001
    await walkTo(east, 50.0033)
    return text('Arrived the destination').isVisible()
  }
  await expect.poll(hasArrived, { intervals: [300] }).toBe(true)
})

test("inside, the line in the camera's picture begins at the datum and follows the room", async ({
  context,
}) => {
  await bringTrackingPhone(context)
  const { page } = await open(context, 2)
  await stand(page, { down: 30 })
  await page.mouse.click(1, 1)
  // No geolocation is granted in this journey. The place and the floor given here say where one
  // stands.
  await page.evaluate(() => guidance.lookThrough({ point: { x: 10.0052, y: 50.0033 }, floorID: 'F1' }))
  await looksSouth(page)
  await expect(arrowAhead(page)).toBeVisible()
  await stand(page, { down: 30, right: -90 })
  await expect.poll(() => seesLine(page)).toBe(true)
})
