/*
 * Takes two devices, `app` and `second`, through friendship and chat, doing something on one and
 * looking for its effect on the other. In the first journey each stage stands on what the last one
 * left, from the request over messages with and without a network to the end of the friendship, so
 * its steps can't change places. The second holds back answers on the chat's web socket. Besides
 * the screen, `standing` reads the friend lists among the device's files.
 */
import type { App } from './fixtures/app'
import { befriend } from './fixtures/befriend'
import { choose } from './fixtures/home'
import { stroke } from './fixtures/stroke'
import { begin, expect, register, say, test } from './fixtures/team'

/** How things stand with somebody, as this device keeps it: 1 is a friend. */
async function standing(app: App, name: string): Promise<number | undefined> {
  // The accounts on the device are gone through in turn, and the first whose list knows the name
  // decides. A missing folder or list counts as empty, so a stranger gives undefined and not 0.
  for (const account of (await app.files.list('Quorvi/User')) ?? []) {
    const text = await app.files.read(`Quorvi/User/${account}Data/Temp/friend.list`)
    const { userInfo } = JSON.parse(String(text ?? '{"userInfo":[]}')) as {
      userInfo: { name: string; info: { isFriend: number } }[]
    }
    const found = userInfo.find((friend) => friend.name === name)
    if (found) return found.info.isFriend
  }
  return undefined
}

const conversation = (app: App) => app.page.getByRole('log').first()

test('two people find each other and talk, also across a dead spot', async ({ app, second }) => {
  const [ann, bo, cy] = await Promise.all([register('Ann'), register('Bo'), register('Cy')])
  await Promise.all([begin(app, ann), begin(second, bo)])

  await app.tap('Contacts')
  // Whom another device of hers has found comes when the list is pulled down.
  await befriend(ann, cy)
  await app.settled()
  await stroke(app.page, [
    { x: 200, y: 300 },
    { x: 200, y: 600 },
  ])
  await expect(app.control(cy.name)).toBeVisible()
  await choose(app, 'Add Friends')
  await app.field('Email/Phone/Nickname').fill(bo.phoneNumber)
  await app.tap('SEARCH')
  await app.tap(bo.name)
  await app.tap('Yes')
  await app.says('Your request is on its way')
  await app.tap('Back')

  // Looked up anew at each use: one mark after the request, two after the first message, none once
  // the friend is deleted.
  const news = second.page.getByRole('img', { name: 'New Message' }).and(second.inReach)
  await expect(news).toHaveCount(1)
  await second.tap('Contacts')
  await second.tap('Messages')
  await second.tap('Notification')
  await second.tap(ann.name)
  await second.tap('Yes')
  await second.tap('Back')
  // Each device writes its own list some time after the tap, so both are polled before the talk
  // begins.
  await expect.poll(() => standing(second, ann.name)).toBe(1)
  await expect.poll(() => standing(app, bo.name)).toBe(1)

  await app.tap('Friends')
  await app.tap(bo.name)
  await say(app, 'Grüße 你好')
  await expect(news).toHaveCount(2)
  await second.tap(ann.name)
  await expect(conversation(second)).toContainText('Grüße 你好')

  // A short dead spot only makes it late.
  await app.offline()
  await say(app, 'Wait for me')
  await app.offline(false)
  await expect(conversation(second)).toContainText('Wait for me')
  await expect(conversation(app)).not.toContainText('Not sent')

  // What is written without a network stays written, also what wasn't sent yet.
  await app.offline()
  // The notice has to be there before the network returns. Otherwise this message would only be
  // late, like the one before.
  await say(app, 'The bridge is closed')
  await expect(conversation(app)).toContainText('Not sent')
  await app.field('Input message...').fill('Take the road by')
  await app.offline(false)
  await app.restart()
  await app.tap('Contacts')
  await app.tap(bo.name)
  await expect(app.field('Input message...')).toHaveValue('Take the road by')
  await app.tap('Not sent. Tap to send it again.')
  await expect(conversation(second)).toContainText('The bridge is closed')
  await expect(conversation(app)).not.toContainText('Not sent')

  await second.tap('Settings')
  await second.tap('Delete friend')
  await second.tap('Yes')
  await expect(news).toHaveCount(0)
  // The entry stays in the other's list with 0. Were it removed, `standing` would give undefined
  // and this would fail.
  await expect.poll(() => standing(app, bo.name)).toBe(0)
  await say(app, 'Are you there?')
  await expect(conversation(app)).toContainText("The opposite haven't added you as friend yet")
  await expect(second.control(ann.name)).toHaveCount(0)
})

test('a message whose answer was lost can be sent again, and is read once', async ({ app, second }) => {
  const [ann, bo] = await Promise.all([register('Ann'), register('Bo')])
  await befriend(ann, bo)
  let areLost = false
  // Has to stand before `begin`, because only sockets opened afterwards are routed. What the page
  // sends still passes by itself, but with `onMessage` set, what the service sends reaches the
  // page only through `line.send`.
  await app.context.routeWebSocket(/online\/chat/, (line) => {
    const service = line.connectToServer()
    service.onMessage((message) => {
      if (!areLost || !JSON.parse(String(message)).ask) line.send(message)
    })
  })
  await Promise.all([begin(app, ann), begin(second, bo)])
  await Promise.all([app.tap('Contacts'), second.tap('Contacts')])
  await Promise.all([app.tap(bo.name), second.tap(ann.name)])
  // Switched on only now, so that signing in and opening the conversation still get their answers.
  areLost = true
  await say(app, 'The bridge is closed')
  await expect(conversation(second)).toContainText('The bridge is closed')
  areLost = false
  await app.restart()
  await app.tap('Contacts')
  await app.tap(bo.name)
  await app.tap('Not sent. Tap to send it again.')
  await expect(conversation(app)).not.toContainText('Not sent')
  // A second copy of the first message would have been sent before this one. Counting after this
  // one has arrived keeps the check from passing too early.
  await say(app, 'Take the other road')
  await expect(conversation(second)).toContainText('Take the other road')
  await expect(second.page.getByText('The bridge is closed').and(second.inReach)).toHaveCount(1)
})
