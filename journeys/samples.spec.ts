/*
 * Plays journeys with the data that come along with the application: samples that are downloaded,
 * a town in the scene view, survey templates, and files shared by another application. Two of them
 * start a host of their own whose downloads stall after the first block until the test releases
 * them, so that the state in between can be looked at. The others use the app they are given, and
 * check working without a network and taking in shared files, both of which rest on the service
 * worker.
 */
import { readFile } from 'node:fs/promises'
import { createServer, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { builtFolder, home } from '../host/home.mjs'
import { withSamples } from '../host/samples.mjs'
import { giveOut } from '../host/server.mjs'
import { App, expect, test } from './fixtures/app'
import { colorsAt } from './fixtures/colorsAt'
import { agree, back } from './fixtures/home'

// How the application is kept on the device belongs to these journeys.
test.use({ serviceWorkers: 'allow' })

const samples = join(home, 'samples')
const map = 'Quorvi/User/Customer/Data/Map/LosAngeles.xml'

/** Gives out the application and its samples; most of each waits until it is released. */
async function listen(release: Promise<void>): Promise<Server> {
  const answer = withSamples(giveOut(builtFolder))
  const server = createServer((request, response) => {
    // Only downloads are held back, and before the answer begins, because its first write must
    // already go through the replaced method.
    if (request.url?.endsWith('/download')) holdBack(response, release)
    answer(request, response)
  })
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  return server
}

/** Lets the first block through at once. */
function holdBack(response: ServerResponse, release: Promise<void>): void {
  const write = response.write.bind(response) as (block: unknown) => boolean
  let hasBegun = false
  // Returning false tells a piping source to wait for drain, so the rest of the download stops
  // here. After the release the block is written and drain is emitted by hand, because the source
  // would otherwise go on waiting.
  response.write = (block: unknown) => {
    if (!hasBegun) {
      hasBegun = true
      return write(block)
    }
    void release.then(() => {
      write(block)
      response.emit('drain')
    })
    return false
  }
}

const addressOf = (server: Server) => `http://localhost:${(server.address() as AddressInfo).port}`

test('sample data arrive while the map is open, and are there the next time', async ({
  context,
}, testInfo) => {
  // The promise runs its function at once, so arrive already releases the download when listen is
  // called.
  let arrive = () => {}
  const host = await listen(
    new Promise((release) => {
      arrive = release
    }),
  )
  const app = new App(context, testInfo, addressOf(host))
  await app.open()
  await agree(app)
  await app.tap('Map View')
  // A locator searches anew at each use, so the same one shows later that the offer isn't made a
  // second time.
  const offer = app.page.getByRole('dialog').filter({ hasText: 'Data Download' }).last()
  await expect(offer).toContainText('PrecipitationOfUSA')
  await app.picture('offer')
  await app.tap('Download')
  await expect(app.page.getByText(/^\d+ km$/)).toBeVisible()
  await back(app)
  const bar = app.page.getByRole('progressbar', { name: 'Map View' })
  // The map has been left while the download stalls, so its progress must show on the home screen.
  // Releasing it earlier could make the bar vanish before it is seen.
  await expect(bar).toBeVisible()
  await expect(app.control('Zoom in')).toHaveCount(0)
  await app.picture('on its way')
  arrive()
  await app.says('PrecipitationOfUSA Done', { timeout: 60_000 })
  await expect(bar).toHaveCount(0, { timeout: 60_000 })
  expect(await app.files.read(map)).toBeDefined()
  // The whole listing is compared, so anything else left in the cache would fail here.
  expect(await app.files.list('Quorvi/Cache')).toEqual(['PrecipitationOfUSA_EXAMPLE/'])

  await app.tap('Map View')
  // Before the download any scale in km would do; 20 km belongs to the sample map that has
  // arrived.
  await expect(app.page.getByText('20 km')).toBeVisible()
  await app.picture('sample map')
  await expect(offer).toHaveCount(0)

  await app.tap('Start')
  await app.tap('Open Map')
  await app.tap('Sampledata')
  await app.tap('Download Tovela')
  await app.says('Tovela Done', { timeout: 60_000 })
  await app.picture('samples')
  await app.tap('Back')
  // Takes the entry that begins with Tovela, but not one where a comma follows the name.
  await app.press(app.page.getByRole('listitem').filter({ hasText: /^Tovela(?!,)/ }))
  await expect(app.page.getByText('200 m')).toBeVisible()
  expect(app.faults).toEqual([])
  host.closeAllConnections()
  host.close()
})

test('whoever opens the scene view stands in a town, and touches its houses', async ({
  context,
}, testInfo) => {
  // Triples the time limit, since single waits in this journey may last up to two minutes.
  test.slow()
  let release = () => {}
  const host = await listen(new Promise((resolve) => (release = resolve)))
  const app = new App(context, testInfo, addressOf(host))
  await app.open()
  await agree(app)
  await app.tap('Scene View')
  await app.tap('Download')
  await expect(app.page.getByRole('alert')).toContainText('Loading')
  await app.picture('town on its way')
  release()
  await app.says('Imported Successfully', { timeout: 60_000 })
  // Asks only that aria-busy is there, not for its value, so the scene is found both while it is
  // drawn and afterwards.
  const scene = app.page.locator('[aria-label="Scene"][aria-busy]')
  const tapAt = async (x: number, y: number) => {
    await expect(scene).toHaveAttribute('aria-busy', 'false', { timeout: 120_000 })
    await app.page.touchscreen.tap(x, y)
  }
  // The long house at the near end of the street, and then the sky.
  await expect(app.page.getByRole('alert')).toHaveCount(0, { timeout: 60_000 })
  await tapAt(115, 620)
  await expect(app.control('Attribute')).toHaveCount(0)
  await app.picture('town')
  await tapAt(100, 150)
  await app.tap('Attribute')
  await expect(app.page.getByText('street', { exact: true })).toBeVisible()
  await app.picture('house')

  // Over the river, with the roads that came along.
  await back(app)
  await app.tap('Tools')
  await app.tap('Path Analysis')
  await app.field('Choose starting point').fill('Gara')
  await app.press(app.page.getByRole('button', { name: /^Gara Tovela/ }))
  await app.field('Choose destination').fill('Muzeo')
  await app.press(app.page.getByRole('button', { name: /^Muzeo Tovela/ }))
  await expect(app.control('Tools')).toBeVisible()
  await expect(scene).toHaveAttribute('aria-busy', 'false', { timeout: 120_000 })
  await app.picture('path')
  // Thirty points in a row, x from 122 to 151. One of them in the expected colour is enough, so
  // the path may cross anywhere in between.
  const acrossTheBridge = Array.from({ length: 30 }, (_, n) => ({ x: 122 + n, y: 420 }))
  expect(await colorsAt(app.page, acrossTheBridge)).toContain('30 111 255')
  expect(app.faults).toEqual([])
  host.closeAllConnections()
  host.close()
})

test('a survey begins with a template that came along, and collects its kinds', async ({ app }) => {
  await app.open()
  await agree(app)
  await app.tap('Surveying')
  await app.tap('Start')
  await app.tap('New Map')
  await app.picture('templates')
  await app.press(app.page.getByRole('listitem').filter({ hasText: 'Tree survey' }))
  await app.tap('Confirm')
  await app.says('Created Successfully', { timeout: 30_000 })
  // The surroundings, not the world.
  await expect(app.page.getByText('2 km')).toBeVisible()
  await expect(app.control('Tools')).not.toBeInViewport()
  const tools = app.page.getByRole('toolbar').and(app.inReach)
  // The toolbar starts out of view; pressing the element right after it brings it in.
  await app.press(tools.locator('xpath=following-sibling::*'))
  await expect(app.control('Tools')).toBeInViewport()
  await app.tap('Collect')
  await app.tap('Hedges')
  await expect(app.control('Submit')).toBeVisible()
  await app.picture('collecting')

  await app.restart()
  await app.tap('Surveying')
  await expect(app.page.getByText('2 km')).toBeVisible()
  // Its kinds can be looked through and chosen again.
  await app.tap('Template')
  await app.press(app.page.getByText('Tree survey', { exact: true }))
  await app.tap('Complete')
  await expect(app.control('Hedges')).toBeVisible()

  // The copy that the map has for itself is no template of the account, and goes with its map.
  const templates = () => app.files.list('Quorvi/User/Customer/Data/Template')
  expect(await templates()).toEqual(['Collection/', 'Tree survey.xml'])
  await app.restart()
  await app.tap('Profile')
  await app.tap('Template')
  await expect(app.control('Tree survey')).toHaveCount(1)
  await app.picture('templates of the account')
  await back(app)
  await app.tap('Map')
  await app.tap('Menu: Tree survey')
  await app.tap('Delete Map')
  await app.tap('Yes')
  await app.says('Deleted Successfully')
  expect(await templates()).toEqual(['Collection/'])
})

test('without a network a module opens as ever', async ({ app }) => {
  await app.open()
  await agree(app)
  // Without an active service worker nothing could answer the restart once the network is gone.
  await app.page.evaluate(() => navigator.serviceWorker.ready)
  await app.offline()
  await app.restart()
  await app.tap('Map View')
  await expect(app.control('Zoom in')).toBeVisible()
  // Waits first, so that a late message would be among those looked through.
  await app.settled()
  expect(await app.page.evaluate(() => (window as unknown as { said: string[] }).said)).not.toContain(
    'Network Error',
  )
})

const places = `<kml xmlns="http://www.opengis.net/kml/2.2"><Document>
  <Placemark><name>Well</name><Point><coordinates>-118.2,34.1</coordinates></Point></Placemark>
</Document></kml>`

test('maps and data that another application shares are taken in after a question', async ({ app }) => {
  await app.open()
  await agree(app)
  // An active worker isn't enough here: it must also control this page, or the request to /share
  // would go past it to the host.
  await expect
    .poll(() => app.page.evaluate(() => navigator.serviceWorker.controller?.state))
    .toBe('activated')
  const archive = await readFile(join(samples, 'PrecipitationOfUSA_EXAMPLE.zip'))
  // Arguments are serialised on their way into the page, so the archive travels as a list of
  // numbers and becomes a file again there.
  await app.page.evaluate(
    async ([bytes, kml]) => {
      const form = new FormData()
      form.append('files', new File([new Uint8Array(bytes)], 'Los Angeles.zip'))
      form.append('files', new File([kml], 'Wells.kml'))
      await fetch('/share', { method: 'POST', body: form })
    },
    [[...archive], places] as const,
  )
  await app.restart()
  await expect(app.page.getByText('Import the data that was shared with Quorvi?')).toBeVisible()
  await app.tap('Yes')
  await app.says('Imported Successfully', { timeout: 60_000 })
  // The folder for shared files has to be gone after the import, so the question has nothing left
  // to ask about.
  expect(await app.files.list('Quorvi/Import')).toBeUndefined()
  expect(await app.files.list('Quorvi/User/Customer/Data/Datasource')).toContain('Wells.pqb')
  await app.tap('Map View')
  await expect(app.page.getByText('20 km')).toBeVisible()
})
