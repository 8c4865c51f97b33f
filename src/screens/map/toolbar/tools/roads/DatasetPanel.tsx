/*
 * Lays out a panel with a fixed bar on top and a scrolling list below it. The caller supplies the
 * rows as children and the two actions; the panel keeps no state.
 */
import type { ReactNode } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { TextBtn } from '@/components'
import { look } from '@/components/look'
import { size } from '@/styles'

interface Side {
  title: string
  action(): unknown
}

/** A list in the toolbar with the way back at its left and what is to be done with it at its right. */
export function DatasetPanel(props: { title: string; back: Side; confirm: Side; children: ReactNode }) {
  const { title, back, confirm, children } = props
  // Both sides are built alike. A promise from the action is dropped, so the action has to deal
  // with its own failures.
  const side = ({ title, action }: Side) => <TextBtn btnText={title} btnClick={() => void action()} />
  return (
    <View style={styles.panel}>
      <View style={styles.bar}>
        {side(back)}
        <Text role="heading" numberOfLines={2} style={[styles.title, { fontSize: size.fontSize.fontSizeMd }]}>
          {title}
        </Text>
        {side(confirm)}
      </View>
      <ScrollView style={styles.list}>{children}</ScrollView>
    </View>
  )
}

/**
 * The title takes the width that the two buttons leave, and the list the height below the bar.
 */
const styles = StyleSheet.create({
  panel: { flex: 1, backgroundColor: look.surface },
  bar: {
    minHeight: 48,
    paddingHorizontal: 8,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderColor: look.line,
  },
  title: { flex: 1, minWidth: 0, color: look.ink, fontWeight: '600', textAlign: 'center' },
  list: { flex: 1 },
})
