/*
 * Keeps one record that says which datasource is in use and where it lies, with empty texts until
 * an action fills it.
 */
import { createAction, createReducer } from '@reduxjs/toolkit'
import { setter } from '../setter'

export interface CollectionState {
  datasourceName: string
  datasourceParentPath: string
  datasourceServer: string
  /** The engine's code for it. */
  datasourceType: number | string
}

const initial: CollectionState = {
  datasourceName: '',
  datasourceParentPath: '',
  datasourceServer: '',
  datasourceType: '',
}

export const SET_COLLECTION_INFO = createAction<Partial<CollectionState>>('SET_COLLECTION_INFO')

/** The datasource that takes what is collected. */
export const collection = createReducer(initial, (on) => {
  // The former state is ignored, so nothing is merged: a payload with just datasourceName empties
  // the other three fields.
  on.addCase(SET_COLLECTION_INFO, (_, { payload }) => ({
    datasourceName: payload.datasourceName || '',
    datasourceParentPath: payload.datasourceParentPath || '',
    datasourceServer: payload.datasourceServer || '',
    datasourceType: payload.datasourceType || '',
  }))
})

export const setCollectionInfo = setter(SET_COLLECTION_INFO, {})
