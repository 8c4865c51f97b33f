import { StyleSheet } from 'react-native'
import { look } from '../look'

/** The shape of whatever rises from the bottom edge. */
export const { sheet } = StyleSheet.create({
  sheet: {
    borderTopLeftRadius: 14,
    borderTopRightRadius: 14,
    overflow: 'hidden',
    backgroundColor: look.surface,
  },
})
