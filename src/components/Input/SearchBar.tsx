/*
 * A rounded search field with an icon in front and a clear button while it holds text. The text
 * lives in this component: the owner gives a starting text and learns the current one when the
 * field is submitted, focused or left, not at each key. The ring and the clear button are those of
 * `Input`, so both kinds of field look alike in focus.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import {
  Image,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { words } from '@/language'
import { color, size } from '@/styles'
import { isDark, look } from '../look'
import { ClearButton, focusRing } from './Input'

export interface SearchBarHandle {
  focus(): void
  blur(): void
}

export interface SearchBarProps
  extends Pick<
    TextInputProps,
    'placeholder' | 'editable' | 'returnKeyType' | 'returnKeyLabel' | 'keyboardAppearance'
  > {
  ref?: Ref<SearchBarHandle>
  /**
   * Read at the first drawing only; a later change has no effect on the field.
   */
  defaultValue?: string
  /** The field loses the focus when the search starts. */
  blurOnSubmit?: boolean
  /**
   * Receives the text as it stands, which may be empty.
   */
  onSubmitEditing?: (text: string) => void
  onFocus?: (text: string) => void
  /**
   * Also follows a submit with `blurOnSubmit`, since that takes the focus away.
   */
  onBlur?: (text: string) => void
  /** The clear button empties the field afterwards. */
  onClear?: () => void
  /**
   * Goes over the bar's own height and margins, but under the focus ring.
   */
  style?: StyleProp<ViewStyle>
}

/** `style` of a bar that stands in a page's header, which shows the ring of the focused field whole. */
export const searchBarInHeader: ViewStyle = { alignSelf: 'stretch', height: 38, marginHorizontal: 0 }

export function SearchBar(props: SearchBarProps) {
  // `blurOnSubmit` is on unless the owner passes false; it is translated to `submitBehavior`
  // below.
  const { returnKeyType = 'search', returnKeyLabel = '搜索', keyboardAppearance, blurOnSubmit = true } = props
  const field = useRef<TextInput>(null)
  const [value, setValue] = useState(props.defaultValue ?? '')
  const [isFocused, setFocused] = useState(false)
  // The empty list is enough: both functions look up `field.current` when called and use no
  // property or state.
  useImperativeHandle(
    props.ref,
    () => ({ focus: () => field.current?.focus(), blur: () => field.current?.blur() }),
    [],
  )
  return (
    <View style={[styles.bar, props.style, isFocused && focusRing]}>
      <Image source={getPublicAssets().common.icon_search_a0} style={styles.icon} />
      <TextInput
        ref={field}
        value={value}
        placeholder={props.placeholder}
        placeholderTextColor={look.hint}
        aria-label={props.placeholder || words().Profile.SEARCH}
        editable={props.editable}
        returnKeyType={returnKeyType}
        returnKeyLabel={returnKeyLabel}
        keyboardAppearance={keyboardAppearance}
        submitBehavior={blurOnSubmit ? 'blurAndSubmit' : 'submit'}
        onChangeText={setValue}
        onSubmitEditing={() => props.onSubmitEditing?.(value)}
        onFocus={() => {
          setFocused(true)
          props.onFocus?.(value)
        }}
        onBlur={() => {
          setFocused(false)
          props.onBlur?.(value)
        }}
        style={[styles.field, { fontSize: Math.max(16, size.fontSize.fontSizeMd) }]}
      />
      {value !== '' && (
        <ClearButton
          onPress={() => {
            // The owner is called first. Emptying the field then also removes this button, which
            // is drawn only beside text.
            props.onClear?.()
            setValue('')
          }}
        />
      )}
    </View>
  )
}

/**
 * The radius is half the height of 46, which makes the ends round. At the height of 38 used in a
 * header it is more than half, and they stay round.
 */
const styles = StyleSheet.create({
  bar: {
    height: 46,
    marginHorizontal: 24,
    paddingLeft: 14,
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1,
    borderColor: look.line,
    borderRadius: 23,
    backgroundColor: isDark ? look.held : color.bgW,
  },
  icon: { width: 24, height: 24 },
  field: { flex: 1, minWidth: 0, height: '100%', color: look.ink, textAlign: 'center', outlineWidth: 0 },
})
