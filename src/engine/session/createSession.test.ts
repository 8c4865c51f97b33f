/*
 * Runs a whole session, map half and device half together, against a data service of three mocks.
 * Each test starts with a fresh session and a new map without a path, changes it through the
 * session, and then reads the document, the modified flag and the place in the history. The later
 * tests turn to the view, the listeners and the opening and closing of datasources, where the
 * calls that reached the mocks are what counts.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { newMap } from '../document/newMap'
import type { MapDocument } from '../document/types'
import { wgs84 } from '../geometry/crs'
import type { Session } from '../session'
import type { DrawnMap } from '../view/types'
import { createSession } from './createSession'

/**
 * A mock that resolves means success. For datasource it means that the file is still open, so a
 * test that wants it gone has to make it reject.
 */
const openDatasource = vi.fn(async (_path: string) => {})
const closeDatasource = vi.fn(async (_path: string) => {})
const datasource = vi.fn(async (_path: string) => {})

let session: Session
beforeEach(() => {
  // This forgets the recorded calls but keeps the implementations, so call counts start at zero in
  // each test.
  vi.clearAllMocks()
  session = createSession({ openDatasource, closeDatasource, datasource } as unknown as Remote<DataService>)
  session.replace(newMap('Harbour'))
})

const background = (color: string) => (document: MapDocument) => ({
  ...document,
  settings: { ...document.settings, background: color },
})
/**
 * Scale, angle and slant are fixed, so a document that took its look from this view can be
 * recognised by 1000, 20 and 0.
 */
const viewAt = (center: number[], show = () => {}) =>
  ({
    show,
    center: () => center,
    scale: () => 1000,
    goal: () => ({}),
    angle: () => 20,
    slant: () => 0,
  }) as unknown as DrawnMap
const color = () => session.document?.settings.background
/**
 * The index is that of the last step still done, -1 when there is none, while the count includes
 * undone steps that can be redone.
 */
const steps = () => [session.history.index, session.history.count]

test('undo and redo walk through the changes, and a new change ends the future', async () => {
  expect(steps()).toEqual([-1, 0])
  for (const each of ['#111111', '#222222', '#333333']) session.change(background(each))
  expect(steps()).toEqual([2, 3])
  await session.history.undo()
  expect([color(), ...steps()]).toEqual(['#222222', 1, 3])
  // Both are started before either has finished, and each must still take its own step: from index
  // 1 to -1.
  await Promise.all([session.history.undo(), session.history.undo()])
  expect([color(), ...steps()]).toEqual(['#FFFFFF', -1, 3])
  expect(await session.history.undo()).toBe(false)
  // The argument is the index to arrive at, so this redoes two steps at once, from -1 to 1.
  await session.history.redo(1)
  expect(color()).toBe('#222222')
  // At index 1 of 3 the undone third step is dropped and the new one takes its place, which gives
  // index 2 and again a count of 3.
  session.change(background('#444444'))
  expect(steps()).toEqual([2, 3])
  expect(await session.history.redo()).toBe(false)
})

test('steps at either end are forgotten, and the map stays as it is', async () => {
  for (const each of ['#111111', '#222222', '#333333', '#444444']) session.change(background(each))
  await session.history.undo()
  const { history } = session
  // Index 2 of 4 here. Refused are a step in the middle, a range that holds done and undone steps
  // together, and an index past the end.
  expect([history.remove(1), history.remove(0, 3), history.remove(4)]).toEqual([false, false, false])
  // Removing the undone step 3 leaves index 2 of 3. Removing the two oldest then moves the index
  // down to 0 of 1, without touching the colour.
  expect([history.remove(3), history.remove(0, 1), color(), ...steps()]).toEqual([
    true,
    true,
    '#333333',
    0,
    1,
  ])
  await history.undo()
  expect([color(), ...steps()]).toEqual(['#222222', -1, 1])
})

test('a map counts as changed only while it says something else than the saved one', async () => {
  // A copy with equal content is another object, yet no reason to save. Neither are center and
  // scale in the next line, whereas the angle is.
  session.change((document) => ({ ...document }))
  session.change((document) => ({ ...document, view: { ...document.view, center: [5, 5], scale: 10 } }))
  expect(session.modified).toBe(false)
  session.change((document) => ({ ...document, view: { ...document.view, angle: 10 } }))
  expect(session.modified).toBe(true)
  await session.history.undo()
  expect(session.modified).toBe(false)
})

test('objects that were drawn on a map are a reason to save it only while it has no file', async () => {
  const drawn = { undo: async () => {}, redo: async () => {} }
  session.history.add(drawn)
  expect(session.modified).toBe(true)
  await session.history.undo()
  expect(session.modified).toBe(false)
  await session.history.redo()
  session.history.clear()
  // Clearing the history takes the steps away but not the drawn objects, so a map without a path
  // stays modified.
  expect([session.modified, ...steps()]).toEqual([true, -1, 0])
  session.markSaved('/Quorvi/User/Customer/Data/Map/Harbour.xml')
  session.history.add(drawn)
  expect(session.modified).toBe(false)
})

test('what changes while the map is being written stays unsaved', () => {
  session.change(background('#111111'))
  const written = session.document as MapDocument
  session.change(background('#222222'))
  session.markSaved('/Quorvi/User/Customer/Data/Map/Harbour.xml', written)
  expect(session.modified).toBe(true)
})

test('a silent change while the map is being written is no reason to save it again', () => {
  session.change(background('#111111'))
  const written = session.document as MapDocument
  // Each silent change is linked to the document it came from. Saving follows these links from the
  // written document through both names and ends at the present one.
  for (const name of ['Port', 'Quay']) session.change((each) => ({ ...each, name }), { silent: true })
  session.markSaved('/Quorvi/User/Customer/Data/Map/Harbour.xml', written)
  expect(session.modified).toBe(false)
})

test('what the work brings along while the map is being written is a reason to save it again', () => {
  session.change(background('#111111'))
  const written = session.document as MapDocument
  session.change((each) => ({ ...each, crs: wgs84 }), { silent: 'unasked' })
  session.change((each) => ({ ...each, name: 'Port' }), { silent: true })
  session.markSaved('/Quorvi/User/Customer/Data/Map/Harbour.xml', written)
  expect(session.modified).toBe(true)
  // The unasked change is passed over, and the name that came after it is applied to the written
  // document by itself. So the saved one has the new name but still the former coordinate system.
  expect(session.saved).toEqual({ ...written, name: 'Port' })
})

test('a silent change is no step, no reason to save, and no undo takes it away', async () => {
  session.change(background('#111111'))
  session.markSaved('')
  session.change((document) => ({ ...document, name: 'Port' }), { silent: true })
  expect([session.modified, ...steps()]).toEqual([false, 0, 1])
  await session.history.undo()
  // The silent change was made to the earlier documents of the history as well, which is why the
  // name outlasts the undo of the colour.
  expect([session.document?.name, color()]).toEqual(['Port', '#FFFFFF'])
})

test('a cancelled tool leaves the map as it was, with the steps before it', () => {
  session.change(background('#111111'))
  // The clone shares no object with the history, so its step must be found by content.
  const before = structuredClone(session.document as MapDocument)
  for (const each of ['#222222', '#333333']) session.change(background(each))
  session.restore(before)
  expect([color(), ...steps()]).toEqual(['#111111', 0, 1])
})

test('a change of data is a step among the others', async () => {
  const done: string[] = []
  session.change(background('#111111'))
  session.history.add({
    undo: async () => void done.push('back'),
    redo: async () => void done.push('again'),
  })
  await session.history.undo()
  expect([done, color()]).toEqual([['back'], '#111111'])
  await session.history.undo()
  await session.history.redo(1)
  // Redoing up to index 1 passes the colour first and the data step after it.
  expect([done, color()]).toEqual([['back', 'again'], '#111111'])
})

test('a data step that fails to go back stays done', async () => {
  session.history.add({ undo: () => Promise.reject(new Error('The device is full')), redo: async () => {} })
  await expect(session.history.undo()).rejects.toThrow('full')
  // The index moves only once the step has succeeded, so the undo can be tried again.
  expect(steps()).toEqual([0, 1])
})

test('the view gets every document, also one that was opened before it came', () => {
  const show = vi.fn()
  session.setView(viewAt([0, 0], show))
  session.change(background('#111111'))
  session.replace(null)
  // The first call comes from setView itself, the second from the change, and the last one hands
  // over null.
  expect(show.mock.calls.map(([document]) => document?.settings.background)).toEqual([
    '#FFFFFF',
    '#111111',
    undefined,
  ])
  expect(() => session.change(background('#222222'))).toThrow('No map is open')
})

test('when somebody who hears of a change makes another one, nobody is left with the former map', () => {
  const heard: (string | undefined)[] = []
  // This one must be added first, so that its change happens before the second listener has heard
  // of the outer one. The condition ends the recursion after one round.
  session.onDocument(() => color() === '#111111' && session.change(background('#222222')))
  session.onDocument((document) => heard.push(document?.settings.background))
  session.change(background('#111111'))
  expect(heard.at(-1)).toBe('#222222')
})

test('whoever comes back to the map finds it where it was left, unchanged', () => {
  session.change(background('#111111'))
  session.markSaved('')
  session.setView(viewAt([8, 50]))
  // Taking the view away is what writes its position into the document, without a step and without
  // making the map modified.
  session.setView(null)
  expect(session.document?.view).toEqual({ center: [8, 50], scale: 1000, angle: 20, slant: 0 })
  expect([session.modified, ...steps()]).toEqual([false, 0, 1])
})

test('undo leads back to the former coordinate system also where fingers have taken a turn of the map back', async () => {
  const turned = (angle: number) => (document: MapDocument) => ({
    ...document,
    view: { ...document.view, angle },
  })
  session.change(turned(20), { silent: true })
  session.change(turned(30))
  session.change((document) => ({ ...document, crs: wgs84 }))
  session.setView(viewAt([8, 50]))
  // Going to a document with another crs first takes the look from the view, in the middle of the
  // undo. The view says angle 20, the same as before the step to 30, and that must not lead the
  // undo astray.
  await session.history.undo()
  expect(session.document?.crs).toEqual(newMap().crs)
})

test('a datasource is opened once for each alias, in the folder of the account', async () => {
  session.setAccount('/Quorvi/User/anna/')
  // The second call waits for the first, then finds the alias open and returns, since it names no
  // path of its own.
  await Promise.all([session.openDatasource('Field'), session.openDatasource('Field')])
  await session.openDatasource('Field')
  expect(openDatasource.mock.calls).toEqual([['/Quorvi/User/anna/Data/Datasource/Field.pqb']])
  await expect(session.openDatasource('Field', '/Quorvi/User/anna/Other.pqb')).rejects.toThrow('Another')
  // Somebody deletes the file, and another one comes into its place.
  const path = '/Quorvi/User/anna/Data/Datasource/Field.pqb'
  datasource.mockRejectedValueOnce(new Error('Not open'))
  // The first call learns that the file is gone and opens it again. The second waits, is told that
  // it is there, and opens nothing, so the total is two.
  await Promise.all([session.openDatasource('Field', path), session.openDatasource('Field', path)])
  expect(openDatasource).toHaveBeenCalledTimes(2)
  await session.closeDatasource('Field')
  await session.closeDatasource('Field')
  expect(closeDatasource).toHaveBeenCalledTimes(1)
  openDatasource.mockRejectedValueOnce(new Error('Not there'))
  await expect(session.openDatasource('Gone')).rejects.toThrow('Not there')
  // An alias is entered only after its file has opened, so a failed opening leaves nothing behind.
  expect(session.path('Gone')).toBeUndefined()
})

test('closing without an alias lets go of what the closed map used, and of nothing else', async () => {
  const link = { alias: 'Field', server: '/Quorvi/User/Customer/Data/Datasource/Field.pqb', engineType: 219 }
  await session.openDatasource('Field')
  await session.openDatasource('Own')
  // Now the map names Field, which marks it as used. Own was never in a map, so closing without an
  // alias will not touch it.
  session.change((document) => ({ ...document, datasources: [link] }))
  await session.closeDatasource('')
  expect([...session.datasources.keys()]).toEqual(['Field', 'Own'])
  // Without a map no alias is needed any more, but Field is still remembered as used and can be
  // closed.
  session.replace(null)
  await session.closeDatasource('')
  expect([...session.datasources.keys()]).toEqual(['Own'])
})
