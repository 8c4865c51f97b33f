import type { RefObject } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { setCurrentMap, store } from '@/store'
import { tellFailure } from '@/utils/whyFailed'
import { dressMap } from '../dressMap'
import { tellMissingData } from '../openMapData'
import { ToolbarDispatcher } from '../toolbar/ToolbarDispatcher'
import { type Ask, questionAbout } from './ask'

type Dressing = RefObject<Promise<void> | undefined>

/** Asks about changes of the map that nobody saved. Until the answer it is open as it was saved. */
export async function askForMaps(ask: Ask, dressing: Dressing): Promise<void> {
  const { MAP_UNFINISHED, MAP_GO_ON, MAP_AS_SAVED } = words().Application
  for (const { id, name, path, changed } of await OMap.getUnfinishedMaps()) {
    const answer = await ask(questionAbout(MAP_UNFINISHED, name, changed), {
      goOn: MAP_GO_ON,
      drop: path ? MAP_AS_SAVED : words().Prompt.SAVE_NO,
    })
    if (answer === 'goOn') await goOn(id, path ? undefined : name, dressing)
    if (answer !== 'drop') return
    await OMap.discardMapChanges(id)
  }
}

/** `newName`: the map has no file, and takes the place of the one that the module has opened. */
async function goOn(id: string, newName: string | undefined, dressing: Dressing): Promise<void> {
  const { setContainerLoading } = ToolbarDispatcher.getParams()
  setContainerLoading?.(true, words().Prompt.LOADING)
  try {
    // One after the other: the same marks come over both.
    await dressing.current
    await OMap.resumeMap(id)
    if (newName !== undefined) await store.dispatch(setCurrentMap({ name: newName, path: '' }))
    dressing.current = dressMap()
    await dressing.current
    await tellMissingData()
  } catch (error) {
    tellFailure(words().Prompt.EDIT_FAILED, error)
  } finally {
    setContainerLoading?.(false)
  }
}
