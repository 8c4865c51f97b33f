import { createAction, createReducer } from '@reduxjs/toolkit'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { PageName } from '@/utils/navigation/pages'
import { deepestRoute, type NavRecord, navRecord } from '@/utils/navigation/routes'
import type { Operation } from '../Operation'

type BackAction = () => unknown

export const BACK_ACTION_SET = createAction<{ key: string; action: BackAction }>('BACK_ACTION_SET')
export const BACK_ACTION_REMOVE = createAction<{ key: string }>('BACK_ACTION_REMOVE')

/** What the back key does on each page that wants it otherwise than closing. */
export const backActions = createReducer<Record<string, BackAction>>({}, (on) => {
  on.addCase(BACK_ACTION_SET, (state, { payload: { key, action } }) => ({ ...state, [key]: action })).addCase(
    BACK_ACTION_REMOVE,
    (state, { payload }) => {
      delete state[payload.key]
    },
  )
})

/** Without a key it is meant for the page that shows now. */
export const setBackAction =
  ({ key, action }: { key?: PageName; action: BackAction }): Operation =>
  async (dispatch, getState) => {
    const page = key ?? pageOf(getState().nav) ?? pageOfNavigator()
    if (page) dispatch(BACK_ACTION_SET({ key: page, action }))
  }

export const removeBackAction =
  ({ key }: { key?: PageName } = {}): Operation =>
  async (dispatch, getState) => {
    const page = key ?? pageOf(getState().nav)
    if (page) dispatch(BACK_ACTION_REMOVE({ key: page }))
  }

function pageOf(nav: Partial<NavRecord>): string | undefined {
  return nav.routes?.length ? deepestRoute(nav as NavRecord)?.routeName : undefined
}

/** Before the first change of page has reached the store. */
function pageOfNavigator(): string | undefined {
  const state = NavigationService.getTopLevelNavigator()?.getRootState()
  return state && pageOf(navRecord(state))
}
