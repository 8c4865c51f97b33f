import { useEffect, useState } from 'react'
import { CannotStart } from './CannotStart'

/** Settings come back in a moment. After so many milliseconds the browser's database is taken to be stuck. */
const timeLimit = 5000

/** Stands in place of the application until its settings are back, and says so when they don't come. */
export function Restoring() {
  const [isStuck, setStuck] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setStuck(true), timeLimit)
    return () => clearTimeout(timer)
  }, [])
  return isStuck && <CannotStart reason="STORAGE_SILENT" />
}
