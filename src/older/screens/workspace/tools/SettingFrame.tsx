/*
 * Gives the settings forms a common frame: a fixed title, rows that scroll, and buttons that stay
 * in reach below them.
 */
import type { ReactNode } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { Button } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'

interface SettingFrameProps {
  title: string
  /**
   * Without it there is only the cancel button, as for settings that can't be confirmed. Its
   * result isn't awaited, so confirm has to report its own failures and close the form itself.
   */
  confirm?(): unknown
  cancel(): void
  children: ReactNode
}

/** Settings below their title. */
export const SettingFrame = ({ title, confirm, cancel, children }: SettingFrameProps) => (
  <View style={styles.frame}>
    <Text role="heading" style={[styles.title, { fontSize: size.fontSize.fontSizeXl }]}>
      {title}
    </Text>
    <ScrollView contentContainerStyle={styles.rows}>{children}</ScrollView>
    <View style={styles.buttons}>
      <Button type="GRAY" title={words().Prompt.CANCEL} onPress={cancel} />
      {confirm && <Button title={words().Prompt.CONFIRM} onPress={() => void confirm()} />}
    </View>
  </View>
)

const styles = StyleSheet.create({
  frame: { flex: 1 },
  title: { padding: 16, color: look.ink, textAlign: 'center' },
  rows: { padding: 16, gap: 16 },
  buttons: { padding: 12, gap: 12, flexDirection: 'row', justifyContent: 'center' },
})
