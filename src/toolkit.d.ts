import 'react-native'

/** Styles that the toolkit draws and its types don't know yet. */
declare module 'react-native' {
  interface ViewStyle {
    boxShadow?: string
  }
  interface TextStyle {
    boxShadow?: string
  }
}
