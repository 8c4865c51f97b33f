import { NavigationContext } from '@react-navigation/native'
import { useContext } from 'react'

/** What a page frame asks of the navigation object that its page was given. */
export interface PageNavigation {
  goBack(): void
  isFocused?(): boolean
  addListener?(event: 'focus' | 'blur', listener: () => void): () => void
}

/** The given navigation object, else that of the page which all this is part of. */
export function usePageNavigation(given?: PageNavigation): PageNavigation | undefined {
  const ofPage = useContext(NavigationContext) as PageNavigation | undefined
  return given ?? ofPage
}
