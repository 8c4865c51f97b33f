/*
 * Draws the field for a map's name with the fault of that name beneath it. It holds no state:
 * typed text leaves through `onChange` and returns as `value`, and the fault is worked out again
 * on each render. `faultOf` is exported too, so that the step that confirms refuses by the same
 * rule that the field displays.
 */
import { StyleSheet, Text, View } from 'react-native'
import { words } from '@/language'
import { size } from '@/styles'
import { isLegalName } from '@/utils/dataUtil'
import { GLOBAL } from '@/utils/GLOBAL'
import { DialogField } from '../Dialog/DialogField'
import { look } from '../look'

/** Why a map can't be saved under this name. */
export const faultOf = (mapName: string) => isLegalName(mapName, GLOBAL.language).error

export interface MapNameFieldProps {
  value: string
  onChange: (mapName: string) => void
  onConfirm: () => void
  maxLength?: number
  /** Says what is wrong with an empty name, too: the user has tried to save it. */
  isRefused: boolean
  direction: 'row' | 'column'
}

export function MapNameField({ value, onChange, onConfirm, isRefused, ...props }: MapNameFieldProps) {
  const { MAP_NAME } = words().Map_Settings
  // Typed text is judged at once, but an empty field counts as untouched until a save was refused.
  // So '' gives undefined at first and is marked wrong only after `isRefused` turns true.
  const error = value !== '' || isRefused ? faultOf(value) : undefined
  return (
    <View style={styles.content}>
      <View style={props.direction === 'row' ? styles.row : styles.column}>
        <Text style={[styles.label, { fontSize: size.fontSize.fontSizeLg }]}>{MAP_NAME}</Text>
        <View style={styles.place}>
          <DialogField
            autoFocus
            aria-label={MAP_NAME}
            placeholder={words().Prompt.ENTER_MAP_NAME}
            keyboardAppearance="dark"
            value={value}
            maxLength={props.maxLength}
            isWrong={error !== undefined}
            onChangeText={onChange}
            onSubmitEditing={onConfirm}
            submitBehavior="submit"
          />
        </View>
      </View>
      <Text role="status" style={[styles.error, { fontSize: size.fontSize.fontSizeXs }]}>
        {error}
      </Text>
    </View>
  )
}

/**
 * `error` keeps its height of 20 without text, so a short fault appears without moving the field.
 */
const styles = StyleSheet.create({
  content: { paddingVertical: 16, paddingHorizontal: 20, gap: 8 },
  row: { gap: 12, flexDirection: 'row', alignItems: 'center' },
  column: { gap: 8 },
  label: { color: look.ink },
  place: { flexGrow: 1, flexShrink: 1, flexDirection: 'row' },
  error: { minHeight: 20, color: look.alarm, textAlign: 'center' },
})
