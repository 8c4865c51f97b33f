/*
 * Here the scene pages are used through touches, labels and screenshots: flights, layers, houses
 * made from areas, imported models and tiles, and a browser without 3D graphics. SceneScreen wraps
 * the app fixture with the gestures and waits for a scene. Data is prepared first by a script page
 * in the same browser context, which is closed before the app opens and reads that data. Most
 * checks compare pictures, so they need drawn() or a poll to let the scene come to rest or change
 * first. What was saved is proved by restarting the app and opening the scene again.
 */
import type { Locator } from '@playwright/test'
import { TextReader, Uint8ArrayReader, Uint8ArrayWriter, ZipWriter } from '@zip.js/zip.js'
import { glb } from '../src/engine/scene/glb'
import { type App, test as base, expect } from './fixtures/app'
import { agree } from './fixtures/home'
import { openScript } from './fixtures/openScript'
import { stroke } from './fixtures/stroke'
import type { ScenePage } from './pages/scene'

declare const scene: ScenePage

/** The open scene, as a finger and an eye find it. */
class SceneScreen {
  constructor(private readonly app: App) {}

  /** Puts "Campus" with three towers on the device, and opens it from Home. */
  async start(): Promise<void> {
    // The script page writes into the storage of the app's own context, so the app finds the scene
    // there when it opens.
    const page = await openScript(this.app.context, 'scene.tsx')
    await page.evaluate(() => scene.make('Campus'))
    await page.close()
    await this.app.open()
    await agree(this.app)
    await this.open()
  }
  async open(name = 'Campus'): Promise<void> {
    await this.app.tap('Scene View')
    await this.app.tap('Open Scene')
    await this.app.tap(name)
    await this.drawn()
  }
  /**
   * A restart drops what was only in memory, so whatever is seen afterwards was read from the
   * device.
   */
  async reopen(): Promise<void> {
    await this.app.restart()
    await this.open()
  }
  get view(): Locator {
    // Both attributes are asked for, so that another element labelled "Scene", such as a tab,
    // doesn't match.
    return this.app.page.locator('[aria-label="Scene"][aria-busy]')
  }
  async drawn(): Promise<void> {
    // The order matters: first the progress bar goes, then the scene reports that it is no longer
    // busy, which may take up to a minute, then the app itself settles. A picture taken earlier
    // could show a half drawn scene.
    await expect(this.app.page.getByRole('progressbar')).toHaveCount(0)
    await expect(this.view).toHaveAttribute('aria-busy', 'false', { timeout: 60_000 })
    await this.app.settled()
  }
  /** Shares of the width and the height. */
  async touch(right: number, down: number): Promise<void> {
    // For example, touch(0.5, 0.8) on a screen of 400 by 800 taps at 200, 640.
    const { width, height } = this.app.page.viewportSize()!
    await this.app.page.touchscreen.tap(width * right, height * down)
  }
  touchMiddleTower = () => this.touch(0.5, 0.51)
  async back(): Promise<void> {
    await this.app.tap('Back')
  }
  /** What the middle of the scene shows, without what lies around it. */
  picture = async (): Promise<string> => {
    // This is an arrow function because expect.poll gets it as a bare value, and a plain method
    // would lose its "this" there.
    const { width, height } = this.app.page.viewportSize()!
    // On a screen of 400 by 800 the clip runs from 100 to 290 across and from 290 to 490 down.
    // Controls near the edges stay out of it, so a change in them doesn't count as a change of the
    // scene.
    const clip = { x: width / 2 - 100, y: height / 2 - 110, width: 190, height: 200 }
    return (await this.app.page.screenshot({ clip })).toString('base64')
  }
}

/**
 * The fixture only wraps the app and opens nothing; each test that needs a scene prepares and
 * opens it itself.
 */
const test = base.extend<{ campus: SceneScreen }>({
  campus: ({ app }, use) => use(new SceneScreen(app)),
})

test('a flight is recorded from stops, flown, and there after the next start', async ({ app, campus }) => {
  await campus.start()
  // The picture to compare with is taken first, then poll takes new ones until one differs. A
  // scene that stands still makes this fail.
  const isMoving = async () => expect.poll(campus.picture).not.toBe(await campus.picture())
  await app.tap('Fly')
  await app.tap('Add Stops')
  // With no stop added yet, the app asks for one instead of flying.
  await app.tap('Fly')
  await app.says('Please add stop')
  await app.tap('Add Stops')
  await app.says('Added Successfully')
  // The stroke of 200 pixels moves the camera, so the second stop differs from the first and the
  // flight has a way to go.
  await stroke(app.page, [
    { x: 100, y: 500 },
    { x: 100, y: 300 },
  ])
  await app.tap('Add Stops')
  await app.says('Added Successfully')
  await app.tap('Fly')
  await isMoving()
  await app.tap('Pause')
  await campus.drawn()
  // The reference is taken only after drawn(), since parts of the scene may still be loading when
  // the flight pauses. Half a second later the picture must be the same to the byte.
  const paused = await campus.picture()
  await app.page.waitForTimeout(500)
  expect(await campus.picture()).toBe(paused)
  await app.tap('Cancel')

  await campus.reopen()
  await app.tap('Fly')
  // The recorded flight was never given a name: it is listed under the scene's name with a number
  // behind it.
  await app.tap('Campus_1')
  await app.tap('Start')
  await isMoving()
  await app.tap('Cancel')
  // A flight is kept by itself: nothing is asked.
  await campus.back()
  await expect(app.control('Map View')).toBeVisible()
})

/** A grey square, as a server of pictures sends it. */
const tile = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mM0NjauBwACjQEx0WYyLwAAAABJRU5ErkJggg==',
  'base64',
)

test('layers of a scene are hidden, flown to, added and removed, and stay so once saved @both', async ({
  app,
  campus,
  context,
}) => {
  // Addresses that end in .png get the square, all others a 404. Both answers carry the
  // cross-origin header, because without it the page could not read the answer or its status.
  await context.route('https://pictures.example/**', (route) =>
    /\.png$/.test(route.request().url())
      ? route.fulfill({
          body: tile,
          contentType: 'image/png',
          headers: { 'access-control-allow-origin': '*' },
        })
      : route.fulfill({ status: 404, headers: { 'access-control-allow-origin': '*' } }),
  )
  await campus.start()
  // Touching a tower takes the layer control away, and touching beside the towers brings it back.
  // The tower stays chosen all the same, as Attribute then still tells of Birch.
  await campus.touchMiddleTower()
  await expect(app.control('Layer')).toHaveCount(0)
  await campus.touch(0.5, 0.8)
  await expect(app.control('Layer')).toBeVisible()
  await app.settled()
  // This is the view before the camera goes to the layer; the poll below waits until the middle
  // looks different.
  const far = await campus.picture()
  await app.tap('Attribute')
  await expect(app.page.getByText('Birch')).toBeVisible()

  await app.tap('Layer')
  await app.tap('Menu Towers')
  await app.tap('Scale to the current layer')
  await expect.poll(campus.picture).not.toBe(far)

  await app.tap('Layer')
  const rows = () => app.page.getByRole('listitem').and(app.inReach)
  const eye = (name: string) => app.page.getByRole('switch', { name: `Visible ${name}` })
  // Both switches start on, so one press turns each off. The check after reopening relies on that.
  for (const name of ['Towers', 'World map on this device']) await app.press(eye(name))
  await app.tap('Menu World map on this device')
  await app.tap('Add a image layer')
  await app.tap('Add Layer Url')
  await app.field().fill('https://pictures.example/services')
  await app.tap('Confirm')
  await app.tap('services')
  await campus.drawn()
  await app.tap('Layer')
  await app.tap('Menu Ground')
  await app.tap('Remove the current layer')
  // The rows run from the top of the list down: the new layer stands above the world map from
  // whose menu it was added, and Ground is gone.
  const names = ['Towers', 'services', 'World map on this device', 'cache']
  await expect(rows()).toHaveText(names)

  await app.press(app.page.getByRole('tab', { name: 'Scene', selected: false }).and(app.inReach))
  await campus.back()
  await app.tap('Save')
  await expect(app.control('Map View')).toBeVisible()

  await campus.reopen()
  await app.tap('Layer')
  await expect(rows()).toHaveText(names)
  // The switches were turned off before saving, so finding them off now shows that the visibility
  // was stored too.
  for (const name of ['Towers', 'World map on this device']) await expect(eye(name)).not.toBeChecked()
  await app.tap('Menu services')
  await app.tap('Remove the current layer')
  await expect(rows()).toHaveText(names.filter((name) => name !== 'services'))
})

/** A plate of 40 m, as other programs export it. */
const plate = glb(
  new Float32Array([-20, 0, -20, 20, 0, -20, 20, 0, 20, -20, 0, 20]),
  new Uint8Array(16).fill(200),
  new Float32Array(4),
  new Uint32Array([0, 2, 1, 0, 3, 2]),
  1,
)

async function packedTiles(): Promise<Uint8Array> {
  // The transform is a matrix written column by column. It doesn't turn or scale; its last column
  // moves the plate to a point in metres from the earth's centre, close to 10 degrees east and 50
  // degrees north.
  const tileset = {
    asset: { version: '1.1' },
    geometricError: 100,
    root: {
      boundingVolume: { sphere: [0, 0, 0, 40] },
      transform: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 4045018, 713628, 4863237, 1],
      ...{ geometricError: 0, refine: 'ADD', content: { uri: 'plate.glb' } },
    },
  }
  const archive = new ZipWriter(new Uint8ArrayWriter())
  // The content address "plate.glb" is relative to the tileset, so both entries must lie in the
  // same folder.
  await archive.add('set/tileset.json', new TextReader(JSON.stringify(tileset)))
  await archive.add('set/plate.glb', new Uint8ArrayReader(plate))
  return archive.close()
}

test('own areas become houses of a new scene, beside models and tiles; it is saved and opened again', async ({
  app,
  campus,
  context,
}) => {
  // No scene is made here, only the areas are brought: the app itself must build the scene from
  // them, and it gets its name on saving.
  const page = await openScript(context, 'scene.tsx')
  await page.evaluate(() => scene.bringTowers())
  await page.close()
  await app.open()
  await agree(app)
  await app.tap('Scene View')
  await app.tap('Add houses, models or 3D Tiles')
  await app.tap('Towers')
  await app.tap('height')
  await campus.drawn()
  // This runs once on the fresh scene and once after the restart. It ends by going back to the
  // Scene tab, so that the steps after it find the scene's controls again.
  const tellsBirch = async () => {
    await campus.touchMiddleTower()
    await expect(app.control('Layer')).toHaveCount(0)
    await campus.touch(0.5, 0.8)
    await app.tap('Attribute')
    await expect(app.page.getByText('Birch')).toBeVisible()
    await app.press(app.page.getByRole('tab', { name: 'Scene', selected: false }).and(app.inReach))
  }
  await tellsBirch()

  const bring = async (name: string, content: Uint8Array) => {
    await app.tap('Layer')
    await app.tap('Add houses, models or 3D Tiles')
    await app.says('Loading')
    const chooser = app.page.waitForEvent('filechooser')
    await app.tap('Choose a model (.glb) or 3D Tiles (.zip)')
    await (await chooser).setFiles([{ name, mimeType: '', buffer: Buffer.from(content) }])
    // The helper returns while the file is still being read, so each caller waits for its own
    // outcome: a message for the torn file, a drawn scene for the others.
    await app.says('Loading')
  }
  // The first 99 bytes keep the start of the file but lose the end of its data.
  await bring('Torn.glb', plate.slice(0, 99))
  await app.says('The file is damaged')
  await bring('Plate.glb', plate)
  await campus.drawn()
  await bring('Set.zip', await packedTiles())
  await campus.drawn()
  expect(await app.files.list('Quorvi/User/Customer/Data/Datasource')).toEqual(
    expect.arrayContaining(['Plate.glb/', 'Set.3dtiles/']),
  )
  // A refused file must leave no folder behind among the data sources.
  expect(await app.files.list('Quorvi/User/Customer/Data/Datasource')).not.toContain('Torn.glb/')
  await app.tap('Layer')
  await app.tap('Menu Towers')
  await app.tap('Scale to the current layer')

  await campus.back()
  await app.tap('Save')
  await app.field('Scene Name').fill('Quay')
  await app.tap('Confirm')
  await expect(app.control('Map View')).toBeVisible()

  await app.restart()
  await campus.open('Quay')
  await tellsBirch()
  await app.tap('Layer')
  const rows = app.page.getByRole('listitem').and(app.inReach)
  await expect(rows).toHaveText(['Towers', 'Plate', 'Set', 'World map on this device', 'cache'])
  await app.tap('Menu Plate')
  await app.tap('Remove the current layer')
  await expect(rows).toHaveText(['Towers', 'Set', 'World map on this device', 'cache'])
})

test('a browser without 3D graphics says so, and leads back', async ({ app, context }) => {
  // The init script runs before any script of the page, so the app never gets a WebGL context.
  // Other kinds, such as "2d", still reach the real function, which keeps the rest of the app
  // drawing.
  await context.addInitScript(() => {
    const { getContext } = HTMLCanvasElement.prototype
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string) {
      return kind.startsWith('webgl') ? null : getContext.call(this, kind)
    } as typeof getContext
  })
  await app.open()
  await agree(app)
  await app.tap('Scene View')
  const notice = app.page.getByRole('alert')
  await expect(notice).toContainText("can't draw 3D scenes")
  await app.picture('without graphics')
  await app.press(notice.getByRole('button', { name: 'Back' }))
  await expect(notice).toHaveCount(0)
  await expect(app.control('Map View')).toBeVisible()
})
