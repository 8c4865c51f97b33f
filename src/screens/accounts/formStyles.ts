import { StyleSheet } from 'react-native'

/** Fields under each other, and the button that sends them. */
export const formStyles = StyleSheet.create({
  form: { gap: 14 },
  submit: { minHeight: 52, marginTop: 10 },
})
