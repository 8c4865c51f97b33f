import { type PropsWithChildren, useEffect, useState } from 'react'
import { Provider } from 'react-redux'
import type { createAppStore } from './createAppStore'

type Props = PropsWithChildren<ReturnType<typeof createAppStore>>

/** Gives a store to everything inside, and shows nothing until what was kept is back. */
export function StoreProvider({ store, persistor, children }: Props) {
  const [isRestored, setRestored] = useState(false)
  useEffect(() => {
    let isShown = true
    persistor.restored.then(() => isShown && setRestored(true))
    return () => {
      isShown = false
    }
  }, [persistor])
  return isRestored ? <Provider store={store}>{children}</Provider> : null
}
