/*
 * Feeds one report with an id and one without to both download reducers, each from its initial
 * state, and expects an entry for the first alone.
 */
import { expect, test } from 'vitest'
import { DOWNLOADING_FILE, down } from './down'
import { online, UPDATEDOWNLIST } from './online'

const lost = { id: '', progress: 40, downed: false, downloaded: false, params: {} as never }
const known = { ...lost, id: 'Tovela' }

test.each([
  ['a file', (report: typeof lost) => down(undefined, DOWNLOADING_FILE(report)).downloads],
  ['online data', (report: typeof lost) => online(undefined, UPDATEDOWNLIST(report)).down],
])('a report about %s that says not which stands in no list', (_, listAfter) => {
  expect([listAfter(known), listAfter(lost)]).toEqual([[known], []])
})
