import { createAction, createReducer } from '@reduxjs/toolkit'
import type { Done, Operation } from '../Operation'

export interface ToolbarStatus {
  canUndo: boolean
  canRedo: boolean
}

export const TOOLBAR_STATUS = createAction<Partial<ToolbarStatus> | undefined>('TOOLBAR_STATUS')

const initial: ToolbarStatus = { canUndo: false, canRedo: false }

/** Whether the map can take a step back or forth. */
export const toolbarStatus = createReducer(initial, (on) => {
  on.addCase(TOOLBAR_STATUS, (state, { payload }) => (payload ? { ...state, ...payload } : initial))
})

/** Only the flags that are given change; nothing takes both back. */
export const setToolbarStatus =
  (changes?: Partial<ToolbarStatus> | null, done?: Done): Operation =>
  async (dispatch) => {
    dispatch(TOOLBAR_STATUS(changes ?? undefined))
    done?.()
  }
