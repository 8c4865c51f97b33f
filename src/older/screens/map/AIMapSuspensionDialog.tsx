/*
 * Shows a hint in the lower part of its parent while the owner has it switched on through the ref.
 * It begins hidden and doesn't hide itself, so whoever calls `setVisible(true)` has to call
 * `setVisible(false)` as well.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { words } from '@/language'
import { color } from '@/styles'
import { setSpText } from '@/utils/screen'

export interface AIMapSuspensionDialogHandle {
  setVisible(show: boolean): void
}

/** Says that the next tap puts the map into the camera's picture. That tap goes through it. */
export function AIMapSuspensionDialog({ ref }: { ref?: Ref<AIMapSuspensionDialogHandle> }) {
  const [isShown, setVisible] = useState(false)
  // The state setter itself is the handle's method. React keeps it the same across renders, so the
  // empty dependency list can't leave an old one behind.
  useImperativeHandle(ref, () => ({ setVisible }), [])
  if (!isShown) return null
  return (
    <View style={styles.place}>
      <Text role="status" style={[styles.text, { fontSize: Math.max(18, setSpText(25)) }]}>
        {words().Application.TAP_TO_PLACE_MAP}
      </Text>
    </View>
  )
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: '25%',
    alignItems: 'center',
    pointerEvents: 'none',
  },
  text: {
    width: 300,
    maxWidth: '90%',
    paddingVertical: 28,
    paddingHorizontal: 16,
    borderRadius: 15,
    color: color.white,
    textAlign: 'center',
    backgroundColor: 'rgba(48, 48, 48, 0.7)',
  },
})
