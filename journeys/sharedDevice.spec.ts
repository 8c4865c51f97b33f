/*
 * Two accounts take turns on one device, and a second phone logs in as one of them in between. The
 * steps build on each other: the place Ann looks up in the morning and the line she walks are what
 * she must find in the evening, after Bo has used the device. What is stored is read from each
 * user's own folder, so that a mix-up shows there as well as on the screen.
 */
import { openTable } from './fixtures/attributeTable'
import { MapScreen } from './fixtures/mapScreen'
import { begin, expect, fillLogin, logIn, register, test } from './fixtures/team'
import { walkTo } from './fixtures/underWay'

test('Ann and Bo share a device for a day: each finds what is theirs, and a walk outlasts a login elsewhere', async ({
  app,
  second: phone,
}) => {
  // Gives the test three times the usual time, as it downloads data and logs in again and again.
  test.slow()
  const [ann, bo] = [await register('Ann'), await register('Bo')]
  const map = new MapScreen(app)
  const walk = (longitude: number) => walkTo(app, [longitude, 47.2], undefined, ann.name)
  const mapsOf = async ({ name }: { name: string }) =>
    (await app.files.list(`Quorvi/User/${name}/Data/Map`))?.filter((file) => file.endsWith('.xml'))
  const findPlaces = async () => {
    await app.tap('Search')
    // Subway shows that the search page has opened. Without this wait, a count of no places could
    // be taken too early.
    await expect(app.control('Subway')).toBeVisible()
    return app.page.getByRole('listitem').and(app.inReach)
  }
  await app.context.grantPermissions(['geolocation'])
  await app.context.setGeolocation({ longitude: 8.45, latitude: 47.2 })

  await test.step('Ann looks for a place in sample data, deletes them, and is rid of them', async () => {
    await begin(app, ann)
    await app.tap('Map View')
    await app.tap('Sampledata')
    await app.tap('Download Tovela')
    await app.says('Tovela Done', { timeout: 60_000 })
    await app.tap('Back')
    await map.back()
    await map.open()
    const places = await findPlaces()
    await app.field().fill('Gara')
    await app.field().press('Enter')
    await app.press(places.filter({ hasText: 'Gara' }).first())
    await app.tap('Close')
    await map.back()
    await app.tap('Profile')
    await app.tap('Map')
    // The names are read once before the first deletion, so the loop doesn't depend on a list that
    // shrinks under it.
    for (const file of (await mapsOf(ann)) ?? []) {
      await app.tap(`Menu: ${file.replace('.xml', '')}`)
      await app.tap('Delete Map')
      await app.tap('Yes')
      await app.says('Deleted Successfully')
    }
    await app.tap('Back')
    await app.tap('Home')
    await map.open()
    // The map was opened once more before this, so it also shows that the sample data don't come
    // back by themselves.
    expect(await mapsOf(ann)).toEqual([])
    await map.back()
  })

  await test.step('On a walk she logs in on her phone, too, and is out here once all is stored', async () => {
    await map.survey('Harbour')
    await app.tap('Collect')
    await app.tap('Group')
    await app.tap('Line Libarary')
    await app.tap('Dashed')
    await map.hasTool('Submit')
    await app.tap('Method')
    await app.tap('Collect Line by GPS')
    await app.tap('Start')
    await walk(8.451)
    await begin(phone, ann)
    // The login on the phone doesn't end the work here at once. She can walk on to 8.452 and
    // submit, and is logged out after she has left the map.
    await app.says('until what you have begun here is finished', { timeout: 60_000 })
    await walk(8.452)
    await app.tap('Submit')
    await app.press(app.page.getByRole('toolbar').getByRole('button', { name: 'Cancel', exact: true }))
    await expect(app.control('Collect')).toBeInViewport()
    await map.back()
    await app.says('Your account is logged in on other device')
  })

  await test.step('Bo has sample data of his own, and reads nothing of her', async () => {
    await logIn(app, bo)
    await map.open()
    expect(await mapsOf(bo)).toContain('Tovela.xml')
    // The place that Ann looked up on this device must not be offered to him.
    await expect(await findPlaces()).toHaveCount(0)
    await app.tap('Back')
    await map.back()
  })

  await test.step('In the evening she is back, with her places and the whole walk', async () => {
    await app.tap('My Account')
    await app.tap('Switch Account')
    await app.tap('Add Account')
    await fillLogin(app, ann)
    await map.open('Surveying')
    const table = await openTable(app, 'Dashed')
    await expect(table.row(1)).toBeVisible()
    // One row and no second: the walk before and after the other login has become a single line.
    await expect(table.row(2)).toHaveCount(0)
    await app.tap('Map')
    // A list of one pattern demands exactly one entry, so nothing from Bo's turn may have been
    // added.
    await expect(await findPlaces()).toHaveText([/^Gara/])
  })
})
