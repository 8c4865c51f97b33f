import type { RootState } from './models'
import { noGisServer } from './slices/online'

const none = { mapSearchHistory: [], navigationhistory: [] }

/** What an account looked for, where it went and on which server it was is read by nobody else on this device. */
export function changeHands(state: RootState): RootState {
  const { user, histories, setting, online } = state
  const { userName } = user.currentUser
  const { owner, ofOthers, mapSearchHistory } = histories
  if (!userName || userName === owner) return state
  // Earlier versions didn't say whose they are: then they are theirs who were at work last, and come first.
  if (!owner) return { ...state, histories: { ...histories, owner: userName } }

  const { navigationhistory } = setting
  const own = ofOthers.find((other) => other.owner === userName) ?? none
  const others = ofOthers.filter((other) => other !== own)
  return {
    ...state,
    histories: {
      owner: userName,
      mapSearchHistory: own.mapSearchHistory,
      ofOthers: [...others, { owner, mapSearchHistory, navigationhistory }],
    },
    setting: { ...setting, navigationhistory: own.navigationhistory },
    online: { ...online, tolvikData: noGisServer },
  }
}
