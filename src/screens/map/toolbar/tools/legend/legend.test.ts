/*
 * Checks what closing the legend tool leaves in the store. Each row gives the look before, a
 * colour to tap or none, and the look expected afterwards.
 */
import { expect, test, vi } from 'vitest'
import { initialLegend, setMapLegend, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { legendModule } from './index'
import { legendLook } from './legendLook'

/**
 * The width stands for a look set earlier: the first row expects it back, the second expects the
 * initial width.
 */
const wide = { ...initialLegend, widthPercent: 100 }

test.each([
  ['is hidden again, as it was, for whoever has only looked', wide, undefined, wide],
  ['keeps what was changed', wide, '#FF0000', { ...initialLegend, isShow: true, backgroundColor: '#FF0000' }],
  ['stays where it was shown before', { ...wide, isShow: true }, undefined, { ...wide, isShow: true }],
])('after Cancel the legend %s', async (_, before, color, after) => {
  vi.spyOn(NavigationService, 'navigate').mockReturnValue()
  // legendLook reads the entry of this module type, so it must match the key dispatched below.
  GLOBAL.Type = 'MAP_EDIT' as typeof GLOBAL.Type
  await store.dispatch(setMapLegend({ MAP_EDIT: before }))
  const tool = legendModule()
  await tool.action()
  expect(legendLook().isShow).toBe(true)
  const { close, colorAction } = ToolbarDispatcher.getData().actions!
  if (color) colorAction!({ type: '', key: color, layerName: '' })
  expect(close!('')).toBe(false)
  expect(legendLook()).toEqual(after)
})
