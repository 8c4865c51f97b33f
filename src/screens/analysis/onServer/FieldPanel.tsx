/*
 * Shows a panel with a switch for each field and a button to finish. It keeps no choice of its
 * own: a switch reports the whole new list through `onChange`, and the switches move only when the
 * caller passes that list back as `chosen`. Opening and closing are left to the caller, through
 * `ref` and `onDone`.
 */
import type { Ref } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { PopModal, type PopModalHandle, TextBtn } from '@/components'
import { look } from '@/components/look'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { words } from '@/language'

interface FieldPanelProps {
  ref: Ref<PopModalHandle>
  fields: readonly string[]
  /** In the order in which they were chosen. */
  chosen: readonly string[]
  onChange: (chosen: string[]) => void
  onDone: () => void
}

/** Chooses any number of fields. */
export const FieldPanel = ({ ref, fields, chosen, onChange, onDone }: FieldPanelProps) => (
  <PopModal ref={ref} aria-label={words().Application.CHOOSE}>
    <View style={styles.head}>
      <TextBtn btnText={words().Analyst_Labels.CONFIRM} btnClick={onDone} />
    </View>
    <ScrollView style={styles.list}>
      {fields.map((field) => (
        <SwitchRow
          key={field}
          title={field}
          value={chosen.includes(field)}
          onChange={(isChosen) => {
            // Taking the field out first keeps it from standing twice. From [A, B], switching C on
            // gives [A, B, C], and switching A off gives [B].
            const others = chosen.filter((each) => each !== field)
            onChange(isChosen ? [...others, field] : others)
          }}
        />
      ))}
    </ScrollView>
  </PopModal>
)

const styles = StyleSheet.create({
  head: { alignItems: 'flex-end', borderBottomWidth: 1, borderBottomColor: look.line },
  list: { maxHeight: 400 },
})
