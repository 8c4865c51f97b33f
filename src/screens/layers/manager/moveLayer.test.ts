/*
 * Checks that `moveLayer` names the neighbour the user sees, not the one in the engine's list, and
 * that it makes no call when there is none.
 */
import { expect, test } from 'vitest'
import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { type Move, moveLayer } from './moveLayer'

/**
 * Names beginning with "vec" become pictures, as base maps are; a group's name goes before the
 * path.
 */
const layer = (name: string, groupName = '') => {
  const type = name.startsWith('vec') ? DatasetType.IMAGE : DatasetType.POINT
  return { name, path: groupName ? `${groupName}/${name}` : name, type, groupName } as LayerRecord
}
const base = 'vec@tianditu'
// An online map higher up is listed with the base map.
const layers = ['Marks@Label_a#', 'vec#1@tianditu', 'Wells', 'Roads', 'Town', base].map((name) => layer(name))
const inGroup = [layer('Lamps', 'Street'), layer('Trees', 'Street')]

// Without a third element no move is expected. Town to the top passes Wells, the first visible
// row, though marks and an online map lie higher.
test.each<[string, Move, unknown[]?]>([
  ['Roads', 'up', ['moveUpLayer', 'Roads', 'Wells']],
  ['Roads', 'down', ['moveDownLayer', 'Roads', 'Town']],
  ['Town', 'top', ['moveToTop', 'Town', 'Wells']],
  ['Wells', 'bottom', ['moveToBottom', 'Wells', 'Town']],
  ['Wells', 'up'],
  ['Town', 'down'],
  ['Trees', 'top', ['moveToTop', 'Street/Trees', 'Lamps']],
  ['Trees', 'down'],
])('%s goes %s by the rows that are seen', async (name, move, call) => {
  const calls = fakeService('OMap', { getLayersByGroupPath: () => inGroup })
  const moved = [...layers, ...inGroup].find((each) => each.name === name)!
  expect(await moveLayer(moved, move, layers)).toBe(call !== undefined)
  expect(calls.filter(([operation]) => operation !== 'getLayersByGroupPath')).toEqual(call ? [call] : [])
})
