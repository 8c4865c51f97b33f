import { createAction, createReducer } from '@reduxjs/toolkit'
import { setter } from '../setter'

export interface SearchEntry {
  x: number
  y: number
  pointName: string
  /** Inside a building. */
  floor?: string
  address: string
}

export interface HistoriesState {
  mapSearchHistory: SearchEntry[]
}

export const MAP_SEARCH_HISTORY = createAction<SearchEntry[]>('MAP_SEARCH_HISTORY')

/** Places found before, the oldest first. */
export const histories = createReducer<HistoriesState>({ mapSearchHistory: [] }, (on) => {
  on.addCase(MAP_SEARCH_HISTORY, (state, { payload }) => {
    state.mapSearchHistory = payload
  })
})

export const setMapSearchHistory = setter(MAP_SEARCH_HISTORY, [])
