/*
 * Walks through Home and the pages around it: tiles, tabs, the way back, notices, layout and an
 * external receiver. Windows, insets and letter sizes are set through sessions with the browser's
 * own protocol, while init scripts imitate what this browser lacks and work only from the next
 * load on, hence the reloads. The numbers count on a page 390 wide and 844 high unless a journey
 * sets another size. Layout is judged by the boxes of controls and by `cutOff`, which has to find
 * nothing.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, test } from './fixtures/app'
import { colorsAt } from './fixtures/colorsAt'
import { cutOff } from './fixtures/cutOff'
import { agree, back, choose } from './fixtures/home'
import { MapScreen } from './fixtures/mapScreen'

test('a tile for each module that is built, in their order, and two quick taps open one page', async ({
  app,
}) => {
  await app.open()
  await agree(app)
  const names = ['AR Collection', 'Map View', 'Scene View', 'Surveying', 'Thematic Map', 'Data Processing']
  names.push('Add Applets')
  await expect(app.control('Contacts')).toHaveCount(0)
  const places = await Promise.all(names.map(async (name) => (await app.control(name).boundingBox())!))
  // Reading order: each tile lies lower than the one before, or at the same height and further
  // right. Tiles at (10, 100), (130, 100) and (10, 220) pass. The first has none before it.
  const inOrder = places.every((place, at) => {
    const before = places[at - 1]
    return !before || place.y > before.y || (place.y === before.y && place.x > before.x)
  })
  expect(inOrder).toBe(true)

  const { x, y } = places[0]!
  // Raw taps at one point, because a locator would look for its tile again and wait until it can
  // be tapped, and the second tap would no longer be quick.
  await app.page.touchscreen.tap(x + 40, y + 40)
  await app.page.touchscreen.tap(x + 40, y + 40)
  // A map that is still opening stays.
  await expect(new MapScreen(app).scale).toBeVisible()
  // One step back has to be enough. If two pages had opened, the second would still cover Home.
  await back(app)
  await expect(app.control('Map View')).toBeVisible()
  await app.tap('Add Applets')
  await expect(app.page.getByText('No applets have been published')).toBeVisible()
})

test('the back key closes page after page, then opens the menu of Home', async ({ app }) => {
  await app.open()
  await agree(app)
  await choose(app, 'Setting')
  await expect(app.control('Check Version')).toBeVisible()
  // Nobody would get it yet.
  await expect(app.control('Suggestion Feedback')).toHaveCount(0)
  await app.tap('About Quorvi')
  // The new page has taken over once the focus is inside it.
  await expect(app.page.locator('.card:focus-within').last()).toContainText('Privacy Policy')
  // The second of two quick taps meets the next page's button.
  await app.settled()
  await app.control('Back').dblclick()
  // Can only be tapped if the second click has left Settings open.
  await app.tap('About Quorvi')
  await app.tap('Privacy Policy')
  const heading = app.page.getByRole('banner').last()
  await expect(heading).toContainText('Privacy Policy')
  // The heading is looked up anew each time and is that of the topmost page, so this list is the
  // way in, backwards.
  for (const page of ['About Orvane Quorvi', 'Settings', 'Orvane Quorvi']) {
    await back(app)
    await expect(heading).toContainText(page)
    // Whoever works with a keyboard goes on where the page was left.
    if (page === 'Settings') await expect(app.control('About Quorvi')).toBeFocused()
  }
  await back(app)
  await expect(app.control('Exit')).toBeVisible()
  await back(app)
  await expect(app.control('Exit')).toHaveCount(0)

  const way = ['Map View', 'Setting', 'Coordinate System Settings', 'Transfer Method']
  for (const page of way) await app.tap(page)
  await expect(heading).toContainText('Transfer Method')
  const headings = app.page.getByRole('banner')
  // Home and the four pages opened on it make five headings, as covered pages stay in the
  // document. Each step back has to take away exactly one.
  for (const left of [4, 3, 2, 1]) {
    await back(app)
    await expect(headings).toHaveCount(left)
  }
  await expect(app.control('Map View')).toBeVisible()
})

test('every main tab keeps the bar that leads to the others', async ({ app }) => {
  await app.open()
  await agree(app)
  await app.tap('Profile')
  await expect(app.page.getByRole('tab', { name: 'Profile', selected: true })).toBeVisible()
  await app.picture('Profile')
  await back(app)
  await expect(app.control('Map View')).toBeVisible()
})

test.describe('on an iPhone', () => {
  test.use({ userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) Version/18.5 Safari/604.1' })

  test('the browser sends work to the home screen, once and before there is any', async ({ app }) => {
    const notice = () => app.page.getByText('Add to Home Screen')
    await app.open()
    await agree(app)
    await app.tap('Surveying')
    // Nothing has been collected in this browser yet, so there is nothing to export either. After
    // the file below exists, the same notice has to speak of it.
    await expect(notice()).not.toContainText('export')
    await app.picture('notice')

    // As if opened from there.
    await app.restart()
    // Apple's browser sets this property for pages opened from the home screen. It has to be there
    // before the application's own scripts run, hence the reload.
    await app.page.addInitScript(() => Object.defineProperty(navigator, 'standalone', { value: true }))
    await app.page.reload()
    await app.tap('Surveying')
    // Without this wait the restart could come before there is any work, and the notice would stay
    // as it was at first.
    await expect
      .poll(() => app.files.list('Quorvi/User/Customer/Data/Label'))
      .toContain('Label_Customer#.pqb')

    await app.restart()
    await app.tap('Surveying')
    await expect(notice()).toContainText('export')
    await app.tap('Continue here')
    await expect(app.control('Zoom in')).toBeVisible()

    await app.restart()
    await app.tap('Surveying')
    await expect(app.control('Zoom in')).toBeVisible()
  })
})

test.describe('beside another application', () => {
  test.use({ screen: { width: 1300, height: 1000 } })

  test('Home fits its window, also when that changes', async ({ app }) => {
    await app.open()
    await agree(app)
    const tablet = await app.context.newCDPSession(app.page)
    // Only the window changes its width. The screen stays 1300 by 1000, as on a tablet that shows
    // two applications side by side.
    const hasWidth = (width: number) =>
      tablet.send('Emulation.setDeviceMetricsOverride', {
        ...{ width, height: 844, screenWidth: 1300, screenHeight: 1000 },
        ...{ deviceScaleFactor: 1, mobile: true, screenOrientation: { type: 'landscapePrimary', angle: 90 } },
      })
    /** What the tiles leave free at the left and right edge. */
    const margins = async (width: number) => {
      const left = (await app.control('Map View').boundingBox())!
      const right = (await app.control('Scene View').boundingBox())!
      // The smaller side counts. It turns negative where a tile sticks out of the window, which
      // fails like a margin that is too narrow.
      return Math.min(left.x, width - right.x - right.width)
    }
    expect(await margins(390)).toBeGreaterThan(10)

    await hasWidth(1300)
    const tabs = app.page.getByRole('tablist')
    await expect(tabs).toHaveCSS('flex-direction', 'column')
    // Narrow again without a reload, so the page has to follow the change by itself.
    await hasWidth(507)
    await expect(tabs).toHaveCSS('flex-direction', 'row')
    expect(await margins(507)).toBeGreaterThan(10)
  })
})

/** Lays a keyboard over the page, as Apple's browser does; the others make the page lower. */
const layKeyboard = (page: Page, height: number) =>
  page.evaluate((covered) => {
    // `innerHeight` stays as it is and only the visible part shrinks. Redefining a property tells
    // nobody, so the event has to be sent by hand, and `configurable` lets this be called again.
    Object.defineProperty(visualViewport, 'height', { value: innerHeight - covered, configurable: true })
    visualViewport!.dispatchEvent(new Event('resize'))
  }, height)

test('pages end above the bar of the device, and above a keyboard that lies over them', async ({ app }) => {
  await app.open()
  const device = await app.context.newCDPSession(app.page)
  await device.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: 34 } })
  await agree(app)
  // Waits for rest first, because a page that still slides in would give a box from the middle of
  // its way.
  const endOf = async (control: Locator) => {
    await app.settled()
    const { y, height } = (await control.boundingBox())!
    return y + height
  }
  expect(await endOf(app.control('Profile'))).toBe(844 - 34)

  await app.tap('My Account')
  expect(await endOf(app.control('Log in'))).toBe(844 - 34)
  await app.tap('Log in')
  const server = app.field()
  await server.tap()
  await layKeyboard(app.page, 650)
  // With 650 covered, 194 are left, and the field has to end within them.
  expect(await endOf(server)).toBeLessThanOrEqual(844 - 650)
  await app.picture('keyboard')
  await server.blur()
  // The smaller visible height is still set at this point. It is the lost focus that has to give
  // the page its full height back.
  await expect(app.page.locator('#root')).toHaveCSS('height', `${844 - 34}px`)
})

test('every language reaches Home with nothing cut off', async ({ app }) => {
  await app.open()
  await app.page.setViewportSize({ width: 360, height: 640 })
  await agree(app)
  // The words by which the controls are found now. Each round uses those of the language before
  // and then takes over its own.
  let [menu, language, save] = ['Menu', 'Language', 'Save']
  // Each row has the language's own name and then its words for the menu, the language and saving.
  // English stands last, so the journey also comes back to where it began.
  const next = [
    ['Français', 'Menu', 'Langue', 'Enregistrer'],
    ['Türkçe', 'Menü', 'Dil', 'Kaydet'],
    ['العربية', 'القائمة', 'اللغة', 'حفظ'],
    ['日本語', 'メニュー', '言語', '保存'],
    ['中文', '菜单', '语言', '保存'],
    ['English', 'Menu', 'Language', 'Save'],
  ] as const
  for (const [name, ...words] of next) {
    await app.tap(menu!)
    await app.tap(language!)
    await app.tap(name)
    await app.tap(save!)
    ;[menu, language, save] = words
    await expect(app.control(menu)).toBeVisible()
    // The choice has closed again. Otherwise its list would be measured instead of Home.
    await expect(app.page.getByRole('radio')).toHaveCount(0)
    await app.picture(name)
    expect(await cutOff(app.page), name).toEqual([])
    for (const across of [
      { width: 1280, height: 800 },
      { width: 780, height: 360 },
    ]) {
      await app.page.setViewportSize(across)
      await expect(app.page.getByRole('tablist')).toHaveCSS('flex-direction', 'column')
      expect(await cutOff(app.page), `${name}, ${across.width} across`).toEqual([])
    }
    // The next language is chosen on the narrow page again, where the bar lies across.
    await app.page.setViewportSize({ width: 360, height: 640 })
  }
})

test('letters are as large as the browser has them set, and nothing is cut off', async ({ app }) => {
  const letters = () =>
    app.page
      .getByText('Surveying', { exact: true })
      .evaluate((title) => Number.parseFloat(getComputedStyle(title).fontSize))
  await app.open()
  await agree(app)
  const usual = await letters()
  const browser = await app.context.newCDPSession(app.page)
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 20 } })
  await app.page.reload()
  await expect(app.control('Surveying')).toBeVisible()
  // The browser's usual size is 16, and 20 / 16 = 1.25. A title of 14 px has to become 17.5 px,
  // which letters set in fixed pixels would not.
  expect(await letters()).toBeCloseTo(usual * 1.25, 1)
  expect(await cutOff(app.page)).toEqual([])
  await choose(app, 'Setting')
  await expect(app.control('About Quorvi')).toBeVisible()
  await app.settled()
  expect(await cutOff(app.page)).toEqual([])
})

/** A receiver on a cable that says again and again that it stands in the Amazon forest. */
const plugIn = (page: Page) =>
  page.addInitScript(() => {
    // NMEA writes degrees and minutes as one number: 0500.0000,S is 5° 00' south and 06200.0000,W
    // is 62° 00' west. The two digits after the star are a checksum over the sentence, so another
    // position needs another checksum.
    const sentence = new TextEncoder().encode(
      '$GNGGA,081836.00,0500.0000,S,06200.0000,W,4,12,0.8,45.2,M,-9.2,M,1.0,0000*7C\r\n',
    )
    const port = {
      readable: new ReadableStream({
        // The stream never ends, and a new copy comes every 200 ms, so whoever begins to read late
        // still gets a position.
        start: (line) => void setInterval(() => line.enqueue(sentence), 200),
      }),
      // The list shows these two as four hexadecimal digits each, so 0x1a9 becomes 01a9 in the
      // name tapped below.
      getInfo: () => ({ usbVendorId: 0x1546, usbProductId: 0x1a9 }),
      open: async () => {},
      close: async () => {},
    }
    // Kept in the page's storage, as a browser remembers a permission: before the first request
    // `getPorts` gives nothing, and after a reload it gives the port without asking.
    const isAllowed = () => localStorage.getItem('allowed') !== null
    const serial = {
      getPorts: async () => (isAllowed() ? [port] : []),
      async requestPort() {
        localStorage.setItem('allowed', '')
        return port
      },
    }
    Object.defineProperty(navigator, 'serial', { value: serial })
  })

test('an external receiver tells the map where it is, also after a restart', async ({ app }) => {
  await app.open()
  await plugIn(app.page)
  await app.page.reload()
  await agree(app)
  await choose(app, 'Setting')
  await app.tap('Location Device')
  await app.tap('USB 1546:01a9')
  await app.tap('Save')
  await expect(app.page.getByRole('banner').last()).toContainText('Settings')
  // From here on nobody chooses the receiver again. The application has to find it by what it
  // saved.
  await app.page.reload()
  await app.tap('Map View')
  await expect(app.page.getByText('2000 km')).toBeVisible()
  const middle = async () => (await colorsAt(app.page, [{ x: 195, y: 430 }]))[0]
  // The colour may only be taken from a finished map. An empty canvas would also differ from the
  // forest later, and the check would prove nothing.
  await new MapScreen(app).painted()
  const sea = await middle()
  await app.tap('My position')
  await expect.poll(middle).not.toBe(sea)
})
