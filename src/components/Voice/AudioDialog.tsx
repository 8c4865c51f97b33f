import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { OSpeechRecognizer } from '@/bridge/OSpeechRecognizer'
import { getLanguage } from '@/language'
import { platform } from '@/platform/platform'
import { createQueue } from '@/platform/queue'
import type { DeviceRecord } from '@/store/slices/device'
import { zIndexLevel } from '@/styles'
import { useBackKey } from '../useBackKey'
import { VoiceBox } from './VoiceBox'

export type AudioLayout = 'top' | 'center' | 'bottom'

export interface AudioDialogHandle {
  /** Shows the panel and listens, or hides it. Without a `type` the layout stays as it was. */
  setVisible(visible?: boolean, type?: AudioLayout): void
  startRecording(): void
  stopRecording(): Promise<void>
}

export interface AudioDialogProps {
  ref?: Ref<AudioDialogHandle>
  /** Code of the current language. */
  language?: string
  /** Says what can be said. */
  defaultText?: string
  /** The present one by default. */
  device?: DeviceRecord
  /** Gets each utterance once, a moment after it could be read. */
  onCommand?: (spoken: string) => void
  /** Keeps the text that shows; without it "bottom" has no button to save. */
  confirmAction?: (text: string) => void
  /** The text was cleared. */
  cancelAction?: () => void
}

/** How long the user can read what was understood before it is done, in ms. */
const READING = 1000

/** Listens to one spoken command at a time. */
export function AudioDialog({
  ref,
  language,
  defaultText = '',
  device,
  onCommand,
  ...props
}: AudioDialogProps) {
  const [panel, setPanel] = useState({
    visible: false,
    type: 'top' as AudioLayout,
    recording: false,
    content: '',
  })
  const change = (part: Partial<typeof panel>) => setPanel((last) => ({ ...last, ...part }))
  const isOpen = useRef(false)
  const command = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** Showing and hiding wait for each other, or a late end would silence the next start. */
  const [inTurn] = useState(createQueue)
  const latest = useRef({ language, onCommand })
  latest.current = { language, onCommand }

  useEffect(() => {
    OSpeechRecognizer.setParameter('language', language === 'CN' ? 'zh_cn' : 'en_us ')
  }, [language])

  function startRecording() {
    clearTimeout(command.current)
    change({ content: '', recording: true })
    OSpeechRecognizer.start()?.catch(() => change({ recording: false }))
  }
  async function listen() {
    await OSpeechRecognizer.addListenser({
      onBeginOfSpeech: () => change({ content: '', recording: true }),
      onEndOfSpeech: () => change({ recording: false }),
      onError: (message) =>
        change({ content: errorText(message, latest.current.language), recording: false }),
      onResult({ info, isLast }) {
        if (isLast || !isOpen.current) return
        change({ content: info })
        clearTimeout(command.current)
        command.current = setTimeout(() => latest.current.onCommand?.(info), READING)
      },
    })
    if (isOpen.current) startRecording()
  }
  function setVisible(visible = false, type = panel.type) {
    isOpen.current = visible
    clearTimeout(command.current)
    change({ visible, type, recording: false, content: visible ? panel.content : '' })
    inTurn(visible ? listen : beSilent).catch(() => {})
  }
  useImperativeHandle(ref, () => ({ setVisible, startRecording, stopRecording: beSilent }))
  useBackKey(panel.visible, () => setVisible(false))
  useEffect(
    () => () => {
      clearTimeout(command.current)
      if (isOpen.current) inTurn(beSilent).catch(() => {})
      isOpen.current = false
    },
    [inTurn],
  )

  if (!panel.visible) return null
  return (
    <View style={styles.layer}>
      {panel.type !== 'bottom' && (
        <Pressable
          aria-hidden
          tabIndex={-1}
          onPress={() => setVisible(false)}
          style={[styles.ground, panel.type === 'top' && styles.dim]}
        />
      )}
      <VoiceBox
        {...panel}
        defaultText={defaultText}
        device={device}
        startRecording={startRecording}
        close={() => setVisible(false)}
        save={props.confirmAction}
        clear={() => {
          props.cancelAction?.()
          change({ content: '' })
        }}
      />
    </View>
  )
}

async function beSilent() {
  await OSpeechRecognizer.stop()
  await OSpeechRecognizer.removeListener()
}

function errorText(message: string, language?: string): string {
  const { Prompt, Application } = getLanguage(language)
  if (message.includes('没有说话')) return Prompt.SPEECH_NONE
  if (message === 'not-allowed') return Application.SPEECH_DENIED
  if (message !== 'service-not-allowed' && !message.includes('recognises no speech'))
    return Prompt.SPEECH_ERROR
  return platform.os === 'ios' ? Application.SPEECH_ON_APPLE : Application.SPEECH_UNAVAILABLE
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', inset: 0, zIndex: zIndexLevel.THREE, pointerEvents: 'box-none' },
  ground: { position: 'absolute', inset: 0 },
  dim: { backgroundColor: 'rgba(48, 48, 48, 0.5)' },
})
