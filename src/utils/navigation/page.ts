import { useFocusEffect, useRoute } from '@react-navigation/native'
import { useCallback, useRef } from 'react'
import type { PageName } from './pages'

/** The name that this page was opened by: one screen can serve several. */
export const usePageName = () => useRoute().name as PageName

/** Runs `onFocus` each time the page comes to the front, and `onBlur` when another page covers it or it closes. */
export function usePageFocus(onFocus: () => void, onBlur?: () => void): void {
  const latest = useRef({ onFocus, onBlur })
  latest.current = { onFocus, onBlur }
  useFocusEffect(
    useCallback(() => {
      latest.current.onFocus()
      return () => latest.current.onBlur?.()
    }, []),
  )
}
