/*
 * Drives the real connection module and store against a message service held in memory, with fake
 * timers in place of its pauses. Tests set who receives, log accounts in through the store or
 * change the open pages, let time pass, and then look at the receiver, the letters, the toasts and
 * the logouts. The first test calls startConversation once for all: its subscription to the store
 * and the module's state last through the later tests, which therefore log in under other ids.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { http } from '@/platform/http'
import { setModules, setNav, setUsers, store } from '@/store'
import { Toast } from '@/utils/toast'

/** The message service, and which device receives for the account. */
const service = vi.hoisted(() => {
  // The receiver is 'this' for the device under test, 'other' for a second one, and empty when
  // nobody receives.
  const state = { isThere: true, receiver: '', letters: [] as string[], groups: [] as string[] }
  return {
    state,
    connectService: async () => state.isThere,
    disconnectionService: async () => {
      if (state.receiver === 'this') state.receiver = ''
    },
    async startReceiveMessage() {
      if (!state.isThere || state.receiver === 'other') return false
      state.receiver = 'this'
      return true
    },
    stopReceiveMessage: async () => {},
    declareSession: async (_: unknown, group: string) => state.groups.push(group) > 0,
    async sendMessage(text: string) {
      // Only the logout letter passes without a connection, since it is sent while this device is
      // still trying to become the receiver.
      if (state.receiver !== 'this' && JSON.parse(text).type !== 999) throw new Error('no connection')
      state.letters.push(text)
      return true
    },
  }
})
vi.mock('@/bridge/EngineBridge', async (original) => ({
  ...(await original<object>()),
  OMessageService: service,
}))
vi.mock('@/utils/MessageQueueAdmin', () => ({
  MessageQueueAdmin: {
    // False without a service and empty without a receiver. Both make a refused start count as a
    // dead spot rather than as a lost account.
    getConsumer: async () => service.state.isThere && service.state.receiver,
    sessionsOf: async () => service.state.groups,
    closeConnection: async () => {
      service.state.receiver = ''
    },
  },
}))
vi.mock('@/platform/files/files', () => ({ files: { exists: async () => false, write: async () => {} } }))
vi.mock('./onlineFriendList', () => ({ onlineFriendList: { read: async () => undefined } }))
const isCutOff = vi.hoisted(() => vi.fn(async () => false))
vi.mock('@/utils/isCutOff', () => ({ isCutOff }))
vi.mock('@/platform/network', () => ({ network: { isReachable: () => true, onChange: () => () => {} } }))
// Changes are never reported here, so tests call handleStateChange themselves.
vi.mock('@/platform/appState', () => ({ appState: { isActive: () => true, onChange: () => () => {} } }))
const loggedOut = vi.hoisted(() => vi.fn())
vi.mock('@/store', async (original) => ({
  ...(await original<object>()),
  // Only counts. The account stays in the store, and the connection module goes on with it as its
  // user.
  logOut: () => async () => void loggedOut(),
}))

const { _logout, handleStateChange, startConversation } = await import('./connection')
const { FriendListStore } = await import('./FriendListStore')
const { _sendMessage } = await import('./sendMessage')
const toast = vi.spyOn(Toast, 'show').mockReturnValue()
fakeService('OMap')
const account = (userId: string) => ({ userType: 'common_user', userName: userId, userId, nickname: userId })
const logIn = (userId: string) => store.dispatch(setUsers([account(userId)]))
const { state } = service

beforeEach(() => {
  vi.useFakeTimers()
  // Forgets the calls but keeps what mocks answer: an isCutOff set to true by one test stays so
  // for those after it.
  vi.clearAllMocks()
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(http, 'send').mockImplementation(async () => Response.json({ MSG_IP: '/online/chat' }) as never)
})

test('an account receives on the device where it has logged in last, and a dead spot logs nobody out', async () => {
  await store.dispatch(setModules({ infoServer: { url: '/settings', fileName: '' } }))
  await logIn('1')
  state.isThere = false
  startConversation()
  await vi.advanceTimersByTimeAsync(200_000)
  // Many tries fail in this time, but the failure is told once until a connection succeeds.
  expect(toast.mock.calls).toEqual([['Failed to connect to message service']])
  state.isThere = true
  await vi.advanceTimersByTimeAsync(60_000)
  expect(state.receiver).toBe('this')

  // Whoever has just come out of a dead spot doesn't wait for the next look.
  state.isThere = false
  await vi.advanceTimersByTimeAsync(60_000)
  state.isThere = true
  state.receiver = ''
  // The look at 300 seconds fails, and so do the tries 3 and 6 seconds after one another, at 303
  // and 309. The next is due 12 seconds later, at 321. The clock stands at 320, so 4 seconds are
  // enough, while the next look would come at 360.
  await vi.advanceTimersByTimeAsync(4000)
  expect(state.receiver).toBe('this')

  state.receiver = 'other'
  await logIn('2')
  // The other device never reacts to the logout letter. Ten tries of 300 milliseconds pass, then
  // its connection is closed and this device takes over, after about 3 seconds.
  await vi.advanceTimersByTimeAsync(5000)
  expect(state.receiver).toBe('this')
  expect(JSON.parse(state.letters[0]!)).toMatchObject({ type: 999, user: {} })
  expect(loggedOut).not.toHaveBeenCalled()

  state.receiver = 'other'
  // Account 2 is no longer new here, so the next look gives way to the other device instead of
  // taking the account back.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(loggedOut).toHaveBeenCalledTimes(1)
  expect(toast.mock.lastCall?.[0]).toBe('Your account is logged in on other device')
})

const show = (...names: string[]) =>
  store.dispatch(setNav({ routes: names.map((routeName) => ({ routeName, key: routeName })) }))

test('whoever is on a map when another device takes the account stays until it is closed, and takes nothing back', async () => {
  await show('Tabs', 'MapStack')
  state.receiver = ''
  await logIn('4')
  await vi.advanceTimersByTimeAsync(1000)
  const look = async () => {
    handleStateChange('active')
    await vi.advanceTimersByTimeAsync(5000)
  }
  state.receiver = 'other'
  await look()
  expect(toast.mock.lastCall?.[0]).toContain('until what you have begun here is finished')
  state.receiver = ''
  // The account is free again, but its user is the one who is leaving, so restart only
  // disconnects.
  await look()
  await show('Tabs', 'MapStack', 'CoworkTabs')
  await vi.advanceTimersByTimeAsync(0)
  expect(state.receiver).toBe('')
  expect(toast).toHaveBeenCalledTimes(1)
  expect(loggedOut).not.toHaveBeenCalled()

  // The map is gone from the stack. The cowork page alone holds nobody back.
  await show('Tabs', 'CoworkTabs')
  await vi.advanceTimersByTimeAsync(0)
  expect(loggedOut).toHaveBeenCalledTimes(1)
})

test('an object that was cut off keeps an account here only until it could be taken up on a map', async () => {
  isCutOff.mockResolvedValue(true)
  await show('Tabs')
  await logIn('5')
  await vi.advanceTimersByTimeAsync(1000)
  void _logout('Login expired')
  // A page other than a map can't take up the object, so the logout goes on waiting.
  await show('Tabs', 'Personal')
  await vi.advanceTimersByTimeAsync(0)
  expect(loggedOut).not.toHaveBeenCalled()
  await show('Tabs', 'MapStack')
  await vi.advanceTimersByTimeAsync(0)
  await show('Tabs')
  await vi.advanceTimersByTimeAsync(0)
  expect(loggedOut).toHaveBeenCalledTimes(1)
})

test('whoever opens a map while it is looked for what was cut off stays, too', async () => {
  let answer = (_: boolean) => {}
  await show('Tabs')
  await logIn('8')
  await vi.advanceTimersByTimeAsync(1000)
  // Keeps the question open until the test answers it, so that the map opens in between.
  isCutOff.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  void _logout('Login expired')
  await show('Tabs', 'MapStack')
  answer(false)
  await vi.advanceTimersByTimeAsync(0)
  expect(loggedOut).not.toHaveBeenCalled()
  await show('Tabs')
  await vi.advanceTimersByTimeAsync(0)
  expect(loggedOut).toHaveBeenCalledTimes(1)
})

test('whoever logs in while another login waits for its end is connected, and can be shown out', async () => {
  await show('Tabs', 'MapStack')
  await logIn('6')
  await vi.advanceTimersByTimeAsync(1000)
  void _logout('Login expired')
  await vi.advanceTimersByTimeAsync(1000)
  // Logging in as 6 again gives a new user object with the same id. It is followed all the same,
  // because the former one is leaving. Account 7 then simply replaces it.
  for (const next of ['6', '7']) {
    state.receiver = ''
    await logIn(next)
    await vi.advanceTimersByTimeAsync(1000)
    expect(state.receiver).toBe('this')
  }
  // Two logouts now wait for the map to close. The first finds that its user has been replaced and
  // ends without effect, so one is counted.
  void _logout('Login expired')
  await show('Tabs')
  await vi.advanceTimersByTimeAsync(0)
  expect(loggedOut).toHaveBeenCalledTimes(1)
})

test('a device without a connection looks for one as soon as somebody sends, and keeps the order', async () => {
  Object.assign(state, { isThere: false, receiver: '' })
  await logIn('3')
  // The next try is due after 3 seconds. Only 1 has passed and the clock stands still from here,
  // so it is sending that connects.
  await vi.advanceTimersByTimeAsync(1000)
  state.isThere = true
  state.letters = []
  const send = (message: string) => _sendMessage(JSON.stringify({ type: 901, message }), 'bo')
  expect(await Promise.all(['first', 'second'].map(send))).toEqual([true, true])
  expect(state.receiver).toBe('this')
  expect(state.letters.map((letter) => JSON.parse(letter).message)).toEqual(['first', 'second'])
})

test('a service that has lost a group hears of it again from who has made it', async () => {
  await logIn('9')
  await vi.advanceTimersByTimeAsync(1000)
  const group = (masterID: string) => ({
    id: `Group_1_${masterID}`,
    groupName: 'Bridge',
    masterID,
    members: [],
  })
  for (const maker of ['1', '9']) await FriendListStore.addToGroupList(group(maker))
  // The group made by account 1 is left alone. By the second look the service lists the other one,
  // which isn't declared twice.
  for (let looks = 0; looks < 2; looks++) {
    handleStateChange('active')
    await vi.advanceTimersByTimeAsync(1000)
    expect(state.groups).toEqual(['Group_1_9'])
  }
})

test('whoever only makes a friend is asked, too, whether letters may be announced', () => {
  const requestPermission = vi.fn(async () => 'denied')
  vi.stubGlobal('Notification', { permission: 'default', requestPermission })
  vi.stubGlobal('navigator', { userActivation: { isActive: true } })
  // Not awaited: permission has to be requested before the call first yields, as the stubs are
  // removed right after it.
  void _sendMessage(JSON.stringify({ type: 903, user: {}, message: '' }), '2', true)
  vi.unstubAllGlobals()
  expect(requestPermission).toHaveBeenCalledOnce()
})
