import { createAction, createReducer } from '@reduxjs/toolkit'
import type { NavRecord } from '@/utils/navigation/routes'
import { setter } from '../setter'

export const NAV_SET = createAction<Partial<NavRecord>>('NAV_SET')

/** Where the user is: the navigator's pages as it last reported them. */
export const nav = createReducer<Partial<NavRecord>>({}, (on) => {
  on.addCase(NAV_SET, (_, { payload }) => payload)
})

export const setNav = setter(NAV_SET, {})
