/*
 * These tests send maps and data from one device to the server and follow them to another device,
 * to another account or to somebody without one. `app` and `second` are the two devices. Tests
 * that need content first call `bringTown`, which leaves the sample town imported. Failures are
 * produced by routes that answer or abort a single request, so the next attempt reaches the real
 * server. The last test goes the same way with a portal instead of the team's server.
 */
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { BlobReader, Uint8ArrayReader, Uint8ArrayWriter, ZipReader, ZipWriter } from '@zip.js/zip.js'
import { home } from '../host/home.mjs'
import type { App } from './fixtures/app'
import { colorsAt } from './fixtures/colorsAt'
import { agree, back, choose } from './fixtures/home'
import { portalPassword } from './fixtures/portalServer'
import { stroke } from './fixtures/stroke'
import { begin, expect, register, test } from './fixtures/team'

const archive = join(home, 'samples/Tovela_EXAMPLE.zip')
const endless = join(home, 'journeys/fixtures/data/endless.gpkg')
/**
 * Sharing, importing and analysing may take up to a minute before their message is missed.
 */
const patiently = { timeout: 60_000 }

/**
 * Needs a screen that shows `Profile`, and ends on the import page.
 */
async function openImport(app: App): Promise<void> {
  await app.tap('Profile')
  await app.tap('Import')
}

/** The town of the samples, as somebody has sent it. */
async function bringTown(app: App): Promise<void> {
  await openImport(app)
  // The listener has to exist before the tap: an event that fires earlier would be lost, and the
  // wait would time out.
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('Add files')
  await (await chooser).setFiles(archive)
  await app.tap('Tovela')
  await app.tap('Import Data')
  await app.says('Imported Successfully', patiently)
  // One step back from the import page, to where the callers go on with `Map`, `Data` or `Home`.
  await back(app)
}

test('a map that is shared comes to another device, and is published for those without one', async ({
  app,
  second,
}) => {
  const ann = await register('Ann')
  await begin(app, ann)
  await bringTown(app)
  await app.tap('Map')
  await app.tap('Menu: Tovela')
  await app.tap('Share Map')
  await app.picture('targets')
  await app.tap('Online')
  await app.picture('question')
  await app.tap('Share')
  await app.says('Shared Successfully', patiently)
  // Nothing of it is left but what the user has.
  await expect.poll(() => app.files.list('.unfinished')).toEqual([])

  // The second device signs in with the same account, so the map is found there without having
  // been published.
  await begin(second, ann)
  await openImport(second)
  await second.tap('Tovela')
  await second.picture('online data')
  await second.tap('Import Data')
  await second.says('Imported Successfully', patiently)
  await expect.poll(() => second.files.list('.unfinished')).toEqual([])
  await second.tap('Tovela')
  await second.tap('Publish')
  await second.says(/Published Successfully\s+So far only you can see the service/)
  await back(second)
  await second.tap('Map')
  await expect(second.control('Tovela')).toBeVisible()
  await back(second)

  // What can't be listed without a network is read again when the list is pulled down.
  await second.page.route('**/mycontent/services.rjson*', (route) => route.abort(), { times: 1 })
  await second.tap('Service')
  await expect(second.page.getByText('Network error, please try again later')).toBeVisible()
  await second.settled()
  // Pulls 200 pixels downwards. The route above aborts one request only, so the one that this pull
  // causes gets through.
  await stroke(second.page, [
    { x: 150, y: 250 },
    { x: 150, y: 450 },
  ])
  // A locator is looked up anew at each use, so a section can be named before it is on the screen.
  const section = (name: string) => second.page.getByRole('group', { name }).and(second.inReach)
  // Without `exact` the name would also match the button `Menu: Tovela`, as names are otherwise
  // compared by parts.
  await expect(section('Private Service').getByRole('button', { name: 'Tovela', exact: true })).toBeVisible()
  await second.settled()
  await second.picture('services')
  await second.tap('Tovela')
  await second.picture('maps')
  await second.tap('Tovela')
  const page = second.page.frameLocator('iframe')
  await expect(page.locator('canvas').first()).toBeVisible()
  await second.settled()
  await second.picture('a private map')
  await back(second)
  await expect(section('2D Map')).toBeVisible()
  await second.settled()
  await back(second)

  await second.tap('Menu: Tovela')
  await second.tap('Set as Public Service')
  await expect(section('Public Service').getByRole('button', { name: 'Tovela', exact: true })).toBeVisible()
  // The refusal has status 200, the default of `fulfill`; only `succeed` in the body tells that
  // nothing was deleted. The route serves one request, so the second `Delete` is answered by the
  // server.
  const refuse = { json: { succeed: false } }
  await second.page.route('**/mycontent/services/*', (route) => route.fulfill(refuse), { times: 1 })
  await second.tap('Menu: Tovela')
  await second.tap('Delete')
  await second.says('Failed to Delete')
  await second.tap('Menu: Tovela')
  await second.tap('Delete')
  await second.says('Deleted Successfully')
  await expect(section('Public Service').getByText('No Service')).toBeVisible()
})

test('the open map is shared as it looks; what fails is said, and can be tried again; others find it', async ({
  app,
  second,
}) => {
  // The name of the account becomes part of the map's name below, by which the test finds its own
  // upload among others.
  const ann = await register('Ann')
  await begin(app, ann)
  await bringTown(app)
  await app.tap('Home')
  await app.tap('Map View')
  // Another sample is offered, and not wanted.
  await app.tap('Cancel')
  // Runs three times from the same screen: for a lost connection, a full server and a success.
  // Each failure therefore has to leave the open map as it was, with `Share` in reach.
  const share = async () => {
    await app.tap('Share')
    await app.tap('Online')
    await app.field().fill(`Town of ${ann.name}`)
    await app.tap('Confirm')
    await app.press(app.page.getByRole('dialog').getByRole('button', { name: 'Share' }).last())
  }
  await app.page.route('**/upload.rjson', (route) => route.abort(), { times: 1 })
  await share()
  await app.says('Failed to Share', patiently)
  // Unlike the aborted request, this one gets an answer. Status 507 stands for insufficient
  // storage, and the user is told the reason instead of just the failure.
  const full = { status: 507, json: { succeed: false } }
  await app.page.route('**/upload.rjson', (route) => route.fulfill(full), { times: 1 })
  await share()
  await app.says(/Failed to Share\n.*no room left for you on the server/, patiently)
  await app.picture('no room on the server')
  await app.settled()
  await app.picture('map')

  await share()
  await app.says('Shared Successfully', patiently)
  await app.picture('shared')
  await expect(app.page.getByRole('progressbar')).toHaveCount(0)

  // Everybody can fetch it.
  const web = `${process.env.QUORVI_TEAM}/online/web`
  const name = encodeURIComponent(`Town of ${ann.name}.zip`)
  // These requests come from the test's own process and carry no login, so whatever they find is
  // open to everybody.
  const { content } = await (await fetch(`${web}/datas.rjson?fileName=${name}`)).json()
  const file = await (await fetch(`${web}/datas/${content[0].id}/download`)).blob()
  const entries = await new ZipReader(new BlobReader(file)).getEntries()
  // A ZIP file can list directories as entries of their own; they are left out before the names
  // are compared.
  const names = entries.filter(({ directory }) => !directory).map(({ filename }) => filename)
  // Just these two files may lie under `published/`, and in this order, since arrays are compared
  // place by place.
  expect(names.filter((each) => each.startsWith('published/'))).toEqual([
    'published/1.png',
    'published/maps.json',
  ])
  expect(names.some((each) => each.endsWith('.pqb'))).toBe(true)

  await publish(app, content[0].id)
  await findAndImport(second, `Town of ${ann.name}`)
})

/** As the import centre and the list of services do. */
const publish = (app: App, id: string) =>
  app.page.evaluate(async (item) => {
    // Runs in the page, where a relative address leads to the server the page came from and the
    // page's cookies go along.
    const put = (path: string, body: unknown) =>
      fetch(`/online/web/${path}`, { method: 'PUT', body: JSON.stringify(body) })
    await put(`mycontent/datas/${item}/publishstatus.rjson?serviceType=RESTMAP,RESTDATA`, true)
    // Reading is granted to `GUEST`, because the second device looks for the map without logging
    // in.
    const entities = [{ entityType: 'USER', entityName: 'GUEST', permissionType: 'READ' }]
    await put('services/sharesetting.rjson', { ids: [item], entities })
  }, id)

/** Somebody without an account, on another device. */
async function findAndImport(app: App, town: string): Promise<void> {
  // Opens the application and agrees to its terms without `begin`, so no account is signed in.
  await app.open()
  await agree(app)
  // What is written meanwhile is there when the tab is opened.
  const articles = join(process.env.QUORVI_TEAM_DATA ?? '', 'articles')
  const wells = { id: 'wells', title: 'How to find a well', time: '2027-01-01', cover: '/icons/quorvi.svg' }
  // Both articles are listed, but only `wells.html` is written. Opening this one leads to the
  // message that the page can't be loaded, and going back must still show the list.
  const unwritten = { ...wells, id: 'unwritten', title: 'How to dig one' }
  await writeFile(join(articles, 'zhidao.geojson'), JSON.stringify([wells, unwritten]))
  await writeFile(join(articles, 'wells.html'), 'Where the grass is green.')
  // The academy's address points to the article on wells, so the same sentence is expected there
  // and in the article itself.
  await writeFile(join(articles, 'sites.json'), JSON.stringify({ academy: '/online/articles/s/wells' }))
  await app.tap('Explore')
  await app.tap('GIS Academy')
  await expect(app.page.frameLocator('iframe').getByText('Where the grass is green.')).toBeVisible()
  await app.settled()
  await back(app)
  await app.picture('explore')
  // The team names no forum, and nobody has written news.
  await expect(app.control('Orvane Forum').or(app.control('Orvane Group'))).toHaveCount(0)
  // The mark is part of the name before the articles are read; afterwards the control is looked up
  // without it.
  await app.tap('Orvane Know ●')
  await app.tap('How to find a well')
  await expect(app.page.frameLocator('iframe').getByText('Where the grass is green.')).toBeVisible()
  await app.settled()
  await back(app)
  await app.tap('How to dig one')
  await expect(app.page.getByText("This page can't be loaded")).toBeVisible()
  await back(app)
  await expect(app.control('How to find a well')).toBeVisible()
  await back(app)
  await expect(app.control('Orvane Know')).toBeVisible()

  await app.tap('Public Map')
  await app.tap(town)
  await app.picture('maps of it')
  await back(app)
  await app.settled()
  await app.picture('public maps')
  await back(app)

  // Further pages also come to a screen that the first one doesn't fill.
  await app.page.route('**/datas.rjson*', (route) =>
    route.continue({ url: route.request().url().replace('pageSize=9', 'pageSize=3') }),
  )
  // With three entries to a page instead of nine, the sample still has to turn up without any
  // scrolling.
  await app.tap('Public Data')
  await expect(app.control('Download Tovela_EXAMPLE')).toBeVisible()
  await app.tap('Search')
  await app.field().fill(town)
  await app.press(app.page.getByRole('dialog').getByRole('button', { name: 'Search' }))
  // The pattern is anchored, so it counts the buttons that begin with `Download`, one for each
  // entry in reach. The town carries the name of its account, hence one hit.
  await expect(app.page.getByRole('button', { name: /^Download / }).and(app.inReach)).toHaveCount(1)
  await app.tap(`Download ${town}`)
  await app.says('You can import this data at Import', patiently)
  await app.tap('Import')
  await app.tap(town)
  await app.tap('Import Data')
  await app.says('Imported Successfully', patiently)
  await back(app)
  await app.settled()
  await app.picture('fetched')
}

test('what never comes in out of the cloud can be stopped', async ({ app }) => {
  await begin(app, await register('Ann'))
  // Hides the path of the same name at the top: here `archive` is a ZIP file being built in memory
  // around `endless.gpkg`.
  const archive = new ZipWriter(new Uint8ArrayWriter())
  await archive.add('endless.gpkg', new Uint8ArrayReader(await readFile(endless)))
  // Runs in the browser, so it can use nothing from the test but its argument. The file is
  // announced first; the `childID` in the answer is the address to which its bytes are then sent.
  const send = async (bytes: number[]) => {
    const mine = '/online/web/mycontent/datas'
    const headers = { 'Content-Type': 'application/json' }
    const announced = JSON.stringify({ fileName: 'Endless.zip', type: 'PQB' })
    const begun = await fetch(`${mine}.rjson`, { method: 'POST', headers, body: announced })
    const body = new FormData()
    body.append('file', new Blob([new Uint8Array(bytes)]), 'Endless.zip')
    // No content type is set here: the browser adds it itself, together with the boundary that
    // separates the parts of the form.
    await fetch(`${mine}/${(await begun.json()).childID}/upload.rjson`, { method: 'POST', body })
  }
  // Spread into plain numbers for the way into the browser, where `send` makes a `Uint8Array` of
  // them again.
  const content = [...(await archive.close())]
  await app.page.evaluate(send, content)

  await openImport(app)
  await app.tap('Endless')
  await app.tap('Import Data')
  // The import has to be running before it is stopped, otherwise the next tap on `Endless`
  // wouldn't offer `Cancel`.
  await expect(app.page.getByText('Importing', { exact: true })).toBeVisible()
  await app.tap('Endless')
  await app.tap('Cancel')
  // Stopping has two sides: the entry is no longer busy, and nothing half-written stays in
  // `.unfinished`.
  await expect(app.control('Endless')).toHaveAttribute('aria-busy', 'false')
  await expect.poll(() => app.files.list('.unfinished')).toEqual([])

  // Deleting asks nothing, so two of one name can be told apart.
  await app.page.evaluate(send, content)
  // The page is left and opened again before both uploads are expected in its list.
  await back(app)
  await app.tap('Import')
  await expect(app.control('Endless')).toHaveCount(2)
  await expect(app.control('Endless').first()).toHaveAccessibleDescription(/^\d+\/\d+\/\d+ \d\d:\d\d$/)
})

test('the team’s server analyses what somebody has shared, and somebody else sees it on the map', async ({
  app,
  second,
}) => {
  // Ann shares and Ben analyses, so the data must be reachable beyond the account that sent it.
  const [ann, ben] = [await register('Ann'), await register('Ben')]
  await begin(app, ann)
  await bringTown(app)
  await app.tap('Data')
  await app.tap('Menu: Tovela')
  await app.tap('Share Data')
  await app.tap('Online')
  await app.picture('share data')
  await app.tap('Share')
  await app.says('Shared Successfully', patiently)

  // `begin` isn't used here, because Ben logs in later through the form of the analysis itself.
  await second.open()
  await agree(second)
  await second.tap('Data Processing')
  await second.tap('Cancel')
  await second.tap('Analysis')
  await second.tap('Online Analysis')
  await second.tap('Density Analysis')
  await second.tap('Tolvik URL')
  // The form takes the host without a protocol. If `QUORVI_TEAM` is unset, `new URL('')` throws
  // and the test ends here.
  const { host } = new URL(process.env.QUORVI_TEAM ?? '')
  await expect(second.page.getByText(`eg: ${host}`)).toBeVisible()
  await second.field('Please enter server address').fill(host)
  await second.field('Please enter user name').fill(ben.name)
  await second.field('Please enter your password').fill(ben.password)
  await second.picture('login')
  // Whoever is quicker than the server waits for its list.
  await second.page.route('**/sharefile.json', async (route) => {
    await new Promise((later) => setTimeout(later, 3000))
    await route.continue()
  })
  await second.tap('Login')
  await second.tap('Source Dataset')
  await second.tap('Dataset')
  await second.settled()
  await second.picture('datasets')
  await second.tap('Trees (Tovela)')
  // The button is sought inside the dialog, since the page behind it has a `Done` of its own,
  // which is tapped once the dialog has gone.
  await second.press(second.page.getByRole('dialog').getByRole('button', { name: 'Done' }))
  await expect(second.page.getByRole('dialog')).toHaveCount(0)
  await second.tap('Done')
  await expect(second.control('Source Dataset')).toContainText('Trees (Tovela)')
  // A mesh of 0.1 m is refused with a message, and the form stays open so that 30 can be typed
  // over it.
  await second.field('Mesh Size (m)').fill('0.1')
  await second.tap('Analyze')
  await second.says('Please choose a greater mesh size or a smaller radius')
  await second.field('Mesh Size (m)').fill('30')
  await second.tap('Analyze')
  await second.says('Analysis successfully', patiently)
  const { width, height } = second.page.viewportSize()!
  // Five places on a diagonal through the middle. On a screen of 400 by 800 they run from (140,
  // 340) to (260, 460).
  const places = [-60, -30, 0, 30, 60].map((aside) => ({ x: width / 2 + aside, y: height / 2 + aside }))
  // Some of the town has more trees than the rest.
  await expect.poll(async () => new Set(await colorsAt(second.page, places)).size).toBeGreaterThan(2)
  await second.settled()
  await second.picture('result')
})

test('what an account keeps on a portal comes and goes the same way', async ({ app }) => {
  const portal = process.env.QUORVI_PORTAL ?? ''
  // Six random characters keep repeated runs from meeting the same account; the password is
  // derived from the name.
  const dora = `dora_${crypto.randomUUID().slice(0, 6)}`
  const fill = (field: string, text: string) => app.page.getByLabel(field, { exact: true }).fill(text)
  await app.open()
  await agree(app)
  await app.tap('My Account')
  await app.tap('Log in')
  await app.tap('Zandor')
  await fill('Please enter server address', portal)
  await app.tap('Next')
  await app.tap('Yes')
  await fill('Please enter user name', dora)
  await fill('Please enter your password', portalPassword(dora))
  await app.tap('Login')
  await app.tap('Profile')
  await app.tap('Data')
  await choose(app, 'Create Datasource')
  await app.field().fill('Field')
  await app.tap('Confirm')
  await app.tap('Menu: Field')
  await app.tap('Share Data')
  await app.tap('Zandor')
  await app.tap('Share')
  await app.says('Shared Successfully', patiently)
  await back(app)

  await app.tap('Import')
  await app.tap('Field')
  await app.tap('Import Data')
  await app.says('Imported Successfully', patiently)
  await app.tap('Field')
  await app.tap('Publish')
  await app.says('Published Successfully')
  await back(app)
  await app.tap('Data')
  // `Field` still exists on this device, so the imported copy is stored beside it under a new
  // name.
  await expect(app.control('Field_1')).toBeVisible()
  await back(app)

  await app.tap('Service')
  await app.tap('Menu: map_Field')
  await app.tap('Set as Public Service')
  await app.says('Set Successfully')
  await app.tap('Menu: map_Field')
  await app.tap('Delete')
  await app.says('Deleted Successfully')
  // Once for the private services and once for the public ones: both sections are empty again.
  await expect(app.page.getByText('No Service')).toHaveCount(2)
})
