import { createAction, createReducer } from '@reduxjs/toolkit'
import { setter } from '../setter'

export interface ImportItem {
  item?: unknown
  [more: string]: unknown
}

export const SET_IMPORT_ITEM = createAction<ImportItem | ''>('SET_IMPORT_ITEM')

/** What the import centre is importing now; the empty text when it is idle. */
export const externalData = createReducer<{ importItem: ImportItem | '' }>({ importItem: '' }, (on) => {
  on.addCase(SET_IMPORT_ITEM, (state, { payload }) => {
    state.importItem = payload
  })
})

export const setImportItem = setter(SET_IMPORT_ITEM)
