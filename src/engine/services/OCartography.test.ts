/*
 * Runs the styling operations on a map with one vector and one raster layer, built afresh before
 * each test so that history counts start at zero. Values go in through the setters and are read
 * back through the getters or from the document itself. The tests on undo then compare the
 * history's index and count, which show whether a call left a step behind.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { newLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { createOCartography } from './OCartography'

let session: Session
let style: ReturnType<typeof createOCartography>
beforeEach(() => {
  // Styling changes just the document, so no test here gets as far as the data service and an
  // empty object is enough.
  session = createSession({} as Remote<DataService>)
  const map = newMap('Harbour')
  const layers = [
    newLayer(map, 'Field', { name: 'Docks', type: 5 }),
    newLayer(map, 'Field', { name: 'Relief', type: 83 }),
  ]
  session.replace({ ...map, layers })
  style = createOCartography(session)
})
const docks = 'Docks@Field'
const relief = 'Relief@Field'

test('what callers set they get back, transparency in percent', async () => {
  await style.setMarkerSize(12, docks)
  await style.setMarkerAlpha(30, docks)
  await style.setFillOpaqueRate(100, docks)
  await style.setLineWidth(2, docks)
  await style.setGridOpaqueRate(25, relief)
  await style.setGridContrast(-40, relief)
  expect([
    await style.getMarkerSize(docks),
    await style.getMarkerAlpha(docks),
    await style.getFillOpaqueRate(docks),
    await style.getLineWidth(docks),
    await style.getGridOpaqueRate(relief),
    await style.getGridContrast(relief),
  ]).toEqual([12, 30, 100, 2, 25, -40])
  // 30 percent transparency is kept as opacity 0.7 and 100 percent as 0; the getters above turn
  // that back.
  expect(session.document?.layers[0]).toMatchObject({
    style: { marker: { opacity: 0.7 }, fill: { opacity: 0 } },
  })
})

test('the look of before comes back whole, and neither undo nor redo finds what was tried out', async () => {
  await style.setMarkerColor('#112233', docks)
  // Taken after one step, the marker's colour. The steps that follow are the ones that have to
  // vanish.
  const before = await style.getLayerStyle(docks)
  await style.setTextFontOfLayer('BOLD', docks)
  await style.setMarkerColor('#445566', docks)
  for (const face of ['BOLD', 'ITALIC']) await style.setTextFontOfLayer(face, docks)
  await style.setMarkerColor('#112233', docks)
  await style.setTextFontOfLayer('ITALIC', docks)
  await style.setFillForeColor('NULL', docks)
  await style.setLayerStyle(docks, before)
  expect(await style.getLayerStyle(docks)).toEqual(before)
  // Index 0 is the last step in force: only the first colour is left.
  expect([session.history.index, session.history.count]).toEqual([0, 1])

  // A look that was given back unchanged leaves what can be done again.
  await session.history.undo()
  // The undone step must still be there to redo, hence index -1 with a count of 1.
  await style.setLayerStyle(docks, await style.getLayerStyle(docks))
  expect([session.history.index, session.history.count]).toEqual([-1, 1])
})

test('a value that a finger looks for is one step, and none when it ends where it began', async () => {
  await style.setLineWidth(2, docks)
  // The trials 3, 7 and 5 and the final 4 make one step from 2 to 4. The next round ends at 4
  // again and adds none, so a single undo leads back to 2.
  for (const width of [3, 7, 5]) await style.setLineWidth(width, docks, true)
  await style.setLineWidth(4, docks)
  expect(session.history.count).toBe(2)
  for (const width of [9, 4]) await style.setLineWidth(width, docks, true)
  await style.setLineWidth(4, docks)
  expect(session.history.count).toBe(2)
  await session.history.undo()
  expect(await style.getLineWidth(docks)).toBe(2)
})

test.each([
  ['no colour', () => style.setMarkerColor('red', docks)],
  ['no size', () => style.setMarkerSize(0, docks)],
  ['a picture has no fill', () => style.setFillForeColor('#112233', relief)],
  ['no such layer', () => style.getMarkerSize('Nowhere')],
])('says no: %s', async (_, call) => {
  await expect(call()).rejects.toThrow()
  // A refused call throws before it changes the document, so there is nothing to undo.
  expect(session.history.count).toBe(0)
})
