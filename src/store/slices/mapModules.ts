import { createAction, createReducer } from '@reduxjs/toolkit'
import type { Done, Operation } from '../Operation'

/** What the store needs to know of a map module; its screens know more. */
export interface MapModule {
  key: string
}

export interface MapModulesState {
  modules: MapModule[]
  /** Index of the module in use; -1 before the first. */
  currentMapModule: number
}

export const MODULES_SET_MAP_MODULE = createAction<MapModule[]>('MODULES_SET_MAP_MODULE')
export const MODULES_SET_CURRENT_MAP_MODULE = createAction<number>('MODULES_SET_CURRENT_MAP_MODULE')

const initial: MapModulesState = { modules: [], currentMapModule: -1 }

/** The map modules that Home offers. */
export const mapModules = createReducer(initial, (on) => {
  on.addCase(MODULES_SET_MAP_MODULE, (state, { payload }) => {
    state.modules = payload
  }).addCase(MODULES_SET_CURRENT_MAP_MODULE, (state, { payload }) => {
    state.currentMapModule = payload
  })
})

export const setMapModule =
  (classes: (new () => MapModule)[] = [], done?: Done): Operation =>
  async (dispatch) => {
    dispatch(MODULES_SET_MAP_MODULE(classes.map((Module) => new Module())))
    done?.()
  }

export const setCurrentMapModule =
  (index: number, done?: Done): Operation =>
  async (dispatch) => {
    if (index < 0) return
    dispatch(MODULES_SET_CURRENT_MAP_MODULE(index))
    done?.()
  }
