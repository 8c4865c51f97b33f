/*
 * Covers the screen with one picture, given either by a message or by an address. For a message
 * whose picture isn't on the device yet, it shows the small copy that came along, with a button to
 * load the original. Progress comes from outside, and once the message has a filePath the viewer
 * changes to the original by itself.
 */
import { useState } from 'react'
import { Image, Pressable, StyleSheet, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Button, ImageViewer } from '@/components'
import { wantsCalm } from '@/components/glide'
import { useBackKey } from '@/components/useBackKey'
import { WholeScreen } from '@/components/WholeScreen'
import type { HistoryEntry } from '@/conversation'
import { words } from '@/language'
import { fileContent } from './fileContent'
import { sizeText } from './sizeText'

export interface ChatImageViewerProps {
  message?: HistoryEntry
  /** In place of the message's own picture. */
  uri?: string
  /** Percent of the picture that has come. */
  progress: number
  /** Brings the picture itself, where only the small one is here. */
  load: (message: HistoryEntry) => void
  close: () => void
}

/** A picture of a conversation over the whole screen. A tap clears it of buttons. */
export function ChatImageViewer({ message, uri, progress, load, close }: ChatImageViewerProps) {
  // Turned over by each tap on the picture. It hides the back button too, but the back key still
  // closes.
  const [isBare, setBare] = useState(false)
  useBackKey(true, close)
  const content = message && fileContent(message.originMsg)?.message
  const { fileName = '', filePath, fileSize = 0, imgdata = '' } = content ?? {}
  // No filePath means that only the small copy is here. With a uri and no message there is no
  // content, so this is false and no load button appears.
  const isSmallCopy = content !== undefined && !filePath
  // At progress 0 the button still offers the download with its size; at 40 it shows 40% and
  // counts as running.
  const isLoading = isSmallCopy && progress > 0
  const title = `${words().Friends.LOAD_ORIGIN_PIC}(${sizeText(fileSize)})`
  return (
    <WholeScreen
      visible
      ground="#000000"
      aria-label={words().Friends.PICTURE}
      animationType={wantsCalm() ? 'none' : 'fade'}
      onRequestClose={close}
    >
      <ImageViewer
        key={filePath}
        uri={uri ?? (filePath || `data:image/png;base64,${imgdata}`)}
        name={fileName}
        isSmallCopy={isSmallCopy}
        backAction={() => setBare(!isBare)}
      />
      {!isBare && (
        <View style={styles.cover}>
          <Pressable
            role="button"
            aria-label={words().Find.BACK}
            onPress={close}
            style={({ pressed }) => [styles.back, pressed && styles.held]}
          >
            <Image source={getThemeAssets().ar.icon_ar_back_white} style={styles.arrow} />
          </Pressable>
          {message && isSmallCopy && (
            <Button
              title={isLoading ? `${progress}%` : title}
              isRunning={isLoading}
              onPress={() => load(message)}
              style={styles.load}
            />
          )}
        </View>
      )}
    </WholeScreen>
  )
}

/**
 * The cover lies over the whole picture, and box-none lets touches beside its buttons through to
 * the viewer. Otherwise a tap could no longer hide the buttons.
 */
const styles = StyleSheet.create({
  cover: { position: 'absolute', inset: 0, pointerEvents: 'box-none' },
  back: {
    position: 'absolute',
    top: 12,
    left: 12,
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(24, 24, 24, 0.6)',
  },
  held: { opacity: 0.6 },
  arrow: { width: 32, height: 32 },
  load: { position: 'absolute', bottom: 48, alignSelf: 'center' },
})
