import type { App } from './fixtures/app'
import { openSession } from './fixtures/befriend'
import { colorsAt } from './fixtures/colorsAt'
import { MapScreen } from './fixtures/mapScreen'
import { openScript } from './fixtures/openScript'
import { stroke } from './fixtures/stroke'
import { begin, expect, type Person, register, test } from './fixtures/team'
import type { Friend, Valley } from './pages/valley'

declare const valley: Valley

/** What the service calls somebody. */
async function friend(person: Person): Promise<Friend> {
  const { id } = await openSession(person)
  return { id, name: person.name }
}

/** On a bare page, while the application isn't open. */
async function inValley<Given, Answer>(
  app: App,
  work: (given: { account: string; more: Given }) => Promise<Answer>,
  account: string,
  more: Given,
): Promise<Answer> {
  const page = await openScript(app.context, 'valley.ts', app.address)
  const answer = await page.evaluate(work as never, { account, more })
  await page.close()
  return answer as Answer
}

/** Comes with a copy of the map "Survey", a receiver and friends. */
async function arrive(app: App, { name }: Person, others: readonly Person[]): Promise<void> {
  const make = async ({ account, more }: { account: string; more: Friend[] }) => {
    await valley.make(account)
    await valley.befriend(account, more)
  }
  await inValley(app, make, name, await Promise.all(others.map(friend)))
  await app.context.grantPermissions(['geolocation'])
  await app.context.setGeolocation({ longitude: 116.39, latitude: 39.9 })
}

/** Waits until the device gets the letters of its account: the first journey of a run starts the broker. */
async function isReached(app: App, person: Person): Promise<void> {
  const { id } = await friend(person)
  const receivers = async (queue: string) => {
    const answer = await fetch(`/online/broker/api/queues/%2F/${queue}?columns=consumer_details`)
    return answer.ok ? (await answer.json()).consumer_details.length : 0
  }
  await expect.poll(() => app.page.evaluate(receivers, `Message_${id}`)).toBe(1)
}

/** Friends, each on a device of their own, look at their contacts. */
async function meet(...apps: App[]): Promise<Person[]> {
  const people = await Promise.all(['Ann', 'Bo', 'Cy'].slice(0, apps.length).map(register))
  await Promise.all(
    apps.map(async (app, place) => {
      const person = people[place]!
      await arrive(app, person, people.toSpliced(place, 1))
      await begin(app, person)
      await isReached(app, person)
      await app.tap('Contacts')
    }),
  )
  return people
}

/** From the conversation to the map, to which the other one is invited. */
async function invite(app: App): Promise<void> {
  await app.tap('Settings')
  await app.tap('Map cowork')
  await app.tap('Map View')
  await app.tap('Survey')
  await app.tap('Yes')
}

/** The sign of a member on the map. */
const sign = (app: App, name: string) => app.page.getByRole('button', { name, exact: true }).and(app.inReach)

/** Whether the browser would ask before it closes the page. */
const asksToClose = (app: App) =>
  app.page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))

/** Bo puts on his map what the news say. */
async function takeOver(app: App, news: string): Promise<void> {
  await update(app, news)
  await expect(app.control('New(0)')).toBeVisible()
}

async function update(app: App, news: string): Promise<void> {
  await app.tap('New(1)')
  await app.press(app.control(news).first())
  await app.tap('Update')
  await new MapScreen(app).back()
}

test('two crews draw on one map and see each other move', async ({ app, second }) => {
  const [ann, bo] = (await meet(app, second)) as [Person, Person]
  await app.tap('Friends')
  await app.tap(bo.name)
  await invite(app)
  await second.tap(ann.name)
  await second.tap('Cowork Invitation: Survey')
  await expect(sign(app, bo.name)).toBeVisible()
  await expect(sign(second, ann.name)).toBeVisible()
  const placeOf = () => sign(second, ann.name).boundingBox()
  const before = await placeOf()
  await app.context.setGeolocation({ longitude: 116.3903, latitude: 39.9 })
  await expect.poll(async () => (await placeOf())!.x - before!.x).toBeGreaterThan(10)

  await app.tap('Layer')
  await app.tap('Menu Wells')
  await app.tap('Set as Current Layer')
  const map = new MapScreen(app)
  await map.return()
  await app.tap('Mark')
  await app.tap('Create Point')
  await map.hasTool('Commit')
  await map.touch(0, -150)
  expect(await asksToClose(second)).toBe(false)
  await app.tap('Commit')
  await expect.poll(() => asksToClose(second)).toBe(true)
  await takeOver(second, `${ann.name}: Added point, Wells`)
  await app.press(app.control('Cancel').last())
  await expect(app.control('Create Point')).toBeVisible()
  await map.touch(0, -250)
  await app.tap('Undo')
  await app.press(app.control('Undo').last())
  // What she did to an object is said there, too.
  await expect(sign(second, ann.name)).toHaveCount(2)
  await second.press(sign(second, ann.name).last())
  await second.tap('Update')
  await expect(second.control('New(0)')).toBeVisible()
  await app.tap('Redo')
  await takeOver(second, `${ann.name}: Added point, Wells`)

  await map.touch(0, -250)
  await app.tap('Mark')
  await mark(app, 300)
  await expect(second.control('New(1)')).toBeVisible()
  await map.touch(0, -250)
  await map.back()
  await app.field().fill('Is the bridge safe?')
  await app.tap('Send')
  await second.says(`${ann.name}: Is the bridge safe?`)

  // Whoever starts anew has left, and with her the cowork ends.
  await app.restart()
  await expect(app.control('Map View')).toBeVisible()
  await new MapScreen(second).back()
  await new MapScreen(second).back()
  await second.tap('Yes')
  await second.tap(ann.name)
  await second.tap('Cowork Invitation: Survey')
  await second.says('The cowork has ended')
  // What he hadn't taken over is still there.
  await update(second, `${ann.name}: Added point, Wells`)
  await expect(second.control('Mark')).toBeVisible()
  await new MapScreen(second).back()

  // She goes on alone, and sends him what she has.
  await app.tap('Map View')
  await app.tap('Cancel')
  await app.tap('Layer')
  await app.tap('Menu Wells')
  await app.tap('Share')
  await app.tap(bo.name)
  await app.tap('Share the dataset')
  await app.tap('Yes')
  for (const kind of ['Layer', 'Dataset'])
    await expect(second.page.getByRole('button', { name: `Wells.zip, ${kind}` })).toBeVisible()

  await second.page.close()
  const wells = await inValley(second, ({ account }) => valley.wells(account), bo.name, undefined)
  const { id } = await friend(ann)
  expect(wells.map(({ owner }) => owner)).toEqual([null, id, id])
})

/** Adds a point to the wells, so many layout units above the middle of the map. The tool stays open. */
async function mark(app: App, above: number): Promise<void> {
  const map = new MapScreen(app)
  await app.tap('Create Point')
  await map.hasTool('Commit')
  await map.touch(0, -above)
  await app.tap('Commit')
  await app.press(app.control('Cancel').last())
  await expect(app.control('Create Point')).toBeVisible()
}

/** Back to the map's own buttons. */
async function closeTools(app: App): Promise<void> {
  await app.press(app.control('Cancel').last())
  await expect(app.control('Mark')).toBeVisible()
}

/** Moves the point above the middle of the map by so much, up to the button that stores it. */
async function move(app: App, above: number, right: number, down: number): Promise<void> {
  const map = new MapScreen(app)
  const { width, height } = app.page.viewportSize()!
  const from = { x: width / 2, y: height / 2 - above }
  await app.tap('Edit Object')
  await map.touch(0, -above)
  await app.tap('Move')
  await app.settled()
  await stroke(app.page, [from, { x: from.x + right, y: from.y + down }])
}

test('what is drawn before somebody comes, at once or in a dead spot lies on both maps in one place', async ({
  app,
  second,
}) => {
  const [ann, bo] = (await meet(app, second)) as [Person, Person]
  await app.tap('Friends')
  await app.tap(bo.name)
  await invite(app)
  await app.tap('Layer')
  await app.tap('Menu Wells')
  await app.tap('Set as Current Layer')
  await new MapScreen(app).return()
  await app.tap('Mark')
  await mark(app, 150)

  await second.tap(ann.name)
  await second.tap('Cowork Invitation: Survey')
  await expect(sign(second, ann.name)).toBeVisible()
  await expect(second.control('New(0)')).toBeVisible()
  await second.tap('Layer')
  await second.tap('Menu Wells')
  await second.tap('Set as Current Layer')
  await new MapScreen(second).return()
  await second.tap('Mark')

  // Each moves it without having heard of the other; he does so later.
  await move(app, 150, -80, 0)
  await move(second, 150, 80, 40)
  await Promise.all([app.offline(), second.offline()])
  await app.tap('Commit')
  await second.tap('Commit')
  await Promise.all([app.offline(false), second.offline(false)])
  await closeTools(app)
  await closeTools(second)
  await takeOver(app, `${bo.name}: Updated point, Wells`)
  await expect(second.control('New(0)')).toBeVisible()

  // Her device dies before it has a network again.
  await app.offline()
  await app.tap('Mark')
  await mark(app, 250)
  await app.page.close()
  await app.offline(false)
  await app.open()
  await takeOver(second, `${ann.name}: Added point, Wells`)

  // She comes back to what he has drawn without her.
  await second.tap('Mark')
  await mark(second, 300)
  await app.tap('Contacts')
  await app.tap(bo.name)
  await app.tap('Cowork Invitation: Survey')
  await expect(sign(app, bo.name)).toBeVisible()
  const { width, height } = app.page.viewportSize()!
  const his = [{ x: width / 2, y: height / 2 - 300 }]
  await expect.poll(() => colorsAt(app.page, his)).not.toEqual(['255 255 255'])
  await expect(app.control('New(0)')).toBeVisible()

  await Promise.all([app.page.close(), second.page.close()])
  const read = ({ account }: { account: string }) => valley.wells(account)
  const wells = await inValley(app, read, ann.name, undefined)
  expect(wells).toHaveLength(4)
  expect(await inValley(second, read, bo.name, undefined)).toEqual(wells)
})

test('a cowork ends from the settings, the next one begins from the same chat, and it ends with the friendship', async ({
  app,
  second,
}) => {
  const [ann, bo] = (await meet(app, second)) as [Person, Person]
  const [anns, bos] = [new MapScreen(app), new MapScreen(second)]
  await app.tap('Friends')
  await app.tap(bo.name)
  await invite(app)
  await second.tap(ann.name)
  await second.tap('Cowork Invitation: Survey')
  await expect(sign(app, bo.name)).toBeVisible()

  await anns.back()
  await app.tap('Settings')
  await app.tap('Exit cowork')
  await app.tap('Yes')
  await app.tap(bo.name)
  await invite(app)
  await second.says(`${ann.name} invites you`)
  await bos.back()
  await second.press(second.control('Cowork Invitation: Survey').last())
  await second.tap('Yes')
  await expect(sign(second, ann.name)).toBeVisible()
  await expect(sign(app, bo.name)).toBeVisible()

  await second.tap('Layer')
  await second.tap('Menu Wells')
  await second.tap('Set as Current Layer')
  await bos.return()
  await second.tap('Mark')
  await mark(second, 150)
  await expect(app.control('New(1)')).toBeVisible()
  await bos.touch(0, -250)
  await bos.back()
  await second.tap('Settings')
  await second.tap('Delete friend')
  await second.tap('Yes')
  await expect(second.page.getByText('Do you want to close current cowork map?')).toBeVisible()
  await second.tap('Yes')
  await app.says('The cowork has ended')
  await expect(sign(app, bo.name)).toHaveCount(0)
  // What he had drawn can still be taken over.
  await update(app, `${bo.name}: Added point, Wells`)
  await expect(app.control('Mark')).toBeVisible()
  await expect(app.control('New(')).toHaveCount(0)
  await expect(second.control('Explore')).toBeVisible()
  await expect(second.control(ann.name)).toHaveCount(0)
})
