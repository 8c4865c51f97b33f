import { useEffect, useState } from 'react'
import { words } from '@/components/words'
import { setLanguage, store } from '@/store'
import { PlainMessage } from './PlainMessage'

/** Stands in place of the application where the browser gives it nothing to keep data in. */
export function CannotStart() {
  const [isReady, setReady] = useState(false)
  useEffect(() => {
    const show = () => setReady(true)
    store.dispatch(setLanguage('AUTO')).then(show, show)
  }, [])
  if (!isReady) return null
  const { INSECURE_ADDRESS, NO_STORAGE } = words().Application
  return <PlainMessage title="Quorvi" text={isSecureContext ? NO_STORAGE : INSECURE_ADDRESS} />
}
