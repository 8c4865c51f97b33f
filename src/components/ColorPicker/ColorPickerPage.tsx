/*
 * Holds one colour as a `Choice` and lets swatches, a wheel or triangle, and typed fields change
 * it. Their text goes through the helpers of `./choice` into `change`, and the next drawing hands
 * the new choice back to the fields and the triangle. The wheel gets only the starting colour and
 * keeps its own place afterwards. Nothing leaves the page before Confirm, which passes the result
 * to `cb`.
 */
import { useState } from 'react'
import { StyleSheet, Text, TextInput, View } from 'react-native'
import { words } from '@/language'
import { size } from '@/styles'
import { checkColor } from '@/utils/dataUtil'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Button } from '../Button/Button'
import { Container } from '../Container/Container'
import { markText } from '../Input/markText'
import { fieldLook, look } from '../look'
import { ColorWheel } from './ColorWheel'
import { type Channel, type Choice, channelsOf, chosen, result, typedChannel, typedHex } from './choice'
import { PresetColorBar } from './PresetColorBar'
import { TriangleColorPicker } from './TriangleColorPicker'

interface ColorPickerPageProps {
  /** "#" and 3 or 6 digits: where the page starts, and what Reset returns to. */
  defaultColor?: string
  /** "ColorWheel" for the wheel; anything else brings the triangle. */
  colorViewType?: string
  /** Receives the colour; then the page closes itself. Back calls nobody. */
  cb?: (color: string) => void
}

/** Lets the user choose one colour. */
export function ColorPickerPage({ defaultColor, colorViewType, cb }: ColorPickerPageProps) {
  // Kept from the first drawing, so a later change of `defaultColor` moves neither the page nor
  // what Reset returns to.
  const [start] = useState(defaultColor ?? '#000000')
  const [choice, setChoice] = useState<Choice>(() => chosen(start))
  // Without a default the page starts from black that nobody chose. The channel fields stay hidden
  // until something changes the choice, while the hexadecimal field shows from the beginning.
  const [isTouched, setTouched] = useState(defaultColor !== undefined)
  const isWheel = colorViewType === 'ColorWheel'
  const { Profile, Analyst_Labels } = words()

  // Compares by identity: a helper that hands back the very same object for refused input changes
  // nothing and doesn't count as a touch. Helpers must therefore return a new object for a real
  // change, never alter the old one.
  function change(next: Choice) {
    if (next !== choice) setTouched(true)
    setChoice(next)
  }
  // The common way in for whatever arrives as a finished colour text: swatches, wheel, triangle
  // and Reset.
  const take = (text: string) => change(chosen(text))
  const channels = isTouched ? channelsOf(choice) : undefined
  // Opacity can be typed only beside the triangle; the wheel's page offers no field for it.
  const order: Channel[] = isWheel ? ['r', 'g', 'b'] : ['r', 'g', 'b', 'a']

  // The hexadecimal field shows `choice.text` as typed, even half finished. The triangle can't
  // draw such a text, so it gets `choice.complete` until `checkColor` accepts what was typed.
  return (
    <Container scrollable headerProps={{ title: Profile.CHOOSE_COLOR, headerOnTop: true }}>
      <View style={styles.page}>
        <PresetColorBar onPress={take} />
        <View style={styles.parts}>
          <View style={styles.picker}>
            {isWheel ? (
              <ColorWheel radius={110} initialColor={start} onChange={take} />
            ) : (
              <TriangleColorPicker
                radius={120}
                color={checkColor(choice.text) ? choice.text : choice.complete}
                oldColor={start}
                onChange={take}
              />
            )}
          </View>
          <View style={styles.fields}>
            {channels &&
              order.map((channel) => (
                <Field
                  key={channel}
                  label={channel.toUpperCase()}
                  value={String(channels[channel])}
                  maxLength={3}
                  isNumber
                  onChangeText={(text) => change(typedChannel(choice, channel, text))}
                />
              ))}
            <Field
              label={words().Application.HEXADECIMAL}
              value={choice.text}
              maxLength={7}
              onChangeText={(text) => change(typedHex(choice, text))}
            />
          </View>
        </View>
        <View style={styles.buttons}>
          <Button type="GRAY" title={Analyst_Labels.RESET} onPress={() => take(start)} />
          <Button
            title={Analyst_Labels.CONFIRM}
            onPress={() => {
              // The colour is handed over before the page closes, so the owner has it by the time
              // it is in view again. Without `cb` the page just closes.
              cb?.(result(choice))
              NavigationService.goBack('ColorPickerPage')
            }}
          />
        </View>
      </View>
    </Container>
  )
}

interface FieldProps {
  label: string
  value: string
  /**
   * Channels allow 3 characters, as in 255; the hexadecimal field allows 7, "#" and six digits.
   */
  maxLength: number
  isNumber?: boolean
  onChangeText: (text: string) => void
}

/**
 * Checks nothing itself: `isNumber` changes the keyboard and what happens on focus, but letters
 * can still arrive. Refusing them is left to the function behind `onChangeText`.
 */
function Field({ label, isNumber, ...props }: FieldProps) {
  return (
    <View style={styles.field}>
      <Text style={[styles.label, { fontSize: size.fontSize.fontSizeSm }]}>{label}</Text>
      <TextInput
        {...props}
        aria-label={label}
        keyboardType={isNumber ? 'numeric' : 'default'}
        autoCapitalize="none"
        autoCorrect={false}
        onFocus={isNumber ? markText : undefined}
        style={[styles.input, { fontSize: Math.max(16, size.fontSize.fontSizeMd) }]}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  page: { width: '100%', maxWidth: 760, alignSelf: 'center', paddingHorizontal: 20, paddingBottom: 20 },
  parts: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 32 },
  picker: { flexGrow: 1, minWidth: 280, paddingVertical: 12, alignItems: 'center', justifyContent: 'center' },
  fields: { flexGrow: 1, minWidth: 240, maxWidth: 360, gap: 8, justifyContent: 'center' },
  field: { gap: 12, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  label: { flexShrink: 1, color: look.ink },
  input: { ...fieldLook, width: 140, height: 46, textAlign: 'center' },
  buttons: { paddingTop: 20, flexDirection: 'row', justifyContent: 'space-between' },
})
