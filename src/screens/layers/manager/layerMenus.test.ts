/*
 * Checks that, where a map module names no menu of its own, collecting is offered for a line layer
 * but not for grids, networks or drawings.
 */
import { expect, test } from 'vitest'
import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { menuOf } from './layerMenus'

test.each([
  ['lines', DatasetType.LINE, true],
  ['heights', DatasetType.GRID, false],
  ['a network', DatasetType.Network, false],
  ['a drawing', DatasetType.CAD, false],
])('a layer of %s can be collected into: %s', (_, type, isOffered) => {
  const layer = { name: 'Site', type, themeType: 0 } as LayerRecord
  const commands = menuOf(layer, 'layers', {}).map(({ command }) => command)
  expect(commands.includes('collect')).toBe(isOffered)
})
