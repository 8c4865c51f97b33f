/*
 * Takes a fresh store through a first start, an update and a tap, and checks which modules count
 * as seen after each.
 */
import { expect, test } from 'vitest'
import { createAppStore } from '../createAppStore'
import { setModules, setOldMapModule } from './appConfig'

test('a module that an update brings is new until it is tapped', async () => {
  const { dispatch, getState } = createAppStore().store
  const config = { name: 'Quorvi', mapModules: ['MAP_EDIT', 'Forest'] }
  await dispatch(setModules(config))
  expect(getState().appConfig).toMatchObject({ oldMapModules: config.mapModules })
  expect(getState().appConfig.mapModules?.slice(-3)).toEqual(['APPLET_ADD', 'MAP_EDIT', 'Forest'])

  const updated = { ...config, mapModules: [...config.mapModules, 'Water', 'MAP_3D'] }
  await dispatch(setModules(updated))
  // Water is no built-in kind and wasn't there at the first start, so it alone is missing; MAP_3D
  // counts as seen at once.
  expect(getState().appConfig.oldMapModules).toEqual(['MAP_EDIT', 'Forest', 'MAP_3D'])
  await dispatch(setOldMapModule('Water'))
  await dispatch(setModules(updated))
  expect(getState().appConfig.oldMapModules).toEqual(updated.mapModules)
})
