import { type PropsWithChildren, type ReactNode, useEffect, useState } from 'react'
import { Provider } from 'react-redux'
import type { createAppStore } from './createAppStore'

interface Props extends PropsWithChildren<ReturnType<typeof createAppStore>> {
  /** Shown until what was kept is back. */
  restoring?: ReactNode
}

/** Gives a store to everything inside, once what was kept is back. */
export function StoreProvider({ store, persistor, restoring, children }: Props) {
  const [isRestored, setRestored] = useState(false)
  useEffect(() => {
    let isShown = true
    persistor.restored.then(() => isShown && setRestored(true))
    return () => {
      isShown = false
    }
  }, [persistor])
  return isRestored ? <Provider store={store}>{children}</Provider> : restoring
}
