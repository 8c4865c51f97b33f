/*
 * A text field that keeps the shown text itself and reconciles it with its owner's. Typing passes
 * through `textAfter`, which may refuse it, then is shown and reported; an effect takes over the
 * owner's text when that differs from what was last known. `reported` and `last` are refs because
 * they only serve that comparison and must not cause a drawing. The clear button and the focus
 * ring are exported for other fields.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import {
  Image,
  Pressable,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { words } from '@/language'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { look } from '../look'
import { useInSight } from '../useInSight'
import { markText } from './markText'
import { isForNumbers, textAfter } from './typedNumber'

export interface InputHandle {
  focus(): void
  blur(): void
  selectAll(): void
  /** Does what the clear button does. */
  clear(): void
}

export interface InputProps
  extends Pick<
    TextInputProps,
    | 'placeholder'
    | 'placeholderTextColor'
    | 'keyboardType'
    | 'returnKeyType'
    | 'keyboardAppearance'
    | 'secureTextEntry'
    | 'textContentType'
    | 'accessibilityLabel'
    | 'editable'
    | 'onSubmitEditing'
    | 'submitBehavior'
  > {
  ref?: Ref<InputHandle>
  /** The owner's text; it returns whenever the owner draws with another one than was reported. */
  value?: string
  /**
   * Counts only while `value` is undefined; a changed one replaces what the user has typed.
   */
  defaultValue?: string
  showClear?: boolean
  /** Stays above the keyboard. */
  isKeyboardAvoiding?: boolean
  /** A keyboard for numbers takes nothing else: then the text that stays is reported. */
  onChangeText?: (text: string) => void
  /** The clear button empties the field and calls this alone. */
  onClear?: () => void
  style?: StyleProp<ViewStyle>
  inputStyle?: StyleProp<TextStyle>
}

/** A boxed text field. */
export function Input(props: InputProps) {
  const { value, defaultValue, showClear = false, isKeyboardAvoiding = false, style, inputStyle } = props
  const { returnKeyType = 'done', keyboardAppearance = 'dark' } = props
  const field = useRef<TextInput>(null)
  const [shown, setShown] = useState(value ?? defaultValue ?? '')
  const [isFocused, setFocused] = useState(false)
  // The text last reported to the owner or taken from it. Comparing `value` with it tells an owner
  // that merely echoes the typing from one that insists on another text.
  const reported = useRef(shown)
  const last = useRef({ value, defaultValue })
  useInSight(field, isKeyboardAvoiding)
  // No word of a language: phones would begin it with a capital, or put another one in its place.
  const isAccount = props.textContentType === 'username'

  // The record of properties is a new one only when the parent draws.
  useEffect(() => {
    const { value, defaultValue } = props
    const before = last.current
    // Stored before the early return, so that the next comparison is with the latest properties
    // even when nothing was taken over.
    last.current = { value, defaultValue }
    // Say the owner holds "1" and the user types "12". If the owner draws again with "12", that
    // equals the reported text and `setShown` merely repeats it; if it draws with "1" still,
    // `value` is unchanged but differs from "12", so the field goes back to "1". Without a `value`
    // only a new `defaultValue` counts, and other drawings leave the typing alone.
    const isNew =
      value === undefined
        ? defaultValue !== before.defaultValue
        : value !== before.value || value !== reported.current
    if (!isNew) return
    reported.current = value ?? defaultValue ?? ''
    setShown(reported.current)
  }, [props])

  function change(typed: string) {
    // With a keyboard for numbers, "12a" typed over "12" gives "12" again, while "12," becomes
    // "12.".
    const text = textAfter(shown, typed, props.keyboardType)
    reported.current = text
    setShown(text)
    props.onChangeText?.(text)
  }
  function clear() {
    props.onClear?.()
    setShown('')
  }
  // Built anew at each drawing, having no list of dependencies, so `clear` calls the current
  // `onClear`.
  useImperativeHandle(props.ref, () => ({
    focus: () => field.current?.focus(),
    blur: () => field.current?.blur(),
    // In a browser the ref holds the DOM input, whose `select` the type of TextInput lacks.
    selectAll: () => (field.current as unknown as HTMLInputElement | null)?.select(),
    clear,
  }))

  // The ring comes after `style`, so a border colour given by the owner gives way while the field
  // is focused. The font stays at 16 or more because Safari on iPhones zooms into fields with
  // smaller text. While the field is empty, a blank view as wide as the clear button holds its
  // place, so the centred text doesn't jump when the button appears.
  return (
    <View style={[styles.box, { minHeight: Math.max(48, scaleSize(80)) }, style, isFocused && focusRing]}>
      <TextInput
        ref={field}
        value={shown}
        placeholder={props.placeholder}
        placeholderTextColor={props.placeholderTextColor ?? look.hint}
        keyboardType={props.keyboardType}
        returnKeyType={returnKeyType}
        keyboardAppearance={keyboardAppearance}
        secureTextEntry={props.secureTextEntry}
        textContentType={props.textContentType}
        autoCapitalize={isAccount ? 'none' : 'sentences'}
        autoCorrect={!isAccount}
        editable={props.editable}
        aria-label={props.accessibilityLabel ?? props.placeholder}
        onChangeText={change}
        onSubmitEditing={props.onSubmitEditing}
        submitBehavior={props.submitBehavior}
        onFocus={(event) => {
          setFocused(true)
          // A first key then replaces the number, so nobody has to delete a 0 beforehand.
          if (isForNumbers(props.keyboardType)) markText(event)
        }}
        onBlur={() => setFocused(false)}
        style={[styles.field, { fontSize: Math.max(16, size.fontSize.fontSizeMd) }, inputStyle]}
      />
      {showClear && (shown === '' ? <View style={styles.end} /> : <ClearButton onPress={clear} />)}
    </View>
  )
}

/**
 * Draws only the button; emptying the field is up to `onPress`.
 */
export function ClearButton({ onPress }: { onPress: () => void }) {
  return (
    <Pressable
      role="button"
      aria-label={words().Analyst_Labels.CLEAR}
      onPress={onPress}
      style={({ pressed }) => [styles.end, pressed && styles.held]}
    >
      <Image source={getPublicAssets().common.icon_close} style={styles.cross} />
    </Pressable>
  )
}

/** Around a text field with all that belongs to it. */
export const focusRing = {
  borderColor: color.selected_blue,
  boxShadow: `0 0 0 2px ${color.selected_blue}`,
}

/**
 * The field drops the browser's outline, since `focusRing` on the box shows the focus. Its radius
 * of 7 is the box's 8 less the border of 1.
 */
const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1,
    borderColor: color.bgG,
    borderRadius: 8,
    backgroundColor: look.surface,
  },
  field: {
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    paddingHorizontal: 4,
    borderRadius: 7,
    color: look.ink,
    textAlign: 'center',
    outlineWidth: 0,
  },
  end: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.5 },
  cross: { width: 22, height: 22 },
})
