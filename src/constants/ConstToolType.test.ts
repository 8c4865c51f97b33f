import { afterEach, expect, test, vi } from 'vitest'
import { ConstToolType } from './ConstToolType'

afterEach(() => vi.unstubAllGlobals())

// The toolbar finds the tool for a code by these words.
const families = [
  'MAP_TOOL',
  'MAP_ANALYSIS',
  'MAP_PROCESS',
  'MAP_MARKS',
  'MAP_INCREMENT_',
  'MAP_THEME',
  'MAP_EDIT_',
  'MAP_TOPO_',
  'MAP3D_',
  'LEGEND',
]

test('no code belongs to two tools', () => {
  const codes = Object.values(ConstToolType).filter((value) => typeof value === 'string')
  const ambiguous = codes.filter((code) => families.filter((family) => code.includes(family)).length > 1)
  expect(ambiguous).toEqual([])
})

test('heights follow the window', () => {
  vi.stubGlobal('document', {})
  const heightIn = (innerWidth: number, innerHeight: number) => {
    vi.stubGlobal('window', { innerWidth, innerHeight })
    return ConstToolType.TOOLBAR_HEIGHT[2]
  }
  expect(heightIn(360, 640)).toBeLessThan(heightIn(1280, 800))
})
