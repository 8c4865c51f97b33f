/*
 * Starts the parking service on mounting, destroys it on unmounting, and frames a place in the
 * camera picture. The picture appears when useSight has a session, the frame only while
 * CameraPicture reports that it is open. The place comes as parts of the picture's area and is
 * turned into percentages, so it follows any size of the view.
 */
import { type ComponentProps, useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import type { SightFault } from '@/engine/sight/CameraWatch'
import { OIllegallyParkView } from '../OIllegallyParkView'
import { logFailure } from '../operations'
import { CameraPicture } from './CameraPicture'
import { useSight } from './useSight'

interface Properties extends ComponentProps<typeof View> {
  language?: string
  onFault?: (fault?: SightFault) => void
}

/** The camera's picture with the place where nobody may stand. */
export function OVIllegallyParkView({ language: _language, onFault, style: _style, ...more }: Properties) {
  const parking = useSight()?.parking

  useEffect(() => {
    const failed = (error: unknown) => logFailure('OVIllegallyParkView', error)
    OIllegallyParkView.onStart().catch(failed)
    // A rejected call is logged and doesn't reach the page.
    return () => void OIllegallyParkView.onDestroy().catch(failed)
  }, [])
  return (
    <View {...more} style={styles.belowHeader}>
      {parking && (
        <CameraPicture camera={parking.camera} isWhole onFault={onFault}>
          {({ isOpen }) => isOpen && <View style={[styles.place, frameOf(parking.place)]} />}
        </CameraPicture>
      )}
    </View>
  )
}

const percent = (part: number): `${number}%` => `${part * 100}%`
/**
 * Edges are parts from 0 to 1, measured from the left and the top. With left 0.25 and right 0.75
 * the frame begins at 25% and is 50% wide; the height comes from top and bottom likewise.
 */
const frameOf = ({ left, top, right, bottom }: Record<'left' | 'top' | 'right' | 'bottom', number>) => ({
  ...{ left: percent(left), top: percent(top) },
  ...{ width: percent(right - left), height: percent(bottom - top) },
})

const styles = StyleSheet.create({
  belowHeader: { position: 'absolute', top: 45, left: 0, right: 0, bottom: 0 },
  place: {
    position: 'absolute',
    borderWidth: 3,
    borderRadius: 8,
    borderColor: '#F5A300',
    backgroundColor: 'rgba(245, 163, 0, 0.15)',
    pointerEvents: 'none',
  },
})
