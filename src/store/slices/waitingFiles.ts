/*
 * Holds a list of paths that adding extends and removing shortens, both by exact string.
 */
import { createAction, createReducer } from '@reduxjs/toolkit'

export const ADD_WAITING_FILES = createAction<readonly string[]>('ADD_WAITING_FILES')
export const REMOVE_WAITING_FILE = createAction<string>('REMOVE_WAITING_FILE')

/** Files that were added for an import which hasn't happened yet. */
export const waitingFiles = createReducer<{ paths: string[] }>({ paths: [] }, (on) => {
  on.addCase(ADD_WAITING_FILES, (state, { payload }) => {
    // A path listed already keeps its place: a, b plus b, c gives a, b, c.
    state.paths = [...new Set([...state.paths, ...payload])]
  })
  on.addCase(REMOVE_WAITING_FILE, (state, { payload }) => {
    state.paths = state.paths.filter((path) => path !== payload)
  })
})
