/*
 * Draws plans with plot symbols and reads them back from the stored dataset. One test draws two
 * arrows, restarts, and drags an end of one; the other imports a library from a zip built by
 * `archive` and places a symbol out of it. Touches are offsets from the middle of the map, while
 * `stroke` gets positions on the page, so the middle is added by hand there.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { TextReader, Uint8ArrayWriter, ZipWriter } from '@zip.js/zip.js'
import { home } from '../host/home.mjs'
import { expect, test } from './fixtures/land'
import { stroke } from './fixtures/stroke'

test('a plan is drawn with one pick, there after a reload, and bent by a finger @both', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Plotting', 'MAP_PLOTTING', viewport!)
  await app.tap('Start')
  await app.tap('New Map')
  await expect(app.field()).toBeFocused()
  await app.page.keyboard.type('Drill')
  await app.tap('Confirm')
  await expect(app.page.getByRole('textbox')).toHaveCount(0)
  await app.tap('Plot')
  await app.tap('Group')
  await app.tap('Lines and areas')
  await app.tap('Attack')
  await map.hasTool('Submit')
  await map.touch(-100, 60)
  // One place does not make an arrow: the tool has to ask for another one and stay open, since the
  // next touches go on with the same arrow.
  await app.tap('Complete')
  await app.says('Tap a second place')
  await map.touch(-20, -60)
  await map.touch(80, 0)
  await app.tap('Submit')
  // The second arrow follows without picking the symbol again.
  await map.touch(-100, 140)
  await map.touch(60, 140)
  await app.picture('second arrow')
  await app.tap('Submit')
  await map.painted()
  await app.picture('drawn')
  await app.tap('Complete')
  await expect(app.control('Plot')).toBeInViewport()

  await app.restart()
  await map.open('Plotting')
  await map.painted()
  await app.picture('kept')
  await app.tap('Edit')
  // Halfway between the ends of the second arrow, which were set at -100 and 60 on the same
  // height, so the touch meets this arrow and not the first.
  await map.touch(-20, 140)
  await app.tap('Edit Nodes')
  await app.settled()
  await app.picture('edited')
  const [x, y] = [viewport!.width / 2, viewport!.height / 2]
  await stroke(app.page, [
    { x: x + 60, y: y + 140 },
    { x: x + 60, y: y + 80 },
  ])
  await app.picture('bent')
  await map.use('Commit')
  await expect(app.control('Edit Nodes')).toHaveCount(0)

  const stored = await map.stored('Datasource/Drill_plotting.pqb', 'PlotEdit_Drill')
  expect(stored).toMatchObject([{ style: { plot: { code: 601 } } }, { style: { plot: { code: 601 } } }])
  const ends = stored.map(({ geometry }) => (geometry!.coordinates as number[][][])[0]!)
  // The first arrow was set with three touches and the second with two; dragging an end must not
  // add a point.
  expect(ends.map(({ length }) => length)).toEqual([3, 2])
  // Both ends of the second arrow were set at the same height on the screen. The right one was
  // then pulled up by 60 pixels, and up is north, so its second coordinate is now the greater one.
  expect(ends[1]![1]![1]).toBeGreaterThan(ends[1]![0]![1]!)
})

test('a plot library comes in from an archive and is drawn with; a damaged one changes nothing', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Plotting', 'MAP_PLOTTING', viewport!)
  await map.back()
  await app.tap('Profile')
  await app.tap('Import')
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('Add files')
  await (await chooser).setFiles({ name: 'libraries.zip', mimeType: '', buffer: await archive() })
  // The damaged package goes first, so that the import of the good one also shows that a failure
  // does not block the next try. The listing below then has no folder for `Broken`.
  for (const [name, outcome] of [
    ['Broken', 'damaged'],
    ['Brigade', 'Imported Successfully'],
  ] as const) {
    await app.tap(name)
    await app.tap('Import Data')
    await app.says(outcome)
  }
  expect(await app.files.list('Quorvi/User/Customer/Data/Plotting')).toEqual(['Brigade/', 'PlotLibData/'])

  await app.restart()
  await map.open('Plotting')
  await app.tap('Plot')
  await app.tap('Plotting Lib')
  await app.tap('Brigade')
  await app.says('The current selection is Brigade')
  await app.tap('Group')
  await expect(app.control('A')).toBeVisible()
  // The package has a picture for B but no `.plot` file, and a picture alone makes no group.
  await expect(app.control('B')).toHaveCount(0)
  await app.picture('groups')
  await app.tap('C')
  await app.tap('Ladder truck')
  await map.hasTool('Submit')
  await map.touch(0, 0)
  // It closes once the symbol is on the device.
  await app.tap('Complete')
  await expect(app.control('Plot')).toBeInViewport()
  await app.picture('placed')
  expect(await map.stored('Datasource/Land_plotting.pqb', 'PlotEdit_Land')).toMatchObject([
    { style: { plot: { library: 'C', code: 102 } } },
  ])
})

/** Two packages: one with two libraries and pictures of three, one that is cut short. */
async function archive(): Promise<Buffer> {
  const markers = readFileSync(
    join(home, 'public/defaults/Data/Plotting/PlotLibData/Symbol/Markers.plot'),
    'utf8',
  )
  // A copy of the standard markers under another name and without their `names`, which gives the
  // test whole libraries that differ in name only.
  const named = (name: string) => JSON.stringify({ ...JSON.parse(markers), name, names: {} })
  const zip = new ZipWriter(new Uint8ArrayWriter())
  for (const [name, text] of Object.entries({
    'Brigade/Symbol/A.plot': named('A'),
    'Brigade/Symbol/C.plot': named('C'),
    'Brigade/SymbolIcon/A/101.png': '',
    'Brigade/SymbolIcon/B/101.png': '',
    'Brigade/SymbolIcon/C/102.png': '',
    'Broken/Symbol/Markers.plot': markers.slice(0, 5000),
    'Broken/SymbolIcon/Markers/101.png': '',
  }))
    await zip.add(`Plotting/${name}`, new TextReader(text))
  // `close` writes the directory at the end of the zip and then hands over the bytes, so nothing
  // can be added after it.
  return Buffer.from(await zip.close())
}
