/*
 * Friends on two devices talk and send each other layers, pictures, maps and models. Each test
 * registers new accounts, makes them friends and logs them in before anything is sent. The
 * sender's message is then followed on the other device, from the parcel in the conversation to
 * the file or map it becomes. Maps and models are prepared by a script page that writes into the
 * account's folder while the app is closed.
 */
import type { App } from './fixtures/app'
import { AttributeTable } from './fixtures/attributeTable'
import { befriend } from './fixtures/befriend'
import { bringModel } from './fixtures/bringModel'
import { back, choose } from './fixtures/home'
import { openScript } from './fixtures/openScript'
import { begin, expect, register, say, test } from './fixtures/team'
import type { ChatPages } from './pages/chat'

declare const chat: ChatPages

const account = async (app: App) =>
  `Quorvi/User/${(await app.files.list('Quorvi/User'))?.find((name) => name !== 'Customer/')}`

test('a group talks, and somebody who is sent away hears nothing more', async ({ app, second }) => {
  const [ann, bo, cy] = await Promise.all([register('Ann'), register('Bo'), register('Cy')])
  await befriend(ann, bo, cy)
  await Promise.all([begin(app, ann), begin(second, bo)])
  await app.tap('Contacts')
  await choose(app, 'New Group Chat')
  await app.tap(bo.name)
  await app.tap(cy.name)
  await app.tap('OK(2)')
  // The name is made of the members in the order in which they joined, with Ann, who founded the
  // group, in front.
  const group = `${ann.name}、${bo.name}、${cy.name}`
  await expect(app.page.getByRole('heading', { name: group }).and(app.inReach)).toBeVisible()
  await say(app, 'Who is at the bridge?')

  await second.tap('Contacts')
  await second.tap('Messages')
  await second.tap(group)
  const heard = second.page.getByRole('log', { name: group })
  await expect(heard).toContainText('Who is at the bridge?')

  // Whoever is just being asked something there isn't asked any more.
  await second.tap('Settings')
  await second.tap('Leave group')
  await expect(second.page.getByRole('dialog')).toBeVisible()
  await app.tap('Settings')
  await app.tap('Remove group member')
  await app.tap(bo.name)
  await app.tap('OK(1)')
  await second.says(`${ann.name} removed you out of group`)
  // Being sent away closes the conversation and also the question that was still open in it. The
  // list of groups is checked last, as the group must be gone there as well.
  await expect(heard).toHaveCount(0)
  await expect(second.page.getByRole('dialog')).toHaveCount(0)
  await second.tap('Groups')
  await expect(second.control(group)).toHaveCount(0)
})

/** Makes a map of wells for whoever is logged in there, and starts anew with it. */
async function bringMap(app: App, name: string, wells = 1, model?: string): Promise<void> {
  // The folder is looked up before the page is closed, while the account is still at work in the
  // app.
  const folder = await account(app)
  await app.page.close()
  if (model) await bringModel(app.context, model, folder, process.env.QUORVI_TEAM)
  const page = await openScript(app.context, 'chat.tsx', process.env.QUORVI_TEAM)
  // Turns a folder such as Quorvi/User/Ann/ into /Quorvi/User/Ann, with a slash in front and none
  // at the end.
  await page.evaluate(([path, map, count]) => chat.makeMap(`/${path.slice(0, -1)}`, map, count), [
    folder,
    name,
    wells,
  ] as const)
  await page.close()
  await app.open()
}

async function openBeside(app: App, map: string): Promise<void> {
  await app.tap('Settings')
  await app.tap('Map cowork')
  await app.tap('Map View')
  await app.tap(map)
  await app.tap('Cancel')
}

test('a layer becomes part of a friend’s map with its own data, whatever the friend’s are called', async ({
  app,
  second,
}) => {
  const [ann, bo] = await Promise.all([register('Ann'), register('Bo')])
  await befriend(ann, bo)
  await Promise.all([begin(app, ann), begin(second, bo)])
  // Both maps have the same name and a layer Wells, but Ann's holds two wells and Bo's one. A
  // second row in his table can therefore only be hers.
  await Promise.all([bringMap(app, 'Survey', 2), bringMap(second, 'Survey')])
  await Promise.all([app.tap('Contacts'), second.tap('Contacts')])
  await Promise.all([app.tap(bo.name), second.tap(ann.name)])
  await Promise.all([openBeside(app, 'Survey'), openBeside(second, 'Survey')])

  await app.tap('Layer')
  await app.tap('Menu Wells')
  await app.tap('Share')
  await app.tap('Share the dataset')
  await app.tap('Yes')
  await app.says('Send successfully')
  await expect(app.page.getByRole('log').first()).toContainText('Wells.zip')
  await app.tap('Cowork')
  await expect(app.control('Layer')).toBeVisible()

  await second.tap('Back')
  // The layer brings its data along, so these needn't be fetched again.
  for (const [parcel, done] of [
    [/^Wells\.zip, Layer/, 'Receive successfully'],
    [/^Wells\.zip, Layer/, 'Import success'],
    [/^Wells\.zip, Dataset/, 'Import success'],
  ] as const) {
    await second.press(second.page.getByRole('button', { name: parcel }))
    // The same button is pressed twice for the layer: the first time it fetches the file, the
    // second time it imports it. The dataset starts with the import.
    await second.tap('Yes')
    await second.says(done)
  }
  await second.tap('Cowork')
  await second.tap('Attribute')
  // His own Wells keeps its name, and the dataset that arrives gets a number behind it.
  await expect(second.page.getByText('Wells_1').and(second.inReach)).toBeVisible()
  await expect(new AttributeTable(second).row(2)).toBeVisible()
})

test('pictures, maps and models arrive as what they are', async ({ app, second }) => {
  const [ann, bo] = await Promise.all([register('Ann'), register('Bo')])
  await befriend(ann, bo)
  await Promise.all([begin(app, ann), begin(second, bo)])
  await bringMap(app, 'Survey', 1, 'colours')
  await app.tap('Contacts')
  await app.tap(bo.name)
  await second.tap('Contacts')
  await second.tap(ann.name)

  const photo = Buffer.from(
    await app.page.evaluate(async () => {
      const canvas = new OffscreenCanvas(1600, 1200)
      const brush = canvas.getContext('2d')!
      for (let x = 0; x < 1600; x += 20) {
        // Draws 80 stripes of 20 pixels, each in another hue, so that the picture has content that
        // can be compared by eye.
        brush.fillStyle = `hsl(${x}, 60%, 50%)`
        brush.fillRect(x, 0, 20, 1200)
      }
      // The bytes leave the page as a plain list of numbers, and a buffer is made of them outside.
      return [...new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg' })).arrayBuffer())]
    }),
  )
  await app.tap('More')
  // The wait begins before the tap that opens the chooser, since an event that comes earlier than
  // its listener is lost. It is awaited after the last tap.
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('Picture')
  await app.press(app.page.getByText('Choose from album'))
  await (await chooser).setFiles({ name: 'bridge.jpg', mimeType: 'image/jpeg', buffer: photo })
  await app.press(app.page.getByRole('button', { name: /^Add \(/ }))

  await second.tap('Picture: bridge.jpg')
  await expect(second.control('bridge.jpg')).toBeVisible()
  await second.press(second.page.getByRole('button', { name: /^Load Origin\(/ }))
  await second.says('Receive successfully')
  await second.picture('viewer')
  await second.press(second.page.getByRole('dialog').getByRole('button', { name: 'Back' }))
  await expect(second.page.getByRole('log').first()).toContainText('✓')
  const received = `${await account(second)}ReceivedFiles`
  // Byte for byte the same, so the original has arrived and not a smaller copy made for showing.
  expect(await second.files.read(`${received}/bridge.jpg`)).toEqual(photo)

  const fromChat = async () => {
    await app.tap('More')
    await app.tap('Map')
    await app.tap('Survey')
  }
  // Returns a function, so that the way through the profile is walked when its turn in the loop
  // comes and not while the list is being built.
  const fromMine = (list: string, name: string, share: string) => async () => {
    await app.tap('Back')
    await app.tap('Profile')
    await app.tap(list)
    await app.tap(`Menu: ${name}`)
    await app.tap(share)
    await app.tap('Contacts')
    await app.tap(bo.name)
  }
  for (const [name, share, shown] of [
    ['Survey.zip', fromChat, /^Survey\.zip, Map/],
    ['Survey_1.zip', fromMine('Map', 'Survey', 'Share Map'), /^Survey\.zip, Map/],
    ['colours.zip', fromMine('AI Model', 'colours', 'Share Data'), /^colours\.zip, AI Model/],
  ] as const) {
    await share()
    await app.says('Send successfully')
    // Two parcels look alike after the second round, and the last one is the newest.
    const parcel = second.page.getByRole('button', { name: shown }).last()
    await second.press(parcel)
    await second.tap('Yes')
    await second.says('Receive successfully')
    expect(await second.files.list(received)).toContain(name)
    // The parcel has been received, so pressing it again offers the import.
    await second.press(parcel)
    await second.tap('Yes')
    await second.says('Import success')
  }
  // Neither import has replaced the other: both maps lie side by side.
  expect(await second.files.list(`${await account(second)}Data/Map`)).toEqual(
    expect.arrayContaining(['Survey.xml', 'Survey_1.xml']),
  )
  expect(await second.files.list(`${await account(second)}Data/AIModel`)).toEqual(['colours/'])

  // A map that is open beside the conversation isn't left by accident.
  await openBeside(app, 'Survey')
  // The first step back leads from the map to the conversation, where Cowork is in sight. The next
  // one would leave both and has to be confirmed.
  await app.tap('Back')
  await expect(app.control('Cowork')).toBeVisible()
  await back(app)
  await app.tap('Yes')
  await expect(app.control('Cowork')).toHaveCount(0)
})
