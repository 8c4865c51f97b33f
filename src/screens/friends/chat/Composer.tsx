/*
 * Holds the field for a new message, its send button and a panel that the parent draws below. The
 * text lives twice: in state for the field, and as a draft in the store, from which it is read
 * again when the conversation is next opened. Sending hands the text to the parent and then
 * empties both.
 */
import { type ReactNode, useRef, useState } from 'react'
import { Image, Pressable, StyleSheet, TextInput, View } from 'react-native'
import { picture } from '@/assets/picture'
import { Button } from '@/components'
import { look } from '@/components/look'
import { useBackKey } from '@/components/useBackKey'
import { words } from '@/language'
import { addChat, type Conversations, store } from '@/store'
import { color, size } from '@/styles'

export interface ComposerProps {
  talkId: string
  /**
   * Gets the text as it was typed, with outer spaces; only text with something besides spaces and
   * line breaks comes here.
   */
  onSend: (text: string) => void
  /** Under the field, once its button is pressed. */
  renderMore: (close: () => void) => ReactNode
}

/**
 * Asks the store at each call, so a draft is filed under the account that is current at that
 * moment.
 */
const userId = () => String(store.getState().user.currentUser.userId)

/** Where a message is written. The device keeps every letter until it is sent. */
export function Composer({ talkId, onSend, renderMore }: ComposerProps) {
  // Runs only at the first render. Another talkId alone wouldn't bring its draft, so the parent
  // has to mount a new Composer for each talk, as Conversation's key does.
  const [text, setText] = useState(() => {
    const talks = store.getState().chat[userId()] as Conversations | undefined
    return talks?.[talkId]?.draft ?? ''
  })
  const [hasMore, setMore] = useState(false)
  const field = useRef<TextInput>(null)
  useBackKey(hasMore, () => setMore(false))
  // Browsers on iPhones zoom into a focused field whose letters are smaller than 16 pixels; 17 as
  // the least stays above that.
  const fontSize = Math.max(17, size.fontSize.fontSizeLg)
  const isEmpty = text.trim() === ''

  // Each change of the text has to pass through here, or the field and the stored draft would
  // differ.
  function change(next: string) {
    setText(next)
    void store.dispatch(addChat({ operate: 'draft', userId: userId(), talkId, draft: next }))
  }
  function send() {
    if (isEmpty) return
    // First it is in the conversation, then no longer here.
    onSend(text)
    // Goes through change and not just setText, so the stored draft is emptied as well and doesn't
    // come back at the next opening.
    change('')
    field.current?.focus()
  }
  return (
    <View style={styles.bar}>
      <View style={styles.column}>
        <View style={styles.line}>
          <Pressable
            role="button"
            aria-label={words().Application.MORE}
            aria-expanded={hasMore}
            onPress={() => setMore(!hasMore)}
            style={({ pressed }) => [styles.plus, pressed && styles.held]}
          >
            <Image source={picture('plus-circle-outline blue')} style={styles.icon} />
          </Pressable>
          <TextInput
            ref={field}
            multiline
            value={text}
            placeholder={words().Friends.INPUT_MESSAGE}
            placeholderTextColor={look.quiet}
            aria-label={words().Friends.INPUT_MESSAGE}
            onChangeText={change}
            onFocus={() => setMore(false)}
            onKeyPress={(event) => {
              // The web event carries more than React Native's type tells, hence the cast. While
              // isComposing is set, Enter confirms a word of an input method, as when writing
              // Chinese, and must not send it half written.
              const { key, shiftKey, isComposing } = event.nativeEvent as unknown as KeyboardEvent
              // Where one types on glass, this key begins a new line.
              if (key !== 'Enter' || shiftKey || isComposing || !matchMedia('(pointer: fine)').matches) return
              // Keeps the line break out of the field. This also holds for an empty text, where
              // Enter then does nothing at all.
              event.preventDefault()
              send()
            }}
            style={[styles.field, { fontSize }, text === '' && oneLine]}
          />
          <Button title={words().Friends.SEND} isReady={!isEmpty} onPress={send} style={styles.send} />
        </View>
        {hasMore && renderMore(() => setMore(false))}
      </View>
    </View>
  )
}

/** Long invitations to write don't make the empty field higher. */
const oneLine = { whiteSpace: 'nowrap', overflow: 'hidden' } as const

/**
 * The field is 46 high at first, grows to 140 and then scrolls. The buttons are aligned to the end
 * of the line, so they stay at the bottom beside a high field.
 */
const styles = StyleSheet.create({
  bar: { alignItems: 'center', borderTopWidth: 1, borderTopColor: look.line, backgroundColor: look.surface },
  column: { width: '100%', maxWidth: 960 },
  line: { padding: 8, paddingLeft: 4, gap: 6, flexDirection: 'row', alignItems: 'flex-end' },
  plus: { width: 46, height: 46, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.6 },
  icon: { width: 32, height: 32 },
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 46,
    maxHeight: 140,
    paddingVertical: 10,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: color.bgG,
    borderRadius: 10,
    color: look.ink,
    backgroundColor: look.surface,
    // It grows with what is written.
    fieldSizing: 'content',
  } as object,
  send: { minWidth: 64, minHeight: 46, paddingHorizontal: 12 },
})
