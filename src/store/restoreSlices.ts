import { type MessageLists, messageLists, withHistories, withoutHistories } from './chatHistories'
import { ModelUtils } from './ModelUtils'
import type { RootState } from './models'
import type { Lists } from './persist'
import type { ChatState } from './slices/chat'
import { restoreMap } from './slices/map'
import { restoreSymbol } from './slices/symbol'
import { restoreTemplate } from './slices/template'

/** Makes a slice out of what was kept of it; nothing when that is no good. */
type Restore<State> = (kept: State, initial: State) => State | undefined

/** A route that was on the map went with it. */
function restoreSetting(kept: RootState['setting'], initial: RootState['setting']) {
  const slice = whole(kept, initial)
  return slice && { ...slice, mapNavigation: initial.mapNavigation }
}

/** What others had drawn in a cowork was only known to the page that has ended. */
function restoreChat(kept: ChatState, initial: ChatState) {
  const slice = whole(kept, initial)
  return slice && { ...slice, coworkNewMessage: initial.coworkNewMessage }
}

const restorers: { [Name in keyof RootState]?: Restore<RootState[Name]> } = {
  setting: restoreSetting,
  chat: restoreChat,
  template: restoreTemplate,
  symbol: restoreSymbol,
  map: restoreMap,
  histories: whole,
  appConfig: (kept) => kept,
  cowork: whole,
  waitingFiles: whole,
}

/** The slices that outlive the application. */
export const keptSlices = Object.keys(restorers)

/**
 * A slice without what a restore drops anyway, and without what has records of its own: such lists are long, and the
 * store is written at every change.
 */
export function lasting(name: string, slice: unknown): unknown {
  if (name === 'chat') return withoutHistories(slice as ChatState)
  const restore = restorers[name as keyof RootState] as Restore<unknown>
  return restore === whole ? slice : restore(slice, slice)
}

export const longLists = ({ chat }: RootState): Lists => messageLists(chat)

export const complete = (name: string, slice: unknown, lists: Lists): unknown =>
  name === 'chat' ? withHistories(slice, lists as MessageLists) : slice

export interface Restored {
  slices: Partial<RootState>
  /** Names of the slices that start anew because what was kept of them is no good. */
  unusable: string[]
}

export function restoreSlices(initial: RootState, kept: Readonly<Record<string, unknown>>): Restored {
  const restored = Object.entries(kept).map(([name, slice]) => [name, restoreSlice(initial, name, slice)])
  return {
    slices: Object.fromEntries(restored.filter(([, slice]) => slice)),
    unusable: restored.filter(([, slice]) => !slice).map(([name]) => name as string),
  }
}

function restoreSlice(initial: RootState, name: string, kept: unknown): unknown {
  const restore = restorers[name as keyof RootState] as Restore<object> | undefined
  const isRecord = typeof kept === 'object' && kept !== null && !Array.isArray(kept)
  return isRecord ? restore?.(kept, initial[name as keyof RootState]) : undefined
}

/**
 * The version step: a slice that an older version has kept gets the fields that came later, so that an update never
 * costs the user a setting. One whose fields hold something else than they should is damaged.
 */
function whole<State extends object>(kept: State, initial: State): State | undefined {
  const slice = ModelUtils.checkModel(initial, { ...initial, ...kept })
  return slice === initial ? undefined : slice
}
