/*
 * Draws a bordered text field that can hide what is typed and, for passwords, adds an eye button
 * that shows or hides it. The field itself keeps the text: each change goes out through
 * `textChange`, and no value comes back in. The only state here is whether the text is hidden.
 */
import { useState } from 'react'
import { Image, Pressable, StyleSheet, TextInput, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { look } from '@/components/look'
import { words } from '@/language'
import { letters } from '@/platform/letters'

interface Props {
  /** The text is hidden until the eye is pressed. */
  password?: boolean
  placeholder?: string
  /**
   * Capped at the width of the parent by `maxWidth`, so the default of 300 shrinks on a narrower
   * one.
   */
  width?: number
  textChange?(text: string): void
  onSubmit?(): void
}

/** A field whose text can be hidden. */
export function SecureInput(props: Props) {
  const { password = false, placeholder = 'place', width = 300, textChange, onSubmit } = props
  // `password` sets only the first state. After that the eye alone changes it, so a later change
  // of the prop adds or removes the button but leaves the hiding as it was.
  const [secure, setSecure] = useState(password)
  const { icon_attribute_show, icon_attribute_hide } = getThemeAssets().attribute
  return (
    <View style={[styles.box, { width }]}>
      <TextInput
        aria-label={placeholder}
        placeholder={placeholder}
        placeholderTextColor={look.hint}
        secureTextEntry={secure}
        onChangeText={textChange}
        onSubmitEditing={onSubmit}
        style={styles.field}
      />
      {password && (
        <Pressable
          role="button"
          aria-label={words().Workspace_Tools.SHOW_PASSWORD}
          aria-pressed={!secure}
          onPress={() => setSecure(!secure)}
          style={styles.eye}
        >
          <Image source={secure ? icon_attribute_show : icon_attribute_hide} style={styles.icon} />
        </Pressable>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    minHeight: 44,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1,
    borderColor: look.line,
    borderRadius: 5,
  },
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    paddingHorizontal: 10,
    color: look.ink,
    fontSize: letters(16),
  },
  eye: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  icon: { width: 30, height: 30 },
})
