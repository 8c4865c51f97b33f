/*
 * Taps swatches by calling their actions, with an OCartography that only notes its arguments. The
 * tables are built on import, before any layer is set, so the right names show that the layer is
 * looked up at the tap.
 */
import { expect, test } from 'vitest'
import { provide } from '@/bridge/registry'
import { GLOBAL } from '@/utils/GLOBAL'
import { mapBackGroundColor, pointColorSet, regionBorderColorSet } from './colors'

test('a swatch colours the layer that is current when it is tapped', async () => {
  const calls: unknown[][] = []
  const noteCall = (...args: unknown[]) => calls.push(args)
  provide('OCartography', { setMarkerColor: noteCall, setFillBorderColor: noteCall })

  GLOBAL.currentLayer = { name: 'Hydrants' }
  pointColorSet[5]?.action?.()
  GLOBAL.currentLayer = { name: 'Parcels' }
  regionBorderColorSet[0]?.action?.()
  regionBorderColorSet[1]?.action?.()
  // Without a current layer a tap sends nothing: four taps, three calls.
  delete GLOBAL.currentLayer
  pointColorSet[5]?.action?.()

  expect(calls).toEqual([
    ['#00A1E9', 'Hydrants'],
    ['NULL', 'Parcels'],
    ['#FFFFFF', 'Parcels'],
  ])
})

test('the tables hold every swatch, the doubled ones too', () => {
  // Seven rows of sixteen and two more make 114; the border table puts NULL in front.
  expect([mapBackGroundColor, pointColorSet, regionBorderColorSet].map((table) => table.length)).toEqual([
    114, 114, 115,
  ])
  expect(regionBorderColorSet.at(-1)?.key).toBe('#FF0000')
})
