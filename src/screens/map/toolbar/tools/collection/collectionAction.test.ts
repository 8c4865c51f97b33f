/*
 * Tries the collecting actions against a made-up engine: submitting, cancelling, looking for
 * positions, closing, and coming back to a track. fakeService takes the answers a test needs and
 * gives back the list of calls, so names and order can be compared with what the user was told by
 * toast, bubble or dialog. The toolbar's data and the toast are renewed before each test. What a
 * test puts into GLOBAL stays there until something replaces it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { OVCollectorType } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { words } from '@/language'
import { appState } from '@/platform/appState'
import { backgroundTimer } from '@/platform/backgroundTimer'
import { FileError } from '@/platform/files/FileError'
import { PositionError } from '@/platform/position'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { collectionAction } from './collectionAction'

const { LINE_GPS_PATH, LINE_HAND_POINT, POINT_GPS, POINT_HAND, REGION_HAND_POINT } = OVCollectorType
const setToolbarVisible = vi.fn()
const say = vi.spyOn(Toast, 'show')

beforeEach(() => {
  // The reset forgets the calls of the test before, so "exactly once" counts from here. The empty
  // return value then keeps the real toast from running.
  say.mockReset().mockReturnValue()
  // No test may start the real timer. The last one also looks at when `stop` is called.
  vi.spyOn(backgroundTimer, 'start').mockReturnValue()
  vi.spyOn(backgroundTimer, 'stop').mockReturnValue()
  ToolbarDispatcher.setData({ actions: collectionAction })
  ToolbarDispatcher.setParams({ setToolbarVisible })
  fakeService('OMap')
})

// A rejection and a plain false are told apart: the first speaks of saving, the second of a line
// too short.
test.each([
  ['could not be stored', () => Promise.reject(new Error('No room')), words().Prompt.SAVE_FAILED],
  ['is no line yet', () => false, words().Application.LINE_TOO_SHORT],
])('a walk that %s says so, and is neither ended nor dropped', async (_, submit, text) => {
  const calls = fakeService('OCollector', { submit })
  expect(await collectionAction.collectionSubmit(LINE_GPS_PATH)).toBe(false)
  // Nothing but the submit may reach the engine. A cancel in this list would mean that the walk
  // was dropped.
  expect(calls.map(([name]) => name)).toEqual(['submit'])
  expect(say).toHaveBeenCalledExactlyOnceWith(text)
})

test('a second tap on Submit, which finds nothing left, takes nothing back of the first', async () => {
  // Plays an engine that gives its collection away once: the first submit gets true, the second
  // finds nothing.
  let isLeft = true
  fakeService('OCollector', {
    submit() {
      const isStored = isLeft
      isLeft = false
      return isStored
    },
  })
  // Both taps start before either is waited for. The second gets the same false as a line too
  // short, yet here nothing may be said about it.
  const taps = [0, 1].map(() => collectionAction.collectionSubmit(LINE_HAND_POINT))
  expect(await Promise.all(taps)).toEqual([true, false])
  expect(say).not.toHaveBeenCalled()
})

test("a collection that can't begin says why, and gives the map its buttons back", async () => {
  fakeService('OCollector', { setDataset: () => Promise.reject(new FileError('no-room', '')) })
  await collectionAction.showCollection(POINT_HAND, 'Wells@Site')
  expect(say.mock.calls[0]?.[0]).toContain(words().Application.DEVICE_FULL)
  // Only the last call counts, since the toolbar may have been set up before the failure.
  expect(setToolbarVisible.mock.lastCall).toEqual([false])
})

test('a region that crosses itself is stored only when it is meant so', async () => {
  const calls = fakeService('OCollector', { isCrossed: () => true, submit: () => true })
  for (const isMeant of [false, true]) {
    // Answers the question about crossing lines, first with no and then with yes.
    GLOBAL.crossingQuestion = { isMeant: async () => isMeant }
    expect(await collectionAction.collectionSubmit(REGION_HAND_POINT)).toBe(isMeant)
  }
  GLOBAL.crossingQuestion = undefined
  // Two submits were asked for, but only the one that was meant went through to the engine.
  expect(calls.filter(([name]) => name === 'submit')).toHaveLength(1)
})

// The number is the count the engine reports, and the last column says whether the collection goes
// without a question. A hand-set point goes even with a count of 3, while two taps of a line are
// already asked about.
test.each([
  ['a line of one tap is dropped at once', LINE_HAND_POINT, 1, true],
  ['a line of two taps is asked about', LINE_HAND_POINT, 2, false],
  ['a point goes at once, however often it was moved', POINT_HAND, 3, true],
  ['one position goes at once', POINT_GPS, 1, true],
  ['several are asked about', POINT_GPS, 4, false],
])('beside Submit, %s', async (_, mode, steps, isDropped) => {
  const setVisible = vi.fn()
  GLOBAL.SimpleDialog = { set: () => {}, setVisible, reset: () => {} }
  const calls = fakeService('OCollector', { getPositionReport: () => ({ count: steps }) })
  await collectionAction.cancel(mode)
  // One of two things happens: the engine is told to cancel and no dialog opens, or the dialog
  // opens once and the engine hears nothing, as nobody answers here.
  expect(calls.some(([name]) => name === 'cancel')).toBe(isDropped)
  expect(setVisible).toHaveBeenCalledTimes(isDropped ? 0 : 1)
})

test('a submit waits for the position that the device still looks for, and stores nothing without it', async () => {
  // Notes events as they happen. `push` gives the new length, so Boolean makes true of it, which
  // serves as the engine's answer.
  const order: unknown[] = []
  let locate = async () => {
    // Late on purpose: a submit that didn't wait would put 'stored' ahead of 'position'.
    await new Promise((late) => setTimeout(late, 20))
    return Boolean(order.push('position'))
  }
  fakeService('OCollector', { addGPSPoint: () => locate(), submit: () => Boolean(order.push('stored')) })
  const addAndSubmit = () =>
    Promise.all([collectionAction.addPosition(), collectionAction.collectionSubmit(POINT_GPS)])
  // Two pairs begin together, and still each position has to be stored before the next one
  // arrives.
  await Promise.all([addAndSubmit(), addAndSubmit()])
  expect(order).toEqual(['position', 'stored', 'position', 'stored'])

  // The fake calls `locate` through an arrow function, so it picks up this new one.
  locate = () => Promise.reject(new PositionError('timeout', 'No signal'))
  // The failed search doesn't reject: addPosition ends with undefined and the submit with false.
  expect(await addAndSubmit()).toEqual([undefined, false])
  // Still the four entries from above, so nothing was stored this time.
  expect(order).toHaveLength(4)
})

test.each([
  ['confirmAction', true, ['addGPSPoint', 'addInexactPoint', 'submit']],
  ['cancelAction', false, ['addGPSPoint']],
] as const)('a rough position is taken only by %s', async (answer, isStored, expected) => {
  // This dialog answers itself as soon as it is set, with the one answer that the row names.
  GLOBAL.SimpleDialog = { set: (options) => options[answer]?.(), setVisible: () => {}, reset: () => {} }
  const calls = fakeService('OCollector', {
    addGPSPoint: () => Promise.reject(new PositionError('inexact', '', 480)),
    addInexactPoint: () => true,
    submit: () => true,
  })
  // Not waited for yet, so the submit is called while the position is still being dealt with.
  const added = collectionAction.addPosition()
  expect(await collectionAction.collectionSubmit(POINT_GPS)).toBe(isStored)
  await added
  // Only the beginning is compared, so calls that follow don't matter. In the row with the
  // refusal, the false above shows that nothing was stored.
  expect(calls.map(([name]) => name).slice(0, expected.length)).toEqual(expected)
})

test('a rough position that the device has no room for says so, and keeps nobody waiting', async () => {
  GLOBAL.SimpleDialog = { set: (options) => options.confirmAction?.(), setVisible: () => {}, reset: () => {} }
  fakeService('OCollector', {
    addGPSPoint: () => Promise.reject(new PositionError('inexact', '', 480)),
    // The user agrees to the rough position, but then the storing of it fails.
    addInexactPoint: () => Promise.reject(new FileError('no-room', '')),
  })
  const added = collectionAction.addPosition()
  // The submit has to come back with false, not wait for a point that won't arrive.
  expect(await collectionAction.collectionSubmit(POINT_GPS)).toBe(false)
  await added
  expect(say.mock.calls[0]?.[0]).toContain(words().Application.DEVICE_FULL)
})

test('the search for a position is shown, and nobody who closes or cancels waits for its end', async () => {
  // Collects the titles of the bubbles, and 'over' when they are cleared.
  const said: unknown[] = []
  const addBubble = ({ title }: { title?: string }) => void said.push(title)
  GLOBAL.bubblePane = { addBubble, clear: () => said.push('over'), reset: () => {} }
  const calls = fakeService('OCollector', {
    // Never settles, so only closing or cancelling can end the wait.
    addGPSPoint: () => new Promise(() => {}),
    getPositionReport: () => ({ count: 0 }),
  })
  for (const end of [collectionAction.close, () => collectionAction.cancel(POINT_GPS)]) {
    // Emptied in place, because the fakes above hold on to this very array.
    said.length = 0
    const added = collectionAction.addPosition()
    const submitted = collectionAction.collectionSubmit(POINT_GPS)
    // The search must have been announced, with exactly one bubble, before it is broken off.
    await vi.waitFor(() => expect(said).toEqual([expect.any(String)]))
    await end()
    await added
    // Both promises settle though the search never does, and the bubble is cleared.
    expect([await submitted, said.at(-1)]).toEqual([false, 'over'])
  }
  expect(calls.map(([name]) => name)).not.toContain('submit')
})

test('what is cleared away after a collection leaves the tool that was opened meanwhile alone', async () => {
  // Takes the function that ends the clearing, so the test decides when that happens.
  let clearedAway = () => {}
  fakeService('OCollector', {
    dropSpareLayers: () => new Promise<void>((done) => (clearedAway = done)),
  })
  const closed = collectionAction.close()
  // The old tool's actions are gone while its layers are still being cleared. In that gap the next
  // tool is opened.
  await vi.waitFor(() => expect(ToolbarDispatcher.getData().actions).toBeUndefined())
  ToolbarDispatcher.setData({ actions: collectionAction })
  // Lets the clearing end and waits for the whole of `close`, so the check below sees what was
  // done last.
  await vi.waitFor(() => {
    clearedAway()
    return closed
  })
  expect(ToolbarDispatcher.getData().actions).toBe(collectionAction)
})

test('who comes back to a track that the device held up hears of it, and it goes on unless they stop it', async () => {
  // Replaced once startTrack listens for the app's return. The test then plays that return by
  // calling it.
  let comeBack = (_: boolean) => {}
  vi.spyOn(appState, 'onChange').mockImplementation((listener) => {
    comeBack = listener
    return () => {}
  })
  const asked: { cancelAction?: () => unknown }[] = []
  // Keeps the questions without answering them, so the track can be looked at while one is open.
  GLOBAL.SimpleDialog = { set: (options) => asked.push(options), setVisible: () => {}, reset: () => {} }
  fakeService('OCollector')
  await collectionAction.startTrack(LINE_GPS_PATH)

  const now = Date.now()
  // Five seconds away pass without a word, sixty lead to a question. Where the limit lies between
  // them is left open here.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 5000)
  comeBack(true)
  expect(asked).toEqual([])
  clock.mockReturnValue(now + 60_000)
  // Forgets earlier stops, so only those after the return count.
  vi.mocked(backgroundTimer.stop).mockClear()
  comeBack(true)
  expect(asked).toHaveLength(1)
  // The question alone stops nothing: the track runs on until it is answered.
  expect(backgroundTimer.stop).not.toHaveBeenCalled()
  // The dialog's cancelAction is the answer that stops the track.
  await asked[0]?.cancelAction?.()
  expect(backgroundTimer.stop).toHaveBeenCalled()
  // Sets the clock going again, which would otherwise stand still for whatever runs next.
  clock.mockRestore()
})
