import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { look } from '@/components/look'

/** The buttons of a page, always in reach below its list. */
export function BottomRow({ children }: { children: ReactNode }) {
  return <View style={styles.row}>{children}</View>
}

const styles = StyleSheet.create({
  row: {
    minHeight: 64,
    gap: 16,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    borderTopWidth: 1,
    borderTopColor: look.line,
    backgroundColor: look.surface,
  },
})
