import 'react-native'
import type { KeyboardEventHandler } from 'react'

/** What the toolkit can do and its types don't know yet. */
declare module 'react-native' {
  interface ViewProps {
    tabIndex?: 0 | -1
    onKeyDown?: KeyboardEventHandler
    onKeyUp?: KeyboardEventHandler
  }
  interface TextInputProps {
    submitBehavior?: 'submit' | 'blurAndSubmit' | 'newline'
  }
  interface ViewStyle {
    boxShadow?: string
  }
  interface TextStyle {
    boxShadow?: string
  }
}
