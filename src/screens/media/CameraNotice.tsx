import { StyleSheet, Text, View } from 'react-native'
import type { SightFault } from '@/bridge/EngineBridge'
import { Button } from '@/components'
import { words } from '@/language'
import { letters } from '@/platform/letters'

interface CameraNoticeProps {
  fault: SightFault
  /** The page also takes pictures that are there already. */
  hasAlbum?: boolean
  onRetry: () => void
}

/** Says in place of the camera's picture why there is none, or why nothing is recognised in it. */
export function CameraNotice({ fault, hasAlbum = false, onRetry }: CameraNoticeProps) {
  const { Application } = words()
  const text =
    fault === 'missing' && !hasAlbum
      ? Application.AR_CAMERA_MISSING
      : Application[`CAMERA_${fault.toUpperCase() as Uppercase<SightFault>}`]
  return (
    <View role="alert" style={styles.notice}>
      <Text style={styles.text}>{text}</Text>
      <Button title={Application.TRY_AGAIN} onPress={onRetry} />
    </View>
  )
}

const styles = StyleSheet.create({
  notice: {
    position: 'absolute',
    inset: 0,
    padding: 32,
    gap: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
  text: {
    maxWidth: 420,
    fontSize: letters(17),
    lineHeight: letters(25),
    textAlign: 'center',
    color: '#FFFFFF',
  },
})
