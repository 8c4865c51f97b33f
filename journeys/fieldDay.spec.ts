/*
 * Plays a surveyor's day as one long journey: points, a line and a polygon are collected by touch
 * and by position, then exported and compared with what went in. The steps lean on one another, so
 * their order matters: rows filled in the morning are searched later, and the walk begun at noon
 * is finished after the page has died. Surveyor turns actions into taps, while objectsOf and
 * pointsOf read the exported files back. The expected positions come from the same constants that
 * steer the input, so a changed place moves both sides of the comparison.
 */
import { Uint8ArrayReader, Uint8ArrayWriter, ZipReader } from '@zip.js/zip.js'
import type { App } from './fixtures/app'
import { openTable } from './fixtures/attributeTable'
import { agree, back } from './fixtures/home'
import { expect, type MapScreen, test } from './fixtures/mapScreen'
import { stroke } from './fixtures/stroke'
import { walkTo } from './fixtures/underWay'

// How the application is kept on the device belongs to these journeys.
test.use({ serviceWorkers: 'allow' })

type Place = [longitude: number, latitude: number]

const quay: Place = [8.45, 47.2]
const gate: Place = [8.451, 47.2004]
const pier: Place[] = [gate, [8.452, 47.201], [8.453, 47.201], [8.454, 47.2006], [8.4545, 47.2]]

/** Degrees that one layout unit spans on a new map that was brought closer five times; a pixel is 1/96 inch. */
const unit = ((0.0254 / 96) * 164_920) / 2 ** 5 / 111_319.49

/** A position as the device gave it. */
const measured = (place: Place) => place.map((degrees) => expect.closeTo(degrees, 12))

/** Where a finger touches, counted from the middle of the map; to a few centimetres. */
const touched = ([longitude, latitude]: Place, [right, down]: readonly [number, number]) => [
  expect.closeTo(longitude + right * unit, 6),
  expect.closeTo(latitude - down * unit * Math.cos((latitude * Math.PI) / 180), 5),
]

/** A surveyor with a phone. */
class Surveyor {
  constructor(
    private readonly app: App,
    private readonly map: MapScreen,
  ) {}

  goTo = ([longitude, latitude]: Place) => this.app.context.setGeolocation({ longitude, latitude })

  /**
   * Each place is awaited before the next, because the order of the positions becomes the order of
   * the line's points.
   */
  async walk(...places: Place[]): Promise<void> {
    for (const place of places) await walkTo(this.app, place)
  }

  /** Chooses what to collect, and how when it isn't by single touches. */
  async collect(symbol: string, library?: string, method?: string): Promise<void> {
    await this.app.tap('Collect')
    // Without a library the symbol is tapped in the list that is already showing; otherwise its
    // group has to be opened first.
    if (library) {
      await this.app.tap('Group')
      await this.app.tap(library)
    }
    await this.app.tap(symbol)
    // The tool appears once collecting has begun, so waiting here keeps the taps on the method, or
    // on the map, from coming too early.
    await this.map.hasTool('Submit')
    if (method) await this.by(method)
  }

  async by(method: string): Promise<void> {
    await this.app.tap('Method')
    await this.app.tap(method)
  }

  /** Touches the map at places counted from its middle, and stores the object. */
  async draw(...places: readonly (readonly [number, number])[]): Promise<void> {
    for (const [right, down] of places) {
      await this.map.touch(right, down)
      // Two quick taps would zoom.
      await this.app.page.waitForTimeout(350)
    }
    // One object comes out of all the touches: a single place gives a point, four places give the
    // yard.
    await this.app.tap('Submit')
  }

  async close(): Promise<void> {
    // Limited to the toolbar and to the whole name, so that another button with a similar label
    // can't be pressed by mistake.
    const cancel = this.app.page.getByRole('toolbar').getByRole('button', { name: 'Cancel', exact: true })
    await this.app.press(cancel)
    await expect(this.app.control('Collect')).toBeInViewport()
  }

  /** Exports a dataset and saves the file to the device. */
  async handOver(dataset: string, format: string): Promise<Buffer> {
    await this.app.tap(`Menu: ${dataset}`)
    await this.app.tap('Share Dataset')
    await this.app.tap('Local')
    await this.app.tap(`*.${format}`)
    await this.app.tap('Yes')
    // The tap is passed as a function, so that the fixture decides when it happens and can tie the
    // file to it.
    const { name, content } = await this.app.saved(() => this.app.tap('Save to device'))
    expect(name.replace(/\.\w+$/, '')).toBe(dataset)
    return content
  }
}

/** What the office finds in a file: each object's shape and fields. */
function objectsOf(geoJson: Buffer) {
  const { features } = JSON.parse(geoJson.toString('utf8')) as {
    features: { geometry: { type: string; coordinates: unknown }; properties: object }[]
  }
  return features.map(({ geometry, properties }) => [geometry.type, geometry.coordinates, properties])
}

/** The positions in a shapefile of points, byte by byte: after 100 bytes each takes 28, the last 16 are its own. */
async function pointsOf(archive: Buffer): Promise<number[][]> {
  const entries = await new ZipReader(new Uint8ArrayReader(archive)).getEntries()
  const entry = entries.find(({ filename }) => filename.endsWith('.shp'))
  if (!entry || entry.directory) throw new Error('There is no shapefile')
  const shapes = Buffer.from(await entry.getData(new Uint8ArrayWriter()))
  // A record is 8 bytes of header, 4 of shape type and 16 of coordinates, so the first pair starts
  // at 100 + 12. Three points make 184 bytes: (184 - 100) / 28 = 3, with starts at 112, 140 and
  // 168.
  const starts = Array.from({ length: (shapes.length - 100) / 28 }, (_, n) => 112 + n * 28)
  return starts.map((start) => [shapes.readDoubleLE(start), shapes.readDoubleLE(start + 8)])
}

/** Fetches at once what exports need; otherwise that waits until the application has settled. */
async function installed(app: App): Promise<void> {
  await app.page.evaluate(async () => {
    const { active } = await navigator.serviceWorker.ready
    active?.postMessage('fetch the rest')
  })
  // Opening a cache that doesn't exist creates an empty one, so an early look counts 0 instead of
  // failing.
  const exporters = () =>
    app.page.evaluate(async () => {
      const kept = await (await caches.open('application')).keys()
      return kept.filter(({ url }) => url.includes('gdal')).length
    })
  // This has to be reached while there is still a network: the exports in the evening run offline
  // and depend on these three entries.
  await expect.poll(exporters, { timeout: 60_000 }).toBe(3)
}

test('a day in the field: all that was collected reaches the office, whatever happens to the page', async ({
  app,
  map,
}) => {
  test.slow()
  const surveyor = new Surveyor(app, map)
  await app.context.grantPermissions(['geolocation'])
  await surveyor.goTo(quay)

  await test.step('In the office Quorvi is opened once. From here on there is no network.', async () => {
    await app.open()
    await agree(app)
    await installed(app)
    await app.offline()
  })

  // Left of and above the middle. With the map centred on the quay, 95 pixels left and 222 up come
  // to about 8.44884, 47.20185.
  const wall = [-95, -222] as const
  await test.step('In the morning a new survey begins: three hydrants, by finger and by position', async () => {
    await map.survey('Harbour')
    // Five steps, to agree with the 2 ** 5 in unit. Waiting for each scale makes sure that a tap
    // has worked before the next one.
    for (const scale of ['1 km', '500 m', '200 m', '100 m', '50 m']) {
      await app.tap('Zoom in')
      await expect(map.scale).toHaveText(scale)
    }
    await surveyor.collect('Fire hydrant')
    await surveyor.draw(wall)
    await surveyor.by('Collect Points by GPS')
    for (const place of [quay, gate]) {
      // The device has to be at the place before the point is added. Quay and gate become the
      // second and third hydrant, after the touched one.
      await surveyor.goTo(place)
      await app.tap('Add Points')
      await app.tap('Submit')
    }
    await surveyor.close()
  })

  await test.step('What they are like is written down', async () => {
    const table = await openTable(app, 'Fire hydrant')
    const form = app.page.getByRole('dialog')
    for (const [field, type] of [
      ['Remark', 'Text'],
      ['Pressure', 'Double'],
    ] as const) {
      await app.tap('Add')
      await form.getByRole('textbox', { name: 'Name' }).fill(field)
      await form.getByRole('textbox', { name: 'Alias' }).fill(field)
      await app.tap(type)
      await app.tap('No')
      await app.press(form.getByRole('button', { name: 'Add', exact: true }))
      await expect(form).toHaveCount(0)
      await expect(await table.head(field)).toBeVisible()
    }
    await table.edit(1, 'Remark', 'north wall')
    // The comma, quotes, dash and umlaut must all come out of the export unchanged.
    await table.edit(2, 'Remark', 'leaks, "valve" stuck – Süd')
    await table.edit(2, 'Pressure', '6.25')
    await table.edit(3, 'Pressure', '5')
    // Seeing the last value in the table comes before the reload in the next step. Pressure in row
    // 1 and Remark in row 3 stay unfilled and are expected as null.
    await table.expectCell(3, 'Pressure', '5')
  })

  await test.step('At noon the page is loaded again, and the survey goes on where it was', async () => {
    await app.page.reload()
    await map.open('Surveying')
    await surveyor.collect('Dashed', 'Line Libarary', 'Collect Line by GPS')
    await app.tap('Start')
    // The first three of five places; the other two follow after the page has died, and the export
    // must show one unbroken line.
    await surveyor.walk(...pier.slice(0, 3))
  })

  await test.step('In the afternoon the page dies in the middle of a walk, which goes on with one tap', async () => {
    await map.reopen('Surveying')
    await app.tap('Continue recording')
    await surveyor.walk(...pier.slice(3))
    await app.tap('Submit')
    await surveyor.close()
  })

  const yard = [
    [-100, -250],
    [50, -250],
    [50, -130],
    [-100, -130],
  ] as const
  // Where the third corner of the yard, at 50, -130, is dragged to.
  const corner = [90, -90] as const
  await test.step('A yard is drawn and corrected; a slip of the finger is taken back', async () => {
    await surveyor.collect('Slanting lines', 'Fill Libarary')
    await surveyor.draw(...yard)
    await surveyor.close()
    await app.tap('Edit')
    await app.says('Please select an object to edit')
    // Inside the yard, which reaches from -100 to 50 across and from -250 to -130 down, so the
    // touch selects it.
    await map.touch(-20, -190)
    await app.tap('Edit Nodes')
    const { width, height } = app.page.viewportSize()!
    // Strokes need positions in the page, so the offsets from the middle are added to half the
    // width and half the height.
    const at = ([right, down]: readonly [number, number]) => ({ x: width / 2 + right, y: height / 2 + down })
    await stroke(app.page, [at(yard[2]), at(corner)])
    // The slip: the first corner is pulled away. One Undo must take back this stroke and keep the
    // correction before it.
    await stroke(app.page, [at(yard[0]), at([-150, -300])])
    await app.tap('Undo')
    await app.tap('Commit')
    await expect(app.control('Edit Nodes')).toHaveCount(0)
    await surveyor.close()
  })

  await test.step('The highest pressure and the southern hydrant are looked up', async () => {
    const table = await openTable(app, 'Fire hydrant')
    await table.choose('Pressure', 'Descending')
    await table.expectCell(1, 'Pressure', '6.25')
    await app.tap('Search')
    // Written small although the remark says "Süd", so the search has to ignore case, for the
    // umlaut too. The pressure of 6.25 shows that the right row was found.
    await app.field().fill('süd')
    await app.page.keyboard.press('Enter')
    await expect(app.page.getByRole('grid', { name: 'Searching' })).toContainText('6.25')
    await back(app)
    await app.tap('Map')
  })

  await test.step('In the evening the map is saved, and the office gets every object as it was collected', async () => {
    await app.tap('Start')
    await app.tap('Save Map')
    await app.says('Saved Successfully')
    await map.back()
    await app.tap('Profile')
    await app.tap('Data')
    await app.tap('Harbour_collection')

    // In the order of collecting. The touched point gets the wider tolerance, the two measured
    // ones must agree to 12 decimals, and the same list checks both formats.
    const hydrants = [touched(quay, wall), measured(quay), measured(gate)]
    expect(objectsOf(await surveyor.handOver('Fire hydrant', 'geojson'))).toEqual([
      ['Point', hydrants[0], { Remark: 'north wall', Pressure: null }],
      ['Point', hydrants[1], { Remark: 'leaks, "valve" stuck – Süd', Pressure: 6.25 }],
      ['Point', hydrants[2], { Remark: null, Pressure: 5 }],
    ])
    expect(await pointsOf(await surveyor.handOver('Fire hydrant', 'shp'))).toEqual(hydrants)
    expect(objectsOf(await surveyor.handOver('Dashed', 'geojson'))).toEqual([
      ['LineString', pier.map(measured), {}],
    ])
    // The moved corner stands in for yard[2], the first corner is back in its old place, and it is
    // repeated to close the ring. Offsets now count from the end of the pier, where the walk
    // stopped: the corner lies near 8.45560, 47.20075.
    const ring = [yard[0], yard[1], corner, yard[3], yard[0]].map((each) => touched(pier[4]!, each))
    expect(objectsOf(await surveyor.handOver('Slanting lines', 'geojson'))).toEqual([['Polygon', [ring], {}]])
  })
})
