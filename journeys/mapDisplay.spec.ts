/*
 * Changes how a map is displayed through the app's settings and checks the result by the colours
 * of single screen points and by the position of elements. Each test builds its own map, changes
 * it, and saves and reopens it to see that the change was stored. Colour readers are passed to
 * polls as functions, because the map is painted some time after a tap. The points are fixed
 * screen positions, so they depend on the size of the viewport and on where the map opens.
 */
import type { Locator } from '@playwright/test'
import type { App } from './fixtures/app'
import { colorsAt } from './fixtures/colorsAt'
import { expect, type SiteMap, test } from './fixtures/siteMap'

/** A button below the toolbar's content. */
const button = (app: App, name: string): Locator =>
  app.page.getByRole('toolbar').getByRole('button', { name, exact: true })

const choice = (app: App, name: string): Locator => app.page.getByRole('option', { name, exact: true })

/** Whom an online map names as its provider. */
const credit = (app: App): Locator => app.page.getByText('© OpenStreetMap contributors')

/** The base map, where nothing lies on it. */
const land = '244 242 235'

/** The colour of the map at a point, as "red green blue". */
const colorAt = (app: App, x: number, y: number) => async () => (await colorsAt(app.page, [{ x, y }]))[0]

/**
 * Each row is tapped in turn, so the rows form a path: a page of settings first, then an entry on
 * it.
 */
async function openSetting(app: App, ...rows: string[]): Promise<void> {
  await app.tap('Setting')
  for (const row of rows) await app.tap(row)
}

/**
 * Suits a map with unsaved changes, since leaving it must bring up the question that Save answers.
 */
async function saveAndReopen(app: App, map: SiteMap, tile?: string): Promise<void> {
  await map.back()
  await app.tap('Save')
  await app.says('Saved Successfully')
  await map.reopen(tile)
}

test('colours are tried on the whole map, then given back or kept', async ({ app, map }) => {
  await map.make({ withBaseMap: false })
  await expect(credit(app)).toHaveCount(0)
  const ground = colorAt(app, 30, 200)
  const before = await ground()
  await openSetting(app, 'Basic Settings', 'Background Color')
  // The second colour replaces the first while both are merely tried: #803000 is 128 48 0.
  for (const color of ['#E7E300', '#803000']) await app.tap(color)
  await expect.poll(ground).toBe('128 48 0')
  await app.press(button(app, 'Cancel'))
  await expect.poll(ground).toBe(before)

  await openSetting(app, 'Basic Settings', 'Color Mode')
  await app.tap('Anti Black And White')
  await expect.poll(ground).toBe('0 0 0')
  await map.backKey()
  await expect.poll(ground).toBe(before)
  // Leaving closes the map without the question about saving, so the cancelled trials do not count
  // as changes.
  await map.back()
  await app.says('Closing')

  await map.open()
  await openSetting(app, 'Basic Settings', 'Background Color')
  await app.tap('#803000')
  await app.press(button(app, 'Commit'))
  await saveAndReopen(app, map)
  await expect.poll(ground).toBe('128 48 0')
})

test('the legend keeps the look and the corner that it was given', async ({ app, map }) => {
  // Looked up anew at each call, so the same helper serves before and after the map is reopened.
  const legend = () => app.page.getByRole('region', { name: 'Theme Legend' })
  /** Where it ends at the right, and its colour. */
  const look = () =>
    legend().evaluate((box) => [
      innerWidth - box.getBoundingClientRect().right,
      getComputedStyle(box).backgroundColor,
    ])
  await map.make()
  await openSetting(app, 'Legend Settings')
  await app.tap('#F4DED9')
  await app.press(button(app, 'Menu'))
  await app.press(choice(app, 'Column Number'))
  const slider = app.page.getByRole('slider', { name: 'Column Number' })
  await expect(slider).toHaveAttribute('aria-valuenow', '2')
  // A drag of 200 pixels to the left takes the slider from 2 columns to 1.
  await app.page.mouse.move(300, 400)
  await app.page.mouse.down()
  await app.page.mouse.move(100, 400, { steps: 5 })
  await app.page.mouse.up()
  await expect(slider).toHaveAttribute('aria-valuenow', '1')
  await slider.press('End')
  await expect(slider).toHaveAttribute('aria-valuenow', '4')
  // An empty entry is not taken as a number: the slider stays at 4.
  await app.field('Column Number').fill('')
  await app.page.keyboard.press('Enter')
  await expect(slider).toHaveAttribute('aria-valuenow', '4')
  await app.field('Column Number').fill('1')
  await app.page.keyboard.press('Enter')
  await expect(slider).toHaveAttribute('aria-valuenow', '1')
  await app.press(button(app, 'Menu'))
  await app.press(choice(app, 'Legend Position'))
  await app.press(choice(app, 'Right Bottom Alignment'))
  await app.tap('Done')
  // 8 pixels are left between the legend and the right edge, and #F4DED9 is 244, 222, 217.
  await expect.poll(look).toEqual([8, 'rgb(244, 222, 217)'])
  await app.press(button(app, 'Not Visible'))
  await expect(legend()).toHaveCount(0)
  // The button changes its name with the state. Names are matched exactly, otherwise "Visible"
  // would also find "Not Visible".
  await app.press(button(app, 'Visible'))
  await map.backKey()
  await expect(app.control('Undo')).toBeInViewport({ ratio: 0.9 })

  await map.reopen()
  expect(await look()).toEqual([8, 'rgb(244, 222, 217)'])
  // Counts the different left edges of the three entries: one edge means that they stand below
  // each other in a single column.
  const columns = () =>
    legend()
      .getByText(/^(Wells|Tracks|Blocks)$/)
      .evaluateAll((texts) => new Set(texts.map((text) => text.getBoundingClientRect().left)).size)
  await expect.poll(columns).toBe(1)
  // Asks the browser which element a touch would meet 9 pixels inside the legend's top left
  // corner.
  const isTouched = (box: Element) => {
    const { left, top } = box.getBoundingClientRect()
    return box.contains(document.elementFromPoint(left + 9, top + 9))
  }
  // Fingers reach the map through it: nothing is left to scroll.
  expect(await legend().evaluate(isTouched)).toBe(false)
})

test('a layer shows between two scales only', async ({ app, map }) => {
  await map.make()
  const well = colorAt(app, 100, 338)
  await expect.poll(well).not.toBe(land)
  // Without a network the packaged world is seen, which nobody else has made.
  await expect(credit(app)).toHaveCount(0)
  const openScales = async () => {
    await app.tap('Layer')
    await app.tap('Menu Wells')
    await app.tap('Set Visible Scale')
  }
  const choose = async (limit: string, scale: string) => {
    await app.press(choice(app, `${limit} Visible Scale`))
    await app.press(choice(app, scale))
  }
  await openScales()
  // A larger number is a smaller scale: 1 : 50,000 as the maximum lies below 1 : 10,000 as the
  // minimum, so Done is refused.
  await choose('Minimum', '1 : 10,000')
  await choose('Maximum', '1 : 50,000')
  await app.tap('Done')
  await app.says('The maximum visible scale must be larger')

  await choose('Maximum', '1 : 5,000')
  await choose('Minimum', 'User Define')
  const own = app.field('Minimum Visible Scale')
  // "abc" brings the message about a number, while 30000 is taken and becomes the minimum. Leaving
  // the field is what hands the text over.
  for (const typed of ['abc', '30000']) {
    await own.fill(typed)
    await own.blur()
  }
  await app.says('Param error! Please enter a number')
  await expect(map.scale).toHaveText('500 m')
  await app.press(button(app, 'Commit'))
  await app.tap('Done')
  await app.says('Set Successfully')
  // The map now stands at a scale below 1 : 30,000, so the bare land shows where the well was.
  await expect(map.scale).toHaveText('2 km')
  await expect.poll(well).toBe(land)

  await saveAndReopen(app, map)
  await expect.poll(well).toBe(land)
  await openScales()
  await expect(choice(app, '1 : 30,000')).toHaveAttribute('aria-selected', 'true')
  // What is chosen stays in the band when the device is turned.
  await app.page.setViewportSize({ width: 844, height: 390 })
  // Passes when the chosen scale is level with its limit. A missing box gives null and a limit too
  // far left gives false, and neither equals 0, so the poll goes on.
  await expect
    .poll(async () => {
      const [limit, scale] = await Promise.all(
        ['Minimum Visible Scale', '1 : 30,000'].map((name) => choice(app, name).boundingBox()),
      )
      return limit && scale && limit.x > 100 && Math.round(scale.y - limit.y)
    })
    .toBe(0)
  await map.backKey()
  const tab = app.page.getByRole('tab', { name: 'Layer', selected: true })
  await expect(tab.and(app.inReach)).toBeVisible()
  await app.settled()
  // Hidden elements are included because the button may be out of the accessibility tree while the
  // tab is open.
  const zoom = app.page.getByRole('button', { name: 'Zoom in', includeHidden: true })
  await expect(zoom, 'what is around the map waits for it').not.toBeInViewport()
})

test('a dim picture is stretched over all brightness, and stays so', async ({ app, map }) => {
  const tile = 'Thematic Map'
  await map.make({ withPicture: true, module: 'MAP_THEME' }, tile)
  const west = colorAt(app, 25, 320)
  await expect.poll(west).not.toBe(land)
  // Read once the picture has covered the land; taken earlier, the land's own colour would pass
  // for the dim one.
  const dim = await west()
  await app.tap('Layer')
  await app.tap('Photo')
  await map.return()
  await app.tap('Styles')
  await app.press(choice(app, 'Stretch Type'))
  await app.press(choice(app, 'Histogram Equalization'))
  await app.tap('Done')
  await expect.poll(west).not.toBe(dim)
  await app.press(choice(app, 'Display Mode'))
  // The menu has to be there before an absence is checked, or the missing entry would prove
  // nothing.
  await expect(choice(app, 'Composite')).toBeVisible()
  await expect(choice(app, 'Stretched')).toHaveCount(0)
  // One step back leads to the menu, the next one out of the tool.
  await map.backKey()
  await expect(choice(app, 'Stretch Type')).toBeVisible()
  // The next line reads the colour a single time, so the painting has to be finished first.
  await map.painted()
  const bright = await west()
  await map.backKey()
  await saveAndReopen(app, map, tile)
  await expect.poll(west).toBe(bright)
})
