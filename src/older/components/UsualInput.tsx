/*
 * Lays an icon, a thin upright line and a text field in one bordered row. The field keeps its own
 * text: no value is passed in, and the owner learns of it through `onChangeText`.
 */
import { Image, type ImageSourcePropType, StyleSheet, TextInput, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { look } from '@/components/look'
import { letters } from '@/platform/letters'

export interface UsualInputProps {
  image?: ImageSourcePropType
  placeholder?: string
  /** Hides what is typed. */
  password?: boolean
  onChangeText?: (text: string) => void
}

/** A text field behind an icon. */
export function UsualInput({ image, placeholder = 'place', password, onChangeText }: UsualInputProps) {
  return (
    <View style={styles.row}>
      <Image source={image ?? getThemeAssets().publicAssets.icon_edit} style={styles.icon} />
      <View style={styles.line} />
      <TextInput
        aria-label={placeholder}
        placeholder={placeholder}
        placeholderTextColor={look.hint}
        secureTextEntry={password}
        onChangeText={onChangeText}
        style={styles.field}
      />
    </View>
  )
}

/**
 * The row is 300 wide or less where its parent is narrower. At 300, borders, padding, gaps, icon
 * and line take 61 and leave 239 to the field, whose `minWidth` of 0 lets it shrink with the row.
 */
const styles = StyleSheet.create({
  row: {
    width: 300,
    maxWidth: '100%',
    height: 46,
    gap: 8,
    paddingHorizontal: 8,
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1,
    borderColor: look.line,
    borderRadius: 8,
  },
  icon: { width: 26, height: 26 },
  line: { width: 1, height: 24, backgroundColor: look.line },
  field: { flex: 1, minWidth: 0, height: '100%', fontSize: letters(16), color: look.ink },
})
