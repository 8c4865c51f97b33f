/*
 * Shows the audio dialog over a plain ground, opened at once and again from three buttons that
 * pass the place where it should appear. Commands and confirmed text both end in a toast.
 */
import { useEffect, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { AudioDialog, type AudioDialogHandle, Button } from '@/components'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { Sample } from './Sample'

export function Voice() {
  const panel = useRef<AudioDialogHandle>(null)
  // Runs once after mounting, when the ref is already attached; during render panel.current would
  // still be null and the call would do nothing. No place is passed, so the dialog uses its own
  // default.
  useEffect(() => panel.current?.setVisible(true), [])
  return (
    <Sample name="AudioDialog">
      <View style={styles.row}>
        {(['top', 'center', 'bottom'] as const).map((type) => (
          <Button key={type} title={type} onPress={() => panel.current?.setVisible(true, type)} />
        ))}
      </View>
      <View style={styles.map}>
        <AudioDialog
          ref={panel}
          language={GLOBAL.language}
          defaultText={words().Prompt.SPEECH_TIP}
          onCommand={(spoken) => Toast.show(spoken)}
          confirmAction={(text) => Toast.show(text)}
        />
      </View>
    </Sample>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12 },
  map: { alignSelf: 'stretch', height: 480, backgroundColor: '#9CB8A0' },
})
