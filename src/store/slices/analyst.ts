import { createAction, createReducer } from '@reduxjs/toolkit'
import { setter } from '../setter'

export interface AnalystParams {
  type?: string | number
  actionType?: string | number
  /** Heads the map meanwhile. */
  title?: string
  backAction?: () => unknown
  [more: string]: unknown
}

export const SET_ANALYST_PARAMS = createAction<AnalystParams | null>('SET_ANALYST_PARAMS')

/** The analysis that takes something from the map; null when there is none. */
export const analyst = createReducer<{ params: AnalystParams | null }>({ params: null }, (on) => {
  on.addCase(SET_ANALYST_PARAMS, (state, { payload }) => {
    state.params = payload
  })
})

/** Without parameters the analysis ends. */
export const setAnalystParams = setter(SET_ANALYST_PARAMS, null)
