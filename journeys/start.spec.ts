/*
 * Follows the start of the application, both when it goes well and when something it relies on is
 * missing: the network, file storage, the database, a newer browser or a secure address. The
 * faults are put in place before the page is opened, by routes that answer wrongly or by scripts
 * that alter the browser's own objects. The tests then look for what the user is told and, where
 * the start can go on, whether Home and the map still work.
 */
import { expect, test } from './fixtures/app'
import { agree, back, choose } from './fixtures/home'

test.describe('on a French device', () => {
  test.use({ locale: 'fr-FR' })

  test('the first start asks for agreement once, and prepares a guest @both', async ({ app }) => {
    let answer = () => {}
    // Holds back the agreement's text until answer() is called. The promise runs its function at
    // once, so answer is already the real one by the time the route is set.
    const network = new Promise<void>((resolve) => {
      answer = resolve
    })
    await app.context.route('**/OrvaneUserServiceAgreement*', (route) => network.then(() => route.continue()))
    await app.open()
    const agreement = app.page.getByRole('dialog', { name: '岱迩用户服务协议' })
    await app.control('EN').waitFor()
    // Measured while the text is still held back, to be compared with the place after it has
    // arrived.
    const place = await app.control('EN').boundingBox()
    answer()
    await expect(agreement.frameLocator('iframe').getByText('数据由您保管')).toBeVisible()
    await app.picture('agreement')
    // What a finger is just about to press doesn't move away.
    expect(await app.control('EN').boundingBox()).toEqual(place)
    await app.tap('Français')
    // In whichever language is chosen, the button stays disabled until the box is ticked.
    await expect(app.control("D'accord")).toBeDisabled()
    await app.tap('EN')
    await app.tap('中文')
    await expect(app.control('同意')).toBeDisabled()
    await app.page.getByRole('checkbox').tap()
    // The way back leads out, not to what lies under the agreement.
    await back(app)
    await expect(app.page).toHaveURL('about:blank')
    await app.page.goto(app.address)
    // Leaving did not count as agreeing, so the box has to be ticked again on the new visit.
    await app.page.getByRole('checkbox').tap()
    await app.tap('同意')
    await expect(agreement).toHaveCount(0)
    await expect(app.page.getByRole('banner')).toContainText('Orvane Quorvi')
    await app.picture('home')

    const account = await app.files.list('Quorvi/User/Customer')
    expect(account).toEqual(['Data/', 'DefaultData/', 'Environment/', 'ExternalData/', 'Log/'])
    expect(await app.files.list('Quorvi/User/Customer/Data')).toContain('Map/')
    // Proves that the agreement was remembered: after the restart Home appears and no dialog does.
    await app.restart()
    await expect(app.control('地图浏览')).toBeVisible()
    await expect(app.page.getByRole('dialog')).toHaveCount(0)
  })
})

test('a first start goes on by itself where a bad network has ended it', async ({ app, context }) => {
  const files = ['assets/index-*.js', 'data.worker*.js', 'painter.worker*.js', 'defaults/files.json']
  // Each file fails just once with a 502, and the next request for it gets through. The start
  // therefore has to ask again for scripts, workers and data alike.
  for (const file of files.map((name) => `**/${name}`))
    await context.route(file, (route) => route.fulfill({ status: 502 }), { times: 1 })
  await app.open()
  await agree(app)
  await app.tap('Map View')
  await expect(app.control('Zoom in')).toBeVisible()
})

test('a step of the start that fails leaves Home usable, and is told', async ({ app, context }) => {
  // Without a limit on its times, this route fails the file at each request, so the start can't
  // recover by trying again and has to go on without it.
  await context.route('**/defaults/files.json', (route) => route.abort())
  await app.open()
  await expect(app.page.getByRole('dialog').getByText('新帐户的初始数据')).toBeVisible()
  await app.tap('确定')
  await agree(app)
  await app.tap('Map View')
  await expect(app.control('Zoom in')).toBeVisible()
})

test('a browser that keeps no files says so at once', async ({ app, context }) => {
  await context.route('**/data.worker*.js', async (route) => {
    const script = await (await route.fetch()).text()
    // Placed ahead of the worker's own script, because init scripts run in pages and frames but
    // not in workers. Storage then refuses before the worker first asks for it.
    const refusal = 'navigator.storage.getDirectory = () => Promise.reject(new Error("private window"))'
    await route.fulfill({ body: `${refusal}\n${script}`, contentType: 'text/javascript' })
  })
  await app.open()
  await expect(app.page.getByRole('dialog').getByText('此浏览器不允许 Quorvi 保存文件')).toBeVisible()
})

test('a second tab says that it is one, and takes over with all settings', async ({ app, context }) => {
  await app.open()
  await agree(app)
  // Opening again moves app.page to the new tab, so the first one is kept here to see later that
  // it has given way.
  const first = app.page
  await app.open()
  await expect(app.page.getByText('Quorvi is open in another tab or window')).toBeVisible()
  await app.picture('second tab')
  await app.tap('Continue here')
  await expect(app.control('Map View')).toBeVisible()
  await expect(first.getByText('Quorvi is open in another tab or window')).toBeVisible()
  expect(context.pages()).toHaveLength(2)
})

test('after Exit another tab works at once, and the page that was left can start again', async ({ app }) => {
  await app.open()
  await agree(app)
  await choose(app, 'Exit')
  await app.tap('Confirm')
  await expect(app.page.getByText('Everything is saved')).toBeVisible()
  await app.picture('ended')
  const ended = app.page
  await app.open()
  await expect(app.control('Map View')).toBeVisible()
  await app.page.close()
  // Pressed on the kept page itself, as app still points to the tab that was just closed.
  await ended.getByRole('button', { name: 'Start again' }).tap()
  await expect(ended.getByRole('button', { name: 'Map View' })).toBeVisible()
})

test('a browser whose database never answers says so', async ({ app }) => {
  await app.context.addInitScript(() => {
    // The request is a bare event target that fires neither success nor error, so only a limit on
    // the waiting can bring up the message.
    IDBFactory.prototype.open = () => new EventTarget() as IDBOpenDBRequest
  })
  await app.open()
  await expect(app.page.getByText('Your data is still there')).toBeVisible()
  await app.picture('silent database')
})

test('on an iPad that is too old, the page says what to do', async ({ app }) => {
  // Takes away two features to pass for an old browser. Init scripts add up, so they are still
  // gone at the reload further down.
  await app.context.addInitScript(() => {
    Reflect.deleteProperty(Screen.prototype, 'orientation')
    Reflect.deleteProperty(AbortSignal, 'any')
  })
  await app.open()
  await expect(app.page.getByText('Quorvi needs a newer browser')).toBeVisible()
  await app.picture('old browser')

  // An even older one doesn't find its scripts: it takes no notice of the map that leads to them.
  await app.context.addInitScript(() => Object.defineProperty(navigator, 'language', { value: 'fr-FR' }))
  await app.context.route(`${app.address}/`, async (route) => {
    const response = await route.fetch()
    // With an unknown type the browser ignores the import map, and names that it should have led
    // to the real files end in a 404.
    await route.fulfill({
      response,
      body: (await response.text()).replace('type="importmap"', 'type="unknown"'),
    })
  })
  // Listening starts before the reload, so that the failed request can't slip by; awaiting it
  // proves that a script was really lost.
  const isLost = app.page.waitForResponse((response) => response.status() === 404)
  await app.page.reload()
  await isLost
  await expect(app.page.getByText('Quorvi a besoin d’un navigateur plus récent')).toBeVisible()
})

test('at an address where browsers keep nothing, the page says what to do', async ({ app }) => {
  // Imitates a page on plain http, where the context isn't secure and browsers offer no locks.
  await app.context.addInitScript(() => {
    Object.defineProperty(window, 'isSecureContext', { value: false })
    Object.defineProperty(navigator, 'locks', { value: undefined })
  })
  await app.open()
  await expect(app.page.getByText('Open it by https')).toBeVisible()
})
