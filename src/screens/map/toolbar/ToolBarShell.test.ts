/*
 * Drives the toolbar's shell without drawing it: a fake OMap stands in for the engine and records
 * what is called. Hooks go into the dispatcher, the shell is opened and left, folded or tapped,
 * and the results are read from its state, the recorded calls or GLOBAL. The shell is new for each
 * test, but the dispatcher and GLOBAL are shared by the whole module, so what a test sets there
 * isn't undone here.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Action } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { TouchType } from '@/constants/TouchType'
import { inTurn } from '@/platform/inTurn'
import { GLOBAL } from '@/utils/GLOBAL'
import { shown } from '@/utils/toast'
import type { ToolbarButton, ToolHooks } from './FunctionModule'
import { ToolBarShell } from './ToolBarShell'
import { ToolbarDispatcher } from './ToolbarDispatcher'

let shell: ToolBarShell
/**
 * Each entry begins with the name of the engine method that was called.
 */
let calls: unknown[]

/**
 * The hooks must be set first, because opening alone doesn't make a tool the current one. With
 * data and buttons both given, the shell doesn't look up content for the code.
 */
async function open(actions: ToolHooks, type = 'MAP_TOOLS', isFullScreen = true): Promise<void> {
  ToolbarDispatcher.setData({ type, actions })
  await shell.setVisible(true, type, { data: [{ key: 'a' }], buttons: ['cancel'], isFullScreen })
}

beforeEach(() => {
  // Cancel logs an error when a close hook rejects, which one test provokes on purpose.
  vi.spyOn(console, 'error').mockReturnValue()
  calls = fakeService('OMap', { setAction: () => true })
  shell = new ToolBarShell()
})

// All three ways meet in `cancel`. The hook answers false, so the toolbar closes at once and the
// loop in `end` finds nothing left to ask; hence exactly one call.
test.each<[string, () => Promise<unknown>]>([
  ['Cancel or the back key', () => shell.cancel()],
  ['leaving the map', () => shell.end()],
  ['a tap beside its panel', () => shell.overlayOnPress()],
])('a tool cleans up once and gives the map back after %s', async (_, leave) => {
  const close = vi.fn(() => false)
  await open({ close })
  expect(GLOBAL.TouchType).toBe(TouchType.NULL)
  await leave()
  expect(close).toHaveBeenCalledOnce()
  expect(shell.getState()).toMatchObject({ isShow: false, type: '' })
  expect(GLOBAL.TouchType).toBe(TouchType.NORMAL)
  expect(JSON.stringify(calls)).toContain(`"setAction",${Action.PAN}`)
})

test('a tool that asks about unsaved work keeps the map open; one that breaks down holds nobody', async () => {
  await open({ close: () => 'asks' })
  expect(await shell.end()).toBe(false)
  expect(shell.state.isShow).toBe(true)

  // A rejection leaves the answer at its initial false, so the toolbar closes just as if the hook
  // had agreed.
  await open({ close: () => Promise.reject(new Error('no engine')) })
  expect(await shell.end()).toBe(true)
  expect(shell.state.isShow).toBe(false)
})

// The map is given back only if there is a Commit button and no commit hook. The second row fails
// on the hook, the third on the button.
test.each<[string, ToolHooks, string[], boolean]>([
  ['shows its changes at once', {}, ['cancel', 'toolbar_commit'], true],
  ['stores them by itself', { commit: () => false }, ['cancel', 'toolbar_commit'], false],
  ['has nothing to commit', {}, ['cancel'], false],
])('Cancel gives the map back or leaves it, when a tool %s', async (_, actions, buttons, isGivenBack) => {
  ToolbarDispatcher.setData({ type: 'MAP_STYLE', actions })
  await shell.setVisible(true, 'MAP_STYLE', { data: [], buttons: buttons as ToolbarButton[] })
  await shell.cancel()
  const steps = (calls as unknown[][])
    .map(([name]) => name)
    .filter((name) => name === 'noteMap' || name === 'giveMapBack')
  expect(steps).toEqual(isGivenBack ? ['noteMap', 'giveMapBack'] : ['noteMap'])
})

// The toolbar was never opened here, so `end` has nothing to close and `begin` must close by
// itself. That calls `existFullMap`, which is why the last call carries false.
test('a tool that breaks down while it begins gives the map its buttons back, and says why', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const showFullMap = vi.fn()
  shell.attach({ showFullMap, existFullMap: () => showFullMap(false) })
  await shell.begin(async () => {
    shell.showFullMap()
    throw Object.assign(new Error('full'), { code: 'no-room' })
  })
  expect([showFullMap.mock.calls.at(-1), GLOBAL.TouchType]).toEqual([[false], TouchType.NORMAL])
  await vi.waitFor(() => expect(shown.now()).toMatchObject([{ text: expect.stringMatching(/no room left/) }]))
})

// The first answer is neither false nor "asks", so Cancel leaves the toolbar open. `end` then asks
// again and gets false: two calls in all.
test('leaving the map ends a tool however deep it is, by its own steps', async () => {
  const close = vi.fn().mockResolvedValueOnce('a step back').mockResolvedValue(false)
  await open({ close })
  await shell.cancel()
  expect(shell.state.isShow).toBe(true)
  await shell.end()
  expect(shell.state.isShow).toBe(false)
  expect(close).toHaveBeenCalledTimes(2)
})

// Only a strict false closes the toolbar and empties the dispatcher; undefined or an error keeps
// both the panel and its hooks.
test.each<[string, () => unknown, boolean]>([
  ['false', () => false, false],
  ['anything else', () => undefined, true],
  ['an error', () => Promise.reject(new Error('full')), true],
])('a commit that ends with %s', async (_, commit, isOpen) => {
  await open({ commit })
  await shell.commit()
  expect(shell.state.isShow).toBe(isOpen)
  expect(Boolean(ToolbarDispatcher.getData().actions)).toBe(isOpen)
})

// Opening waits for its content, and `close` raises the turn count meanwhile. The late opening
// sees that its number is outdated and changes nothing.
test('what was asked for first and comes last does not open a closed toolbar', async () => {
  const opening = shell.setVisible(true, 'MAP_ADD')
  shell.close()
  await opening
  expect(shell.state.isShow).toBe(false)
})

// The first `showBox` folds the box and the second unfolds it. Only the first row swaps the
// button, since marks and other modules keep their menu.
test.each([
  ['the map editor', 'MAP_EDIT', 'MAP_TOOLS', 'placeholder'],
  ['the map editor, over marks', 'MAP_EDIT', 'MAP_MARKS_TAGGING_STYLE_LINE', 'menu'],
  ['another map module', 'MAP_THEME', 'MAP_TOOLS', 'menu'],
] as const)('beside a folded box of %s, the place of its menu', async (_, module, type, folded) => {
  GLOBAL.Type = module
  await shell.setVisible(true, type, { data: [{ key: 'a' }], buttons: ['cancel', 'menu', 'flex'] })
  shell.showBox()
  expect([shell.getBoxShow(), shell.state.buttons]).toEqual([false, ['cancel', folded, 'flex']])
  shell.showBox()
  expect([shell.getBoxShow(), shell.state.buttons]).toEqual([true, ['cancel', 'menu', 'flex']])
})

test('a tap beside the parameters of a theme only folds them away', async () => {
  const close = vi.fn()
  await open({ close }, 'MAP_THEME_PARAM_RANGE_MODE')
  await shell.overlayOnPress()
  expect(shell.state).toMatchObject({ isShow: true, boxHeight: 0, isFullScreen: false })
  expect(close).not.toHaveBeenCalled()
})

// The first two taps share one key, so the second is dropped while the timer runs. The map tap
// changes the count in that key, and the last tap passes as new work.
test('a button that is tapped twice works once, but again after a tap on the map', async () => {
  const work = vi.fn(() => new Promise((done) => setTimeout(done)))
  const taps = [shell.tap('save', work), shell.tap('save', work), inTurn.tap(() => {})]
  await Promise.all([...taps, shell.tap('save', work)])
  expect(work).toHaveBeenCalledTimes(2)
})

// Attaching even an empty screen publishes the shell's lookups to the dispatcher. A code without
// content yields empty lists, not undefined.
test('whoever knows only a code gets what the toolbar shows for it, and the tool behind it', async () => {
  shell.attach({})
  const played = await ToolbarDispatcher.getToolBarData('MAP_PLOTTING_ANIMATION_ITEM')
  expect(played).toMatchObject({ data: [{ key: 'startFly' }, { key: 'stop' }], buttons: ['endAnimation'] })
  expect(await ToolbarDispatcher.getToolBarData('MAP_ADD')).toEqual({ data: [], buttons: [] })
  await ToolbarDispatcher.setToolBarData('LAYER_SETTING_IMAGE_MENU')
  expect(ToolbarDispatcher.getData().type).toBe('LAYER_SETTING_IMAGE_MENU')
  expect(await ToolbarDispatcher.getMenuDialogData('LAYER_SETTING_IMAGE_MENU')).toHaveLength(2)
})
