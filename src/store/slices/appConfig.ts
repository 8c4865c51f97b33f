import { createAction, createReducer } from '@reduxjs/toolkit'
import { ChunkType } from '@/constants/ChunkType'
import type { Done, Operation } from '../Operation'
import { setter } from '../setter'

/** The application's configuration; an empty record until the first start has stored it. */
export interface AppConfigState {
  name?: string
  alias?: string
  version?: string
  language?: string
  supportLanguage?: string[]
  about?: unknown
  login?: string[]
  tabModules?: string[]
  mapModules?: string[]
  /** Modules that the user has seen: the others are marked as new. */
  oldMapModules?: string[]
  mineModules?: unknown[]
  /** Addresses of pictures that a build shows above the user's data, in place of the account. */
  logo1?: string
  logo2?: string
  logo3?: string
  /** Where the settings of the chat are. */
  infoServer?: { url: string; fileName: string }
  [more: string]: unknown
}

export const MODULES_SET = createAction<AppConfigState>('MODULES_SET')
export const MODULES_SET_OLD = createAction<string>('MODULES_SET_OLD')

export const appConfig = createReducer<AppConfigState>({}, (on) => {
  on.addCase(MODULES_SET, (_, { payload }) => payload).addCase(MODULES_SET_OLD, (state, { payload }) => {
    state.oldMapModules ??= []
    if (!state.oldMapModules.includes(payload)) state.oldMapModules.push(payload)
  })
})

export const setModules =
  (config?: AppConfigState, done?: Done): Operation =>
  async (dispatch, getState) => {
    if (!config) return
    dispatch(MODULES_SET(withModules(config, getState().appConfig.oldMapModules ?? [])))
    done?.()
  }

export const setOldMapModule = setter(MODULES_SET_OLD)

const kinds: readonly string[] = Object.values(ChunkType)

/** Built-in kinds are never new; at the first start nothing is. */
function withModules(config: AppConfigState, seen: readonly string[]): AppConfigState {
  const { mapModules } = config
  if (!mapModules) return config
  return {
    ...config,
    oldMapModules: mapModules.filter((key) => !seen.length || kinds.includes(key) || seen.includes(key)),
    mapModules: [...kinds.filter((kind) => !mapModules.includes(kind)), ...mapModules],
  }
}
