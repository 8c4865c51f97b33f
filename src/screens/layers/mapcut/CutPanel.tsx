/*
 * Gives the panels of the cut a common frame: a heading, rows that scroll, and a button each to
 * cancel and confirm. `TickedRow` is a row for it that has a check box and room for another
 * control. Neither keeps state: the caller owns the ref that shows the panel, the ticks and the
 * values, so cancelling hides the panel and resets nothing.
 */
import type { ReactNode, RefObject } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { Button, CheckBox, PopView, type PopViewHandle } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { words } from '@/language'
import { size } from '@/styles'

interface CutPanelProps {
  panel: RefObject<PopViewHandle | null>
  title: string
  onConfirm: () => void
  children: ReactNode
}

/** Rises from below and keeps what was chosen in it until it is confirmed. */
export function CutPanel({ panel, title, onConfirm, children }: CutPanelProps) {
  const { CANCEL, CONFIRM } = words().Prompt
  const close = () => panel.current?.setVisible(false)
  return (
    <PopView ref={panel}>
      <View role="group" aria-label={title}>
        <Text role="heading" style={[styles.title, { fontSize: size.fontSize.fontSizeXl }]}>
          {title}
        </Text>
        <ScrollView style={styles.rows}>{children}</ScrollView>
        <View style={styles.buttons}>
          <Button type="GRAY" title={CANCEL} onPress={close} style={styles.button} />
          <Button
            title={CONFIRM}
            onPress={() => {
              // The panel is hidden before the choice is handed on, so `onConfirm` can't keep it
              // open by what it returns.
              close()
              onConfirm()
            }}
            style={styles.button}
          />
        </View>
      </View>
    </PopView>
  )
}

interface TickedRowProps {
  title: string
  isTicked: boolean
  onTick: (isTicked: boolean) => void
  right?: ReactNode
}

/**
 * `right` stands beside the check box and not inside it, so using that control doesn't change the
 * tick. What a value means while its row isn't ticked is up to the caller.
 */
export const TickedRow = ({ title, isTicked, onTick, right }: TickedRowProps) => (
  <ListRow>
    <CheckBox checked={isTicked} aria-label={title} onChange={onTick}>
      <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>{title}</Text>
    </CheckBox>
    {right}
  </ListRow>
)

const styles = StyleSheet.create({
  title: { paddingTop: 14, paddingHorizontal: 16, color: look.ink, fontWeight: '600', textAlign: 'center' },
  rows: { maxHeight: 340 },
  text: { flex: 1, color: look.ink, textAlign: 'left' },
  buttons: { padding: 14, gap: 12, flexDirection: 'row' },
  button: { flex: 1 },
})
