import { StyleSheet } from 'react-native'

/** Fields under each other, and the button that sends them. */
export const formStyles = StyleSheet.create({
  page: { width: '100%', maxWidth: 440, alignSelf: 'center', padding: 24, gap: 14 },
  form: { gap: 14 },
  submit: { minHeight: 52, marginTop: 10 },
})
