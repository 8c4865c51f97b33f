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
  expect(session.document?.layers[0]).toMatchObject({
    style: { marker: { opacity: 0.7 }, fill: { opacity: 0 } },
  })
})

test('the look of before comes back whole, and the steps since then can be done again', async () => {
  const before = await style.getLayerStyle(docks)
  await style.setFillForeColor('NULL', docks)
  await style.setTextFontOfLayer('BOLD', docks)
  expect(session.document?.layers[0]).toMatchObject({
    style: { fill: { color: null }, text: { bold: true } },
  })
  await style.setLayerStyle(docks, before)
  expect([session.modified, session.history.index]).toEqual([false, -1])
  await session.history.redo()
  expect(session.document?.layers[0]).toMatchObject({ style: { fill: { color: null } } })
})

test('a value that a finger looks for is one step, and none when it ends where it began', async () => {
  await style.setLineWidth(2, docks)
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
  expect(session.history.count).toBe(0)
})
