/*
 * Mounts the voice dialog alone on a page and puts its handle, with the commands it reports, on
 * the global `voice`.
 */
import { createRoot } from 'react-dom/client'
import { View } from 'react-native'
import { AudioDialog, type AudioDialogHandle } from '../../src/components/Voice/AudioDialog'

export interface Voice {
  panel: AudioDialogHandle | null
  commands: string[]
}
const voice: Voice = { panel: null, commands: [] }
;(window as unknown as { voice: Voice }).voice = voice

createRoot(document.body.appendChild(document.createElement('div'))).render(
  <View style={{ position: 'absolute', inset: 0 }}>
    <AudioDialog
      ref={(panel) => {
        // React passes null here when the dialog goes, so `panel` is set only while it is mounted.
        voice.panel = panel
      }}
      language="EN"
      defaultText="Say something"
      onCommand={(spoken) => voice.commands.push(spoken)}
    />
  </View>,
)
