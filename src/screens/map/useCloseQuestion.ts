import { useEffect } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import { CoworkSession } from '@/conversation'

/** How often to look whether the map has changes, in ms: a page that closes has no time for questions of its own. */
const pace = 1000

/** What others have drawn, and this map has not yet, goes with the page, too. */
const hasChanges = async () =>
  CoworkSession.hasNews || (await OMap.mapIsModified()) || (await OMap.hasUnsavedEdit())

/** Has the browser ask before it closes the application over a map with changes. */
export function useCloseQuestion(isOpen: boolean, isChanged = hasChanges): void {
  useEffect(() => {
    if (!isOpen) return
    let isModified = false
    const timer = setInterval(async () => {
      isModified = await isChanged().catch(() => false)
    }, pace)
    const ask = (event: BeforeUnloadEvent) => {
      if (isModified) event.preventDefault()
    }
    addEventListener('beforeunload', ask)
    return () => {
      clearInterval(timer)
      removeEventListener('beforeunload', ask)
    }
  }, [isOpen, isChanged])
}
