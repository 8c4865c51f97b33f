import 'react-native'
import type { FocusEventHandler, KeyboardEventHandler, MouseEventHandler } from 'react'

/** What the toolkit can do and its types don't know yet. */
declare module 'react-native' {
  interface ViewProps {
    tabIndex?: 0 | -1
    onFocus?: FocusEventHandler
    /** Also when what lies inside loses the focus. */
    onBlur?: FocusEventHandler
    onKeyDown?: KeyboardEventHandler
    onKeyUp?: KeyboardEventHandler
    onClick?: MouseEventHandler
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
