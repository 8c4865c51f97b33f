/*
 * These journeys bring zipped workspaces of scenes and a cache of map tiles into the app, then
 * check the files that land on the device and what becomes of them. The archives are built in
 * memory and handed to bringIn, which drives the import centre and tidies it again. The one test
 * is a chain: each step counts on the files left by the step before, up to the archive that is
 * saved by sharing and imported in a second browser context.
 */
import { BlobWriter, TextReader, ZipWriter } from '@zip.js/zip.js'
import { App, expect, test } from './fixtures/app'
import { agree, back } from './fixtures/home'

/**
 * Entries are added one after another, and the bytes exist only once close has finished the
 * archive.
 */
async function archiveOf(texts: Record<string, string>): Promise<Buffer> {
  const archive = new ZipWriter(new BlobWriter())
  for (const [path, text] of Object.entries(texts)) await archive.add(path, new TextReader(text))
  return Buffer.from(await (await archive.close()).arrayBuffer())
}

/** A workspace of scenes, each with a picture of the ground beside it. */
function workspaceOf(...names: string[]): Promise<Buffer> {
  // The same path names the entry in the archive and the image layer inside the scene, so the two
  // can't drift apart.
  const picture = (name: string) => `${name}/Plan/tilemapresource.xml`
  const scene = (name: string) => `<scene version="1" name="${name}" base="0">
    <camera x="10" y="50" z="900" heading="0" pitch="-90"/>
    <layers><image name="Plan" visible="true" path="${picture(name)}"/></layers><marks/><routes/></scene>`
  const listed = names.map((name) => `<scene name="${name}"/>`).join('')
  const texts = { 'City.oxwu': `<workspace version="1"><maps/><scenes>${listed}</scenes></workspace>` }
  const beside = names.flatMap((name) => [
    [`${name}/scene.xml`, scene(name)],
    [picture(name), `the plan of ${name}`],
  ])
  return archiveOf({ ...texts, ...Object.fromEntries(beside) })
}

/** Pictures of the ground in tiles, as other programs make them. */
const mapCache = archiveOf({
  'Ortho.oci': `<TileMap><SRS>EPSG:4326</SRS><BoundingBox minx="0" miny="0" maxx="90" maxy="90"/>
    <TileFormat width="256" height="256" extension="png"/>
    <TileSets><TileSet href="1" units-per-pixel="0.3515625"/></TileSets></TileMap>`,
  '1/2/1.png': 'tile',
})

/** Leaves the import centre as empty as it was. */
async function bringIn(app: App, buffer: Buffer, workspace: string): Promise<void> {
  await app.tap('Import')
  // The wait starts before the tap that opens the chooser; started afterwards, it could miss the
  // event.
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('Add files')
  await (await chooser).setFiles([{ name: 'scenes.zip', mimeType: 'application/zip', buffer }])
  await app.tap(workspace)
  await app.tap('Import Data')
  await app.says('Imported Successfully', { timeout: 30_000 })
  // Deleting the entry lets the next call tap the same workspace name without meeting an old
  // entry.
  await app.tap(workspace)
  await app.tap('Delete Data')
  await expect(app.control(workspace)).toHaveCount(0)
  await back(app)
}

const home = 'Quorvi/User/Customer/Data/Scene'

test('scenes come in beside others of their name, and go on to another device with their data', async ({
  app,
  browser,
}, testInfo) => {
  await app.open()
  await agree(app)
  await app.tap('Profile')
  await bringIn(app, await workspaceOf('City'), 'City')
  await bringIn(app, await workspaceOf('City', 'Park'), 'City')
  // The second workspace is also called City, so its folder becomes City_1. Park shares that
  // folder and gets only a pointer file, which is why there is no "Park/".
  expect(await app.files.list(home)).toEqual(['City.pxp', 'City/', 'City_1.pxp', 'City_1/', 'Park.pxp'])
  const pointer = (name: string) => `{"Name":"${name}","Workspace":{"type":"8","server":"City_1/City.oxwu"}}`
  expect(String(await app.files.read(`${home}/City_1.pxp`))).toBe(pointer('City'))
  expect(String(await app.files.read(`${home}/Park.pxp`))).toBe(pointer('Park'))

  await bringIn(app, await mapCache, 'Ortho')
  expect(await app.files.list('Quorvi/User/Customer/Data/Datasource')).toContain('Ortho.oci/')

  await app.tap('Scene')
  await app.tap('Menu: Park')
  await app.tap('Share Scene')
  await app.tap('Local')
  const archive = await app.saved(() => app.tap('Save to device'))
  // What lies beside a scene goes with the last one there.
  for (const name of ['City_1', 'Park']) {
    // The workspace file must still be there before each deletion: removing City_1 may not take it
    // from Park, which points to the same folder.
    expect(await app.files.list(`${home}/City_1`)).toContain('City.oxwu')
    await app.tap(`Menu: ${name}`)
    await app.tap('Delete Scene')
    await app.tap('Yes')
    await expect(app.control(`Menu: ${name}`)).toHaveCount(0)
  }
  expect(await app.files.list(home)).toEqual(['City.pxp', 'City/'])

  // A new context has storage of its own, so the scene can reach it only through the archive.
  const other = new App(await browser.newContext(), testInfo, app.address)
  await other.open()
  await agree(other)
  await other.tap('Profile')
  await bringIn(other, archive.content, 'Park')
  // The shared archive makes a workspace folder called Park, and the scene's own folder lies in
  // it, hence "Park/Park/Plan" below.
  expect(await other.files.list(home)).toEqual(['Park.pxp', 'Park/'])
  expect(String(await other.files.read(`${home}/Park/Park/Plan/tilemapresource.xml`))).toBe(
    'the plan of Park',
  )
  await other.tap('Home')
  await other.tap('Scene View')
  await other.tap('Open Scene')
  await other.press(other.page.getByRole('listitem').filter({ hasText: 'Park' }))
  await expect(other.page.getByRole('alert')).toHaveCount(0)
  await other.tap('Setting')
  await other.picture('Park')
  await expect(other.page.getByText('Park', { exact: true })).toBeVisible()
  await other.context.close()
})
