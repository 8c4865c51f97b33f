/*
 * Puts three rows for text colour, background colour and font size below the one-value form and
 * keeps their settings in one state record. Each row writes just its own field through a merging
 * setter. Colours come back from the picker page through a callback, sizes from two step buttons
 * or the typed field between them. The form checks the text itself; on confirm, that text goes to
 * the caller together with the current record.
 */
import { type ReactNode, useState } from 'react'
import { Image, Pressable, StyleSheet, Text, TextInput, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { words } from '@/language'
import { color, size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { scaleSize } from '@/utils/screen'
import { markText } from '../Input/markText'
import { fieldLook, look } from '../look'
import { StepButton } from '../Row/StepButton'
import { typedFontSize } from './checkValue'
import { InputForm, type InputFormParams } from './InputForm'

export interface TextStyleRecord {
  foreColor: string
  /** Missing when none was chosen. */
  backColor?: string
  /**
   * A whole number: the buttons stop at 1 and 99, and the field takes at most two characters.
   */
  fontSize: number
}

interface InputStyledTextProps extends InputFormParams {
  /** Leaves the page, which stays open by itself. */
  cb?: (value: string, style: TextStyleRecord) => void
}

/**
 * The picker is a page of its own, so the chosen colour arrives later through `cb` and nothing is
 * returned or awaited here.
 */
const askForColor = (cb: (color: string) => void) =>
  NavigationService.navigate('ColorPickerPage', { colorViewType: 'ColorWheel', cb })

/** Asks for a text and how it looks. */
export function InputStyledText({ cb, ...params }: InputStyledTextProps) {
  // `backColor` is left out on purpose of its type: until one is picked, its swatch shows just a
  // border.
  const [style, setStyle] = useState<TextStyleRecord>({ foreColor: '#000000', fontSize: 30 })
  const { STYLE_COLOR, STYLE_BACKGROUND, LEGEND_FONT } = words().Map_Main_Menu
  // Merges into the latest record, not the one of this render. A picker's callback is created
  // before its page opens, so spreading `style` there could bring back old values. From black and
  // 30, `set({ fontSize: 31 })` leaves the black as it is.
  const set = (change: Partial<TextStyleRecord>) => setStyle((last) => ({ ...last, ...change }))
  return (
    <InputForm {...params} confirm={(value) => cb?.(value as string, style)}>
      <View style={styles.rows}>
        <ColorRow
          title={STYLE_COLOR}
          color={style.foreColor}
          onPress={() => askForColor((foreColor) => set({ foreColor }))}
        />
        <ColorRow
          title={STYLE_BACKGROUND}
          color={style.backColor}
          onPress={() => askForColor((backColor) => set({ backColor }))}
        />
        <Line title={LEGEND_FONT}>
          <StepButton
            direction={-1}
            isAble={style.fontSize > 1}
            onPress={() => set({ fontSize: Math.max(1, style.fontSize - 1) })}
          />
          <TextInput
            value={String(style.fontSize)}
            maxLength={2}
            keyboardType="numeric"
            onFocus={markText}
            aria-label={LEGEND_FONT}
            onChangeText={(text) => set({ fontSize: typedFontSize(text) })}
            style={[styles.size, { fontSize: Math.max(16, size.fontSize.fontSizeMd) }]}
          />
          <StepButton
            direction={1}
            isAble={style.fontSize < 99}
            onPress={() => set({ fontSize: Math.min(99, style.fontSize + 1) })}
          />
        </Line>
      </View>
    </InputForm>
  )
}

/**
 * The whole row is one button. The colour is also given as its description, since the swatch alone
 * tells a screen reader nothing.
 */
function ColorRow({ title, color, onPress }: { title: string; color?: string; onPress: () => void }) {
  return (
    <Pressable role="button" aria-label={title} aria-description={color} onPress={onPress}>
      <Line title={title}>
        <View style={[styles.swatch, { backgroundColor: color }]} />
        <Image source={getPublicAssets().common.icon_move} style={styles.arrow} />
      </Line>
    </Pressable>
  )
}

/**
 * The title takes all free width and so pushes the controls to the end of the row. The height
 * never falls below 52, however small the scaled size gets.
 */
const Line = ({ title, children }: { title: string; children: ReactNode }) => (
  <View style={[styles.line, { minHeight: Math.max(52, scaleSize(60)) }]}>
    <Text style={[styles.title, { fontSize: size.fontSize.fontSizeMd }]}>{title}</Text>
    {children}
  </View>
)

/**
 * In `size`, `fieldLook` is spread first, so the width, height and alignment after it win over any
 * it brings.
 */
const styles = StyleSheet.create({
  rows: { marginTop: 20, paddingHorizontal: 14, borderRadius: 10, backgroundColor: look.surface },
  line: { gap: 8, flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1, color: look.ink, textAlign: 'left' },
  swatch: { width: 48, height: 22, borderWidth: 1, borderColor: color.bgG, borderRadius: 4 },
  arrow: { width: 24, height: 24 },
  size: { ...fieldLook, width: 60, height: 44, textAlign: 'center' },
})
