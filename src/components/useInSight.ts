import { type RefObject, useEffect } from 'react'
import type { TextInput } from 'react-native'

/** Keeps a text field in sight when the keyboard slides in. */
export function useInSight(field: RefObject<TextInput | null>, isWanted = true): void {
  useEffect(() => {
    if (!isWanted) return
    const stayInSight = () => {
      if (field.current?.isFocused())
        (field.current as unknown as HTMLElement).scrollIntoView({ block: 'nearest' })
    }
    addEventListener('resize', stayInSight)
    return () => removeEventListener('resize', stayInSight)
  }, [field, isWanted])
}
