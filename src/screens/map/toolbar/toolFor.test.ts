/*
 * Checks that nameFor gives a code to the tool whose pattern fits it most exactly, and gives
 * nothing when no pattern fits. Numbers are compared as text, and 3 belongs to no tool.
 */
import { expect, test } from 'vitest'
import { ConstToolType } from '@/constants/ConstToolType'
import { nameFor } from './toolFor'

// Codes that several tools begin, or that look as if one did.
test.each([
  ['MAP_TOOL_GPSINCREMENT', 'toolModule'],
  ['MAP_TOOL_ATTRIBUTE_RELATE', 'relateModule'],
  ['MAP_THEME_PARAM_RANGE_MODE', 'themeModule'],
  [ConstToolType.PLOT_ANIMATION_WAY, 'plotAnimationModule'],
  ['MAP3D_SYMBOL_POINT', 'mark3DModule'],
  ['MAP3D_SYMBOL_SELECT', 'tool3DModule'],
  ['MAP3D_TOOL_FLYLIST', 'fly3DModule'],
  ['LEGEND_POSITION', 'legendModule'],
  ['MAP_EDIT_START', 'editModule'],
  ['MAP_ADD', undefined],
  ['MAP_ANALYST_START', undefined],
  [3, undefined],
])('%s is served by %s', (code, name) => {
  expect(nameFor(code)).toBe(name)
})
