/*
 * Shows a section as a heading with a text field per row and passes the entered text on to
 * ToolbarDispatcher. Rows carry titles in the user's language, so a lookup turns a title back into
 * a fixed note key. The component keeps no copy of the texts itself.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { Row } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'
import { ToolbarDispatcher } from '../ToolbarDispatcher'
import type { ToolbarListSection } from './section'

export interface TaggingNotes {
  tools_name: string
  tools_remarks: string
  tools_http: string
}

/** What is to be known about a mark. The current tool finds it in its notes. */
export function TaggingInputs({ section }: { section: ToolbarListSection }) {
  const { TOOLS_NAME, TOOLS_REMARKS, TOOLS_HTTP } = words().Map_Main_Menu
  // Built from the current words on each render; a row's title must equal one of them exactly for
  // its text to be stored.
  const notes: Record<string, keyof TaggingNotes> = {
    [TOOLS_NAME]: 'tools_name',
    [TOOLS_REMARKS]: 'tools_remarks',
    [TOOLS_HTTP]: 'tools_http',
  }
  // The title is also the React key, so titles within a section must differ. A value of 0 is shown
  // as "0"; undefined gives an empty field.
  return (
    <View style={styles.view}>
      <Text role="heading" style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>
        {section.title}
      </Text>
      <ScrollView contentContainerStyle={styles.rows}>
        {section.data.map(({ title = '', value }) => (
          <Row
            key={title}
            title={title}
            defaultValue={value === undefined ? '' : String(value)}
            getValue={({ text }) => {
              // Under a title that is not one of the three words, the text is dropped.
              const note = notes[title]
              if (note) ToolbarDispatcher.addData({ [note]: text })
            }}
          />
        ))}
      </ScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  view: { flex: 1 },
  title: {
    padding: 14,
    color: look.ink,
    fontWeight: 'bold',
    textAlign: 'left',
    backgroundColor: look.held,
  },
  rows: { gap: 8, paddingVertical: 12, paddingHorizontal: 16 },
})
