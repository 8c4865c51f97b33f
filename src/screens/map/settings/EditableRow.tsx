import { type FocusEvent, useRef, useState } from 'react'
import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native'
import { markText } from '@/components/Input/markText'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { typedNumber, withPlainDigits } from '@/components/Input/typedNumber'
import { fieldLook, look } from '@/components/look'
import { SettingRow } from '@/components/Row/SettingRow'
import { useInSight } from '@/components/useInSight'
import { color, size } from '@/styles'

export interface EditableRowProps {
  title: string
  /** Two numbers are joined by "/". */
  value: string
  /** Stands behind the value, and behind each field. */
  unit?: string
  /** What stands before each field. */
  fields?: readonly string[]
  /** Takes what was typed into each field. False: it was refused, and the fields stay open. */
  onEnd(texts: readonly string[]): boolean | Promise<boolean>
}

/** A number, or a pair of them, that a tap opens for typing. */
export function EditableRow({ title, value, unit = '', fields = [''], onEnd }: EditableRowProps) {
  const [typed, setTyped] = useState<readonly string[]>()
  const next = useRef<TextInput>(null)
  /** The tap under way began while the fields were open, so it ends them. */
  const endsTyping = useRef(false)
  useInSight(next)

  async function end(event: FocusEvent) {
    if (!typed || event.currentTarget.contains(event.relatedTarget)) return
    const isSame = typed.every((text, place) => text === toType(value)[place])
    if (isSame || (await onEnd(typed))) setTyped(undefined)
  }

  const fontSize = size.fontSize.fontSizeMd
  const open = () => setTyped(toType(value))
  const withUnit = `${value} ${unit}`.trim()
  const shown = (
    <Pressable
      role="button"
      aria-label={title}
      aria-description={withUnit}
      onPress={open}
      onLongPress={open}
      onContextMenu={(event) => event.preventDefault()}
      style={({ pressed }) => [styles.value, pressed && styles.held]}
    >
      <Text style={[styles.text, { fontSize }]}>{withUnit.replace('/', '/\u200B')}</Text>
    </Pressable>
  )
  const fieldsShown = typed && (
    <View onBlur={end} style={styles.fields}>
      {fields.map((before, place) => {
        const isLast = place === fields.length - 1
        // The comma of 1:25,000 parts thousands.
        const read = before === '1:' ? withPlainDigits : typedNumber
        return (
          <View key={before} style={styles.field}>
            {before !== '' && <Text style={[styles.text, { fontSize }]}>{before}</Text>}
            <TextInput
              ref={isLast ? next : undefined}
              aria-label={`${title} ${before}`.trim()}
              value={typed[place]}
              onChangeText={(text) => setTyped(typed.with(place, read(text)))}
              autoFocus={place === 0}
              keyboardType={numberKeyboard}
              returnKeyType="done"
              onFocus={markText}
              blurOnSubmit={isLast}
              onSubmitEditing={() => !isLast && next.current?.focus()}
              style={[styles.input, { fontSize: Math.max(16, fontSize) }]}
            />
            {unit !== '' && <Text style={[styles.text, { fontSize }]}>{unit}</Text>}
          </View>
        )
      })}
    </View>
  )
  // The whole row looks as if it could be tapped.
  return (
    <View
      onPointerDown={() => {
        endsTyping.current = typed !== undefined
      }}
      onClick={() => !typed && !endsTyping.current && open()}
    >
      <SettingRow title={title} right={fieldsShown ?? shown} />
    </View>
  )
}

/** The numbers without what only helps to read them. */
const toType = (value: string) => value.replace(/^1:/, '').replaceAll(',', '').split('/')

const styles = StyleSheet.create({
  value: {
    flexShrink: 1,
    minWidth: 88,
    minHeight: 44,
    alignItems: 'flex-end',
    justifyContent: 'center',
    userSelect: 'none',
  },
  held: { opacity: 0.6 },
  text: { color: look.quiet, textAlign: 'right' },
  fields: { gap: 6 },
  field: { gap: 6, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  input: {
    ...fieldLook,
    borderColor: color.switch,
    width: 176,
    height: 44,
    paddingHorizontal: 8,
    textAlign: 'right',
  },
})
