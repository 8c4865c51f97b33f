import { createAction, createReducer } from '@reduxjs/toolkit'
import { setter } from '../setter'
import type { NavigationHistoryItem } from './setting'

export interface SearchEntry {
  x: number
  y: number
  pointName: string
  /** Inside a building. */
  floor?: string
  address: string
}

export interface HistoriesState {
  /** Of the account at work. */
  mapSearchHistory: SearchEntry[]
  /** Its name; empty until the accounts are loaded for the first time. */
  owner: string
  /** What waits for the other accounts of this device. */
  ofOthers: {
    owner: string
    mapSearchHistory: SearchEntry[]
    navigationhistory: NavigationHistoryItem[]
  }[]
}

const initial: HistoriesState = { mapSearchHistory: [], owner: '', ofOthers: [] }

export const MAP_SEARCH_HISTORY = createAction<SearchEntry[]>('MAP_SEARCH_HISTORY')

/** Places found before, the oldest first. */
export const histories = createReducer(initial, (on) => {
  on.addCase(MAP_SEARCH_HISTORY, (state, { payload }) => {
    state.mapSearchHistory = payload
  })
})

export const setMapSearchHistory = setter(MAP_SEARCH_HISTORY, [])
