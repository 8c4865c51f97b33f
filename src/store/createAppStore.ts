import { combineReducers, configureStore, createAction, freeze, type Middleware } from '@reduxjs/toolkit'
import { browserKeyValueStore, memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { outlivingPage } from '@/platform/storage/outlivingPage'
import { cloneObj } from '@/utils/dataUtil'
import { changeHands } from './changeHands'
import { models, type RootState } from './models'
import { persist } from './persist'
import { complete, keptSlices, lasting, longLists, restoreSlices } from './restoreSlices'

const RESTORE = createAction<Partial<RootState>>('RESTORE')

const slices = combineReducers(models)
const root: typeof slices = (state, action) =>
  RESTORE.match(action)
    ? freeze({ ...slices(state, action), ...action.payload }, true)
    : changeHands(slices(state, action))

/** Records in the store can't be changed, so it takes copies: what callers hand in stays theirs. */
const takeCopies: Middleware = () => (next) => (action) => {
  const { payload, ...rest } = action as { payload?: unknown }
  return next(payload === undefined ? action : { ...rest, payload: cloneObj(payload) })
}

/** Only tests bring a storage of their own. */
const deviceStorage = () =>
  typeof indexedDB === 'undefined'
    ? memoryKeyValueStore()
    : outlivingPage(browserKeyValueStore('state'), 'settings')

/** A new store and what keeps it over a restart. Show nothing before `persistor.restored`. */
export function createAppStore(storage = deviceStorage()) {
  const store = configureStore({
    reducer: root,
    middleware: (usual) =>
      // The store also holds functions and the modules' instances, which the checks would refuse.
      usual({ serializableCheck: false, immutableCheck: false }).concat(takeCopies),
  })
  const restore = (kept: Readonly<Record<string, unknown>>) => {
    const { slices, unusable } = restoreSlices(store.getState(), kept)
    store.dispatch(RESTORE(slices))
    return unusable
  }
  return {
    store,
    persistor: persist(store, { names: keptSlices, lasting, longLists, complete, restore }, storage),
  }
}
