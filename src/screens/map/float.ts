import { StyleSheet } from 'react-native'
import { look } from '@/components/look'

/** How things look that lie on the map: to be read over any map, also in the sun. */
export const float = StyleSheet.create({
  card: {
    borderRadius: 12,
    backgroundColor: look.surface,
    boxShadow: '0 0 0 1px rgba(0, 0, 0, 0.12), 0 2px 8px rgba(0, 0, 0, 0.35)',
  },
})
