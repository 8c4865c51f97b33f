/*
 * Draws the panel in which spoken words appear. It keeps no state: the owner passes in the text
 * and whether recording runs, and each press goes back to the owner as a call. The button that
 * listens, the text and the button that closes are built once, then arranged by `type`: "bottom"
 * puts the text above a row of buttons that also clears and saves, the other two lay the three
 * parts directly in the box.
 */
import { Image, Pressable, ScrollView, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { getPublicAssets } from '@/assets'
import { picture } from '@/assets/picture'
import { words } from '@/language'
import type { DeviceRecord } from '@/store/slices/device'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { TextBtn } from '../Button/TextBtn'
import { isDark, look } from '../look'
import { useDevice } from '../useDevice'
import type { AudioLayout } from './AudioDialog'

interface VoiceBoxProps {
  type: AudioLayout
  recording: boolean
  content: string
  defaultText: string
  device?: DeviceRecord
  startRecording(): void
  close(): void
  /**
   * Only the "bottom" layout offers it, and only if it is given.
   */
  save?: (text: string) => void
  clear(): void
}

/**
 * At the top and the bottom the arrow points to the edge where the box lies.
 */
const closeIcons = { top: 'arrow-up', center: 'close', bottom: 'arrow-down' }

/** What was understood, between the button that listens and the one that closes. */
export function VoiceBox({ type, recording, content, defaultText, ...props }: VoiceBoxProps) {
  const present = useDevice()
  // A device that is passed in takes precedence over the present one.
  const { width, height } = props.device ?? present
  // The width for "top" starts from the shorter side, so 800 by 400 and 400 by 800 both give 400
  // less two margins. In "center", `column-reverse` shows the button that listens at the foot,
  // though it comes first in the tree.
  const places: Record<AudioLayout, ViewStyle> = {
    // Across, the box is as wide as upright.
    top: { top: scaleSize(130), width: Math.min(width, height) - 2 * scaleSize(30), flexDirection: 'row' },
    center: { top: '20%', width: '80%', minHeight: scaleSize(400), flexDirection: 'column-reverse' },
    bottom: { bottom: 0, width: '100%', minHeight: 180 },
  }
  // This choice matters on a light ground only: the white picture goes with the accent colour of a
  // recording button. With `isDark` the white one is used in both states.
  const microphone = recording ? picture('microphone white') : getPublicAssets().common.icon_audio
  // A press calls `startRecording` whether or not recording runs; it doesn't toggle.
  const listen = (
    <Pressable
      role="button"
      aria-label={words().Application.SPEECH_INPUT}
      aria-pressed={recording}
      onPress={props.startRecording}
      style={({ pressed }) => [styles.listen, recording && styles.listening, pressed && styles.held]}
    >
      <Image source={isDark ? picture('microphone white') : microphone} style={styles.microphone} />
    </Pressable>
  )
  const { fontSizeMd, fontSizeXl } = size.fontSize
  // Without content the tip takes its place, smaller and quieter. `middle` lets the inner
  // container grow, so short text is centred while long text scrolls.
  const text = (
    <ScrollView style={styles.text} contentContainerStyle={styles.middle}>
      <Text
        aria-live="polite"
        style={[
          styles.words,
          content === '' && styles.tip,
          { fontSize: content === '' ? fontSizeMd : fontSizeXl },
        ]}
      >
        {content || defaultText}
      </Text>
    </ScrollView>
  )
  // The picture's name is put together from icon and tone: "top" on a dark ground gives "arrow-up
  // white", on a light one "arrow-up ink". A new icon therefore needs a picture in both tones.
  const close = (
    <Pressable
      role="button"
      aria-label={words().Application.CLOSE}
      onPress={props.close}
      style={({ pressed }) => [styles.close, pressed && styles.held]}
    >
      <Image source={picture(`${closeIcons[type]} ${isDark ? 'white' : 'ink'}`)} style={styles.closeIcon} />
    </Pressable>
  )
  // Saving passes `content`, not the text on display, so the tip is never saved as if it had been
  // spoken.
  return (
    <View role="dialog" aria-label={words().Application.SPEECH_INPUT} style={[styles.box, places[type]]}>
      {type === 'bottom' ? (
        <>
          {text}
          <View style={styles.buttons}>
            {listen}
            {props.save && <TextBtn btnText={words().Profile.SAVE} btnClick={() => props.save?.(content)} />}
            <TextBtn btnText={words().Analyst_Labels.CLEAR} btnClick={props.clear} />
            {close}
          </View>
        </>
      ) : (
        <>
          {listen}
          {text}
          {close}
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    position: 'absolute',
    alignSelf: 'center',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: 16,
    backgroundColor: look.surface,
    boxShadow: '0 8px 32px rgba(0, 0, 0, 0.24)',
  },
  listen: {
    width: 64,
    height: 64,
    borderRadius: 32,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: look.held,
  },
  listening: { backgroundColor: color.accent },
  buttons: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  held: { opacity: 0.6 },
  microphone: { width: 32, height: 32 },
  text: { flex: 1, alignSelf: 'stretch', maxHeight: 200 },
  middle: { flexGrow: 1, justifyContent: 'center' },
  words: { color: look.ink, whiteSpace: 'pre-wrap' },
  tip: { color: look.quiet },
  close: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  closeIcon: { width: 24, height: 24 },
})
