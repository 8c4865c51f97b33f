/*
 * Shows parts of the interface in a real browser page and works them by touch, mouse and keys.
 * Each test opens a page script, calls a function of the page's own `components` object to put
 * something on the screen, acts on it through Playwright, then reads back the result. Results come
 * back as visible text, as positions and counts, or as JSON in the page title, which Playwright
 * can wait for. Tests share nothing but the helpers here. One test first makes its map on another
 * page of the same context, which has to be closed before the tested page opens.
 */
import { type BrowserContext, expect, type Locator, type Page, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import { stroke } from './fixtures/stroke'
import type { Components } from './pages/components'
import type { Field } from './pages/field'

/**
 * Both exist only inside the opened page. Code that runs in the test itself would throw a
 * ReferenceError, so they may be named only in functions handed to `evaluate`.
 */
declare const components: Components
declare const field: Field

const open = (context: BrowserContext) => openScript(context, 'components.tsx')

/** A finger goes up or down over a view, and rests before it leaves. */
async function drag(page: Page, view: Locator, distance: number): Promise<void> {
  // A view that isn't visible has no box, so callers show it first. The box is measured from the
  // viewport, as are the touch points below.
  const box = (await view.boundingBox())!
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  // Playwright's own touchscreen can only tap. Moves need the browser's debugging protocol, which
  // binds these tests to Chromium.
  const touches = await page.context().newCDPSession(page)
  // Without points the list is empty, which is what the protocol demands of `touchEnd`.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    touches.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x, y })
  // Ten equal moves, the last at the full distance: for 100 they lie at 10, 20 and so on to 100. A
  // negative distance goes up.
  for (let step = 1; step <= 10; step++) await touch('touchMove', { x, y: y + (distance * step) / 10 })
  // A finger that leaves straight from a move can count as a fling and carry the view past the row
  // that is meant.
  await page.waitForTimeout(150)
  await touch('touchEnd')
  await touches.detach()
}

test('wheels turn under the finger, and each range keeps its own scale', async ({ context }) => {
  const page = await open(context)
  await page.evaluate(() => components.showScales())
  const [ranges, scales] = [page.getByRole('listbox').first(), page.getByRole('listbox').last()]
  // A locator looks again at each use, so this follows the choice as the wheel turns.
  const chosen = (wheel: Locator) => wheel.getByRole('option', { selected: true })
  // The drag is measured in rows. With a row of 40 pixels it is -135: three rows up and 15 pixels
  // more.
  const row = (await chosen(scales).boundingBox())!.height

  // The first pixels tell a drag from a tap and move nothing.
  await drag(page, scales, -3 * row - 15)
  await expect(chosen(scales)).toHaveText('1 : 5000')
  await ranges.getByRole('option', { name: 'Maximum' }).tap()
  await expect(chosen(ranges)).toHaveText('Maximum')
  // The 5000 just chosen belongs to the minimum. The maximum must show a value of its own on the
  // same wheel.
  await expect(chosen(scales)).toHaveText('1 : 500')
  // Names match in part unless `exact` is set, so this one would also fit 1 : 10000.
  await scales.getByRole('option', { name: '1 : 1000', exact: true }).tap()
  await expect(chosen(scales)).toHaveText('1 : 1000')
  await ranges.getByRole('option', { name: 'Minimum' }).tap()
  // The way back shows that setting the maximum left the minimum alone.
  await expect(chosen(scales)).toHaveText('1 : 5000')
  await page.getByRole('button', { name: 'Done' }).tap()
  await expect(page).toHaveTitle('["1 : 5000","1 : 1000"]')
})

test('a menu that was dragged chooses what lies in its band', async ({ context }) => {
  const page = await open(context)
  await page.evaluate(() => components.showMenu())
  const chosen = page.getByRole('option', { selected: true })
  await drag(page, page.getByRole('listbox'), -2 * (await chosen.boundingBox())!.height)
  await expect(chosen).toHaveText('1 : 2500')
  // Nothing is tapped after the drag, so the title proves that coming to rest is reported as a
  // choice by itself.
  await expect(page).toHaveTitle('{"key":"1 : 2500"}')
})

test('a title has letters that fit, however much room is beside it', async ({ context }) => {
  const page = await open(context)
  await page.evaluate(() => components.showTitles())
  await expect(page.getByRole('heading', { name: 'Color Gradient Mode' })).toHaveCount(300)
})

test('a list that can no longer be read keeps what it has shown', async ({ context }) => {
  const page = await open(context)
  await page.evaluate(() => components.showValves())
  const valves = page.getByRole('button')
  await expect(valves).toHaveText('No valves')
  await valves.tap()
  await expect(valves).toHaveText('Valve 1')
  await valves.tap()
  // The title shows that the second tap has taken effect. Without this wait the next check would
  // pass at once on what the first tap had left.
  await expect(page).toHaveTitle('[]')
  await expect(valves).toHaveText('Valve 1')
})

test('the line between two columns stays under the finger, also after it was held up', async ({
  context,
}) => {
  const page = await open(context)
  await page.evaluate(() => components.showColumns())
  const line = page.getByRole('separator')
  const { x, y } = (await line.boundingBox())!
  // The finger goes almost to the left edge, further than the line can follow, then back past its
  // start. If the line starts at 100 and stops at 60, it must end at 120 with the finger. Adding
  // the way back of 115 to the stop would put it at 175.
  await stroke(page, [
    { x, y },
    { x: 5, y },
    { x: x + 20, y },
  ])
  expect((await line.boundingBox())!.x).toBeCloseTo(x + 20, 0)
})

test('a list of 100,000 rows scrolls without gaps and draws only what is near', async ({ context }) => {
  const page = await open(context)
  await page.evaluate(() => components.showWells())
  const list = page.getByRole('list', { name: 'Wells' })
  // The loop runs inside the page, because a round trip to the test for each step would give the
  // list extra frames in which to fill its gaps.
  const gaps = await list.evaluate(async (view) => {
    const { left, top, height } = view.getBoundingClientRect()
    // Asks what is really hit at a point 20 pixels from the left edge. Where no row is drawn there
    // is no button around it.
    const isDrawn = (y: number) => document.elementFromPoint(left + 20, y)?.closest('[role="button"]')
    let gaps = 0
    for (let frame = 0; frame < 60; frame++) {
      view.scrollTop += 160
      // The frame callback itself resolves the promise. Browsers send scroll events before these
      // callbacks, so the list has heard of the new position by then.
      await new Promise(requestAnimationFrame)
      // Looks 5 pixels inside the upper and the lower edge. A frame with gaps at both counts once.
      if (!isDrawn(top + 5) || !isDrawn(top + height - 5)) gaps++
    }
    view.scrollTop = view.scrollHeight
    return gaps
  })
  expect(gaps).toBe(0)
  await page.getByRole('button', { name: 'Well 100000' }).tap()
  await expect(page).toHaveTitle('"Well 100000"')
  // `count` doesn't wait, but the tap on the last row has already shown that the end of the list
  // is drawn.
  expect(await page.getByRole('listitem').count()).toBeLessThan(60)

  // The keys go on from the row that was tapped, so one step up from 100000 must give 99999.
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('Enter')
  await expect(page).toHaveTitle('"Well 99999"')
})

test('an enlarged photo still covers its page when the device is turned', async ({ context }) => {
  const page = await open(context)
  await page.evaluate(() => components.showPhoto())
  const photo = page.locator('img')
  await expect(photo).toBeVisible()
  for (let step = 0; step < 6; step++) await page.getByRole('button').press('+')
  // Pulls the enlarged photo to the right, which brings its left edge near that of the page.
  await stroke(page, [
    { x: 60, y: 400 },
    { x: 360, y: 400 },
  ])
  const left = async () => (await photo.boundingBox())!.x
  expect(await left()).toBeGreaterThan(-200)
  await page.setViewportSize({ width: 844, height: 390 })
  // The shift was made in the narrow view. In the wide one the photo's edge must lie on the page's
  // edge, since a value above 0 would be a bare strip. Polling gives the new layout time.
  await expect.poll(left).toBeCloseTo(0, 0)
})

test('two photos may be chosen: one of the application, one of the device, and no third', async ({
  context,
}) => {
  const page = await open(context)
  await page.evaluate(() => components.chooseTwo())
  await page.getByRole('button', { name: 'Quorvi (3)' }).tap()
  const photo = (name: string) => page.getByRole('checkbox', { name: `${name}.png` })
  await photo('A').tap()
  await photo('B').tap()
  await photo('C').tap()
  const limit = page.getByRole('alertdialog')
  await expect(limit).toContainText('You can only choose 2 photos at most')
  await limit.getByRole('button').tap()
  await expect(photo('C')).not.toBeChecked()
  // A second tap takes B out again, which leaves one place for the photo of the device.
  await photo('B').tap()
  await page.getByRole('button', { name: 'Back' }).tap()

  // The wait has to begin before the tap, or the event could pass unheard. It is awaited only once
  // the tap is done.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Choose from album' }).tap()
  await (await chooser).setFiles({
    name: 'gate.jpg',
    mimeType: 'image/jpeg',
    buffer: Buffer.from('a photo'),
  })
  await page.getByRole('button', { name: 'Add (2/2)' }).tap()
  // `title()` reads at once, so the test first waits until the title holds the answer.
  await expect(page).toHaveTitle(/gate/)
  const [own, taken] = JSON.parse(await page.title())
  expect(own).toBe('/Quorvi/Common/Images/A.png')
  // The photo is stored as a copy in the user's folder, with eight more characters in its name.
  // The next check compares its length, 7, with what was handed over.
  expect(taken).toMatch(/^\/Quorvi\/User\/Customer\/Data\/Media\/gate_\w{8}\.jpg$/)
  expect(await page.evaluate((path) => components.read(path), taken)).toBe('a photo'.length)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('owners ask a page, its header, a dialog and a compass for what these promise', async ({ context }) => {
  const page = await open(context)
  await page.setViewportSize({ width: 844, height: 390 })
  await page.evaluate(() => {
    components.setMapOpen(true)
    components.showOwned()
  })
  const width = async () => (await page.getByRole('banner').boundingBox())!.width
  await expect.poll(width).toBeLessThan(600)
  // The window keeps its size here, so the header can only grow because the map is closed and the
  // page is told to look again.
  await page.evaluate(() => {
    components.setMapOpen(false)
    components.handles.page.current!.onOrientationChange()
  })
  await expect.poll(width).toBeGreaterThan(800)

  // Functions can't be passed into the page, so the counting is done there. The call without an
  // argument must neither throw nor count.
  const wentBack = await page.evaluate(() => {
    let count = 0
    const { header } = components.handles
    header.current!.handleBack({ goBack: () => void count++ })
    header.current!.handleBack()
    return count
  })
  expect(wentBack).toBe(1)

  // Where no scene is, the next look at its heading turns the needle back.
  const isTurned = () =>
    page.evaluate(async () => {
      // Set and read in one go, since the needle may be turned back between two polls. Each poll
      // sets it anew.
      components.handles.buttons.current!.setCompass(30)
      // The first callback runs before its frame is painted; the second comes after that.
      await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))
      return document.querySelector('[aria-label="Turn to the north"] [style*="rotate(30deg)"]') !== null
    })
  await expect.poll(isTurned).toBe(true)

  const state = () => page.evaluate(() => components.handles.dialog.current!.getState())
  await page.evaluate(() => components.handles.dialog.current!.setDialogVisible(true))
  // A tap would press and release at once. Holding the mouse button down keeps the pressed state
  // long enough to be read, and the release must clear it without closing the dialog.
  await page.getByRole('button', { name: 'Confirm' }).hover()
  await page.mouse.down()
  await expect.poll(state).toEqual({ visible: true, confirmPress: true, cancelPress: false })
  await page.mouse.up()
  await expect.poll(state).toEqual({ visible: true, confirmPress: false, cancelPress: false })
})

test('what only tools open over a map answers to fingers', async ({ context }) => {
  await context.grantPermissions(['geolocation', 'local-network-access'])
  await context.setGeolocation({ longitude: 10.002, latitude: 50.001 })
  // Pages of one context share their storage, so the map made here is there for the page opened
  // later.
  const maker = await openScript(context, 'field.ts')
  await maker.evaluate(() => field.makeFieldMap('MAP_EDIT'))
  await maker.close()
  const page = await open(context)
  await page.evaluate(() => components.showSection('MapParts'))
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const says = (text: string) => expect(page.getByText(text)).toBeVisible()

  await tap('functionExample')
  await tap('FieldMap')
  await says('Switch Successfully')
  await tap('setSaveMapDialogVisible')
  await expect(page.getByRole('textbox')).toHaveValue('FieldMap')
  await page.getByRole('textbox').fill('Harbour')
  await page.getByRole('banner').getByRole('button', { name: 'Save' }).tap()
  await says('Saved Successfully')
  await tap('functionExample')
  await expect(page.getByRole('button', { name: 'Harbour' })).toBeVisible()
  await tap('Cancel')

  await tap('setInputDialogVisible')
  await page.getByRole('textbox', { name: 'Name' }).fill('Pump')
  await tap('Yes')
  // The quotation marks belong to the expected text, as answers are shown as JSON.
  await says('"Pump"')

  await tap('TaggingInputs')
  await page.getByRole('textbox', { name: 'Remarks' }).fill('leaks')
  await tap('notes')
  await says('"tools_remarks":"leaks"')
  await tap('Cancel')

  await tap('Menu')
  await expect(page.getByRole('tab', { name: 'Layer' })).toBeInViewport()
  await tap('Menu')
  // The closed menu stays in the document beside the screen, so its place is checked and not its
  // presence.
  await expect(page.getByRole('tab', { name: 'Layer' })).not.toBeInViewport()

  await tap('MenuAlertDialog')
  await page.getByRole('radio', { name: 'M' }).tap()
  await expect(page.getByRole('radio', { name: 'M' })).toBeChecked()
  await page.touchscreen.tap(20, 20)
  await expect(page.getByRole('radio')).toHaveCount(0)

  await tap('AIMapSuspensionDialog')
  await says('Tap the screen to place the map')
  await tap('Start')
  await tap('Cancel')

  await tap('LocationView')
  await tap('My position')
  // The end of the route is the position granted above, written with six decimals.
  await expect.poll(() => page.evaluate(() => components.routeEnd())).toBe('Destination(10.002000,50.001000)')
  await tap('AnalystMapRecommend')
  await page.getByRole('listitem').filter({ hasText: 'Gate 2' }).getByRole('button').tap()
  await says('"Gate 2"')
  await expect(page.getByText('Gate 1')).not.toBeInViewport()

  await tap('getThemeMapStartCreate')
  for (const step of ['Unique Values Map', 'Field', 'Parcels', 'value']) await tap(step)
  await says('Created Successfully')
  await tap('getColorGradientType')
  await tap('Blue Red Gradient')
  await expect.poll(() => page.evaluate(() => components.themeColors())).toEqual(['#1E50D0', '#E02020'])
  await tap('Commit')
  await tap('Switch Map')
  await says('"mapChange"')
  await tap('ModifiedDialog')
  await tap('Yes')
  await says('"kept"')

  await tap('getLayers')
  const roads = page.getByRole('listitem').filter({ hasText: 'Roads@Field' })
  // Raw touches reach only what lies in the viewport, so the row is brought there before its box
  // is read.
  await roads.scrollIntoViewIfNeeded()
  const { x, y, width } = (await roads.boundingBox())!
  await stroke(page, [
    { x: x + width - 90, y: y + 20 },
    { x: x + 20, y: y + 20 },
  ])
  await says('"Roads@Field"')
  await tap('Remove Roads@Field')
  await expect(roads).toHaveCount(0)
  const wells = page.getByRole('radio', { name: 'Wells@Field' })
  await wells.tap()
  await expect(wells).toBeChecked()
  await tap('Menu Wells@Field')
  await page.getByRole('menuitem', { name: '1:5,000', exact: true }).tap()
  await says('Set Successfully')
  await tap('Delete')
  await says('"delete"')

  await page.getByRole('checkbox', { name: 'Towers' }).tap()
  await says('"layers":[]')
  await tap('Next')
  await page.getByRole('switch', { name: 'Clip inner' }).tap()
  await page.getByRole('textbox', { name: 'Height' }).fill('52')
  // The height must arrive as a number, not as text, and in this order, because the text is
  // compared as a piece of JSON.
  await says('"height":52,"clipInner":false')

  await page.getByRole('combobox', { name: 'section' }).selectOption('Pickers')
  await tap('PopSwitchList')
  await tap('Next')
  await page.getByRole('dialog').getByRole('option', { name: 'Line' }).tap()
  await tap('Add')
  await says('["1 : 2,500","Line"]')

  await page.getByRole('combobox', { name: 'section' }).selectOption('Media')
  await tap('ImageViewer')
  await tap('Load Origin(2.29MB)')
  await says('"Bo"')
  await tap('Back')

  await page.getByRole('combobox', { name: 'section' }).selectOption('AnalysisParts')
  await page.getByRole('textbox', { name: 'Angle' }).fill('400')
  await page.getByRole('textbox', { name: 'Angle' }).press('Enter')
  // Enter holds the angle to 360, while the field still gives the 400 that was typed.
  await says('"360"')
  await tap('getInputText')
  await says('"400"')
  await expect(page.getByRole('textbox')).toHaveCount(1)
  // `force` skips Playwright's wait until the button can be operated.
  await page.getByRole('button', { name: 'Region' }).tap({ force: true })
  await says('No layers')
  await tap('PopModalList')
  // Depth is ticked, then Flow, then Depth is cleared and ticked again. The answer follows the
  // order of ticking, so Flow comes first.
  for (const name of ['Depth', 'Flow', 'Depth', 'Depth']) await page.getByRole('checkbox', { name }).tap()
  await tap('Take')
  await says('["Flow","Depth"]')
})

test('what pages of the user’s data are made of serves others, too', async ({ context }) => {
  const page = await open(context)
  await page.evaluate(() => components.showSection('Data'))
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const says = (text: string) => expect(page.getByText(text, { exact: true })).toBeVisible()

  // Logos take the place of the account.
  await expect(page.getByRole('banner').first().getByRole('button')).toHaveText(['Search'])
  await page.getByRole('checkbox', { name: 'Valves' }).tap()
  await expect(page.getByRole('checkbox', { name: 'Valves' })).toBeChecked()
  await says('{"name":"Valves.sym","checked":true}')
  await tap('ShareModal')
  await tap('Contacts')
  await says('"actionOfFriend"')
  await tap('ArithmeticModeList')
  await tap('Registration quadratic')
  await says('{"title":"Registration quadratic","arithmeticMode":2}')

  await tap('Menu: Trees')
  await page.getByRole('menuitem', { name: 'getItemPopupData' }).tap()
  await says('"Trees.sym"')
  await page.getByRole('checkbox', { name: 'Parks' }).tap()
  await tap('Menu')
  await page.getByRole('menuitem', { name: '_getSelectedList' }).tap()
  await says('["Parks.bru"]')
  await tap('Menu')
  await page.getByRole('menuitem', { name: '_batchDelete' }).tap()
  await tap('Yes')
  await expect(page.getByRole('checkbox', { name: 'Parks' })).toHaveCount(0)

  await tap('setBaseMap')
  await says('Old town')
  await expect(page.getByRole('textbox', { name: 'Map Name' })).toHaveValue('Old town')
  await page.getByRole('textbox', { name: 'Map Name' }).fill('Town')
  await page
    .getByRole('textbox', { name: 'Please enter the Service Address' })
    .fill(`${process.env.QUORVI_MAPS}/wmts`)
  await tap('Confirm')
  // Without a type the form is refused but keeps its entries, so choosing one is enough for the
  // second try.
  await says('Please select: Datasource type')
  await page.getByRole('radio', { name: 'OGC' }).tap()
  await tap('Confirm')
  await page.getByRole('radio', { name: 'parks' }).tap()
  await tap('Save')
  // The match is exact, as a partial one ignores case and would also accept Old town.
  await says('Town')
})
