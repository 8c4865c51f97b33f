import { type ReactNode, type Ref, useImperativeHandle, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { glide } from '@/components/glide'
import { isAcross, useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { scaleSize } from '@/utils/screen'
import { float } from './float'
import { locate } from './locate'

export interface MapControllerHandle {
  /** `immediately` leaves out the movement. */
  setVisible(visible: boolean, immediately?: boolean): void
  /** Back to where it usually is. */
  reset(immediately?: boolean): void
  /** By so many layout units up and to the right; "default" is where it usually is. */
  move(by: { bottom?: number | 'default'; left?: number | 'default' }, immediately?: boolean): void
  /** Above a panel at the bottom, or back from there. */
  changeBottom(raised: boolean): void
  /** Somebody is led along a way and needs the room. */
  setGuiding(guiding: boolean): void
  /** Turns the needle that a scene has there. Degrees, clockwise. */
  setCompass(heading: number): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    mapController?: MapControllerHandle | null
  }
}

interface Place {
  visible: boolean
  left: number
  bottom: number
  immediately: boolean
}

const usual: Place = { visible: true, left: 0, bottom: 0, immediately: false }

/** By how many layout units things move up that would lie under the panel of a route. */
export const raised = () => Math.max(80, scaleSize(105))

interface MapControllerProps {
  ref?: Ref<MapControllerHandle>
  /** Where floors can be chosen, these stand in its place. */
  currentFloorID?: string
  /** It comes back to a map that has the whole screen. */
  startsHidden?: boolean
  /** In place of the buttons of a map. They are told where their needle points. */
  children?(heading: number, setCompass: MapControllerHandle['setCompass']): ReactNode
}

/** Zooms the map, and brings it to where the device is. */
export function MapController({ ref, currentFloorID, startsHidden, children }: MapControllerProps) {
  const across = isAcross(useDevice())
  const [{ visible, left, bottom, immediately }, setPlace] = useState({ ...usual, visible: !startsHidden })
  const [isGuiding, setGuiding] = useState(false)
  const [heading, setCompass] = useState(0)
  useImperativeHandle(
    ref,
    () => ({
      setVisible: (next, immediately = false) =>
        setPlace((last) => ({ ...last, visible: next, immediately })),
      reset: (immediately = false) => setPlace({ ...usual, immediately }),
      move: (by, immediately = false) =>
        setPlace((last) => ({
          ...last,
          left: by.left === 'default' ? 0 : last.left + (by.left ?? 0),
          bottom: by.bottom === 'default' ? 0 : last.bottom + (by.bottom ?? 0),
          immediately,
        })),
      changeBottom: (isRaised) =>
        setPlace((last) => ({ ...last, bottom: isRaised ? raised() : 0, immediately: false })),
      setGuiding,
      setCompass,
    }),
    [],
  )

  if (isGuiding || currentFloorID) return null
  return (
    <View
      inert={!visible}
      style={[
        styles.column,
        !immediately && glide('transform', 'left', 'bottom'),
        {
          left: Math.max(12, scaleSize(34)) + left,
          bottom: (across ? 16 : 80) + bottom,
          transform: [{ translateX: visible ? 0 : -200 }],
        },
      ]}
    >
      {children?.(heading, setCompass) ?? <MapButtons />}
    </View>
  )
}

function MapButtons() {
  const { icon_enlarge, icon_narrow, icon_location } = getPublicAssets().common
  const { ZOOM_IN, ZOOM_OUT, LOCATE } = words().Application
  return (
    <>
      <View style={float.card}>
        <MTBtn image={icon_enlarge} aria-label={ZOOM_IN} onPress={() => void OMap.zoom(2)} {...button} />
        <View style={styles.between} />
        <MTBtn image={icon_narrow} aria-label={ZOOM_OUT} onPress={() => void OMap.zoom(0.5)} {...button} />
      </View>
      <View style={float.card}>
        <MTBtn image={icon_location} aria-label={LOCATE} onPress={() => void locate()} {...button} />
      </View>
    </>
  )
}

const styles = StyleSheet.create({
  column: { position: 'absolute', gap: 12 },
  button: { width: 48, height: 48 },
  icon: { width: 30, height: 30 },
  between: { height: 1, marginHorizontal: 8, backgroundColor: '#DBDFE5' },
})

/** How its buttons look, and what parts two of them. */
export const button = { style: styles.button, imageStyle: styles.icon }
export const between = styles.between
