import { ConfigUtils } from '@/bridge/EngineBridge'
import { ChunkType } from '@/constants/ChunkType'
import { store } from '@/store'
import { mapModuleKeys } from '../mapModules/configurations'
import { loadMapModules } from '../startUp/accounts'

const isBuiltIn = (key: string) => Object.hasOwn(ChunkType, key)
const userName = () => store.getState().user.currentUser.userName ?? ''

/** Map modules that an account chooses for itself, by their keys. Those that come with every edition aren't among them. */
export async function appletsOfAccount(): Promise<{ enabled: string[]; others: string[] }> {
  const all: string[] = mapModuleKeys.filter((key) => !isBuiltIn(key))
  const recorded = (await ConfigUtils.getApplets(userName())) ?? []
  return {
    enabled: recorded.filter((key) => all.includes(key)),
    others: all.filter((key) => !recorded.includes(key)),
  }
}

/** Home shows these after what is built in, in this order. */
export async function enableApplets(keys: readonly string[]): Promise<void> {
  const builtIn = Object.keys(ChunkType).filter((key) => mapModuleKeys.some((each) => each === key))
  await ConfigUtils.recordApplets(userName(), [...builtIn, ...keys])
  await loadMapModules(userName())
}
