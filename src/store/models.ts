/*
 * Joins the imported slices in one table, whose keys become the keys of the whole state, so that
 * adding a slice here gives it both its place and its type, and the restorers in restoreSlices,
 * which are looked up by the same keys, can name it.
 */
import { analyst } from './slices/analyst'
import { appConfig } from './slices/appConfig'
import { backActions } from './slices/backActions'
import { chat } from './slices/chat'
import { collection } from './slices/collection'
import { cowork } from './slices/cowork'
import { device } from './slices/device'
import { down } from './slices/down'
import { externalData } from './slices/externalData'
import { histories } from './slices/histories'
import { layers } from './slices/layers'
import { localData } from './slices/localData'
import { map } from './slices/map'
import { mapModules } from './slices/mapModules'
import { nav } from './slices/nav'
import { online } from './slices/online'
import { setting } from './slices/setting'
import { symbol } from './slices/symbol'
import { template } from './slices/template'
import { toolbarStatus } from './slices/toolbarStatus'
import { user } from './slices/user'
import { waitingFiles } from './slices/waitingFiles'

/** All that screens share, slice by slice. */
export const models = {
  nav,
  layers,
  map,
  setting,
  user,
  symbol,
  collection,
  template,
  device,
  down,
  online,
  chat,
  backActions,
  analyst,
  localData,
  histories,
  externalData,
  toolbarStatus,
  appConfig,
  cowork,
  mapModules,
  waitingFiles,
}

/**
 * Derived from what each slice function returns, so it never needs editing by hand. An entry that
 * isn't a function would not compile here.
 */
export type RootState = { [Slice in keyof typeof models]: ReturnType<(typeof models)[Slice]> }
