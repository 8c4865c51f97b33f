/*
 * Lays the camera's picture over the map while `isOn` holds, and adds the header for collecting
 * and the button that changes between the two. The state comes in through the props. `isLent`
 * takes the camera view away but leaves its dark background, so that another page can have the
 * camera. The header and the button are reached from elsewhere through GLOBAL, by their
 * `setVisible`. A fault that the view reports is kept here and shown as a notice, from which the
 * camera can be started again.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { OAIDetectView, OVAIDetectView, type SightFault } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { headerHeight } from '@/components/Container/headerHeight'
import { glide } from '@/components/glide'
import { isAcross, useDevice } from '@/components/useDevice'
import { quietly, useRead } from '@/components/useRead'
import { ChunkType } from '@/constants/ChunkType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { phoneHeight } from '../../ar/phoneHeight'
import { CameraNotice } from '../../media/CameraNotice'
import { MapSelectPoint } from '../../navigation/MapSelectPoint'
import type { PointPicking } from '../../navigation/plannedRoute'
import { float } from '../float'
import { barWidth } from '../MapToolbar'
import { slot } from '../slot'
import { storeSeen } from './storeSeen'
import type { CameraModeState } from './useCameraMode'
import { useLastPlace } from './useLastPlace'

interface ArModeIconHandle {
  setVisible(visible: boolean): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    ArModeIcon?: ArModeIconHandle | null
    /** The header over the camera's picture while objects are collected in it. */
    AIDETECTCHANGE?: PointPicking | null
  }
}

interface CameraModeProps extends CameraModeState {
  /** The map is open, and has no file. */
  isFileless: boolean
}

/** The camera's picture over the map, and the button that leads from one to the other. */
export function CameraMode({ isOn, isLent, switchAr, isFileless }: CameraModeProps) {
  // A hook can't be skipped, so a map with a file calls it too: with false its effect returns at
  // once.
  useLastPlace(isFileless)
  const [fault, setFault] = useState<SightFault>()
  const { orientation } = useDevice()
  // `isLent` is among the dependencies so that a height changed on another page is read when the
  // camera comes back. While the picture is off or lent, nothing is read.
  const [eye] = useRead(
    async () => (isOn && !isLent ? phoneHeight.get() : undefined),
    [isOn, isLent],
    quietly("Nobody knows the phone's height"),
  )
  // GLOBAL.Type decides what the picture does: it detects unless the type is MAP_AR_MAPPING, and a
  // tapped object is stored only under MAP_AR_ANALYSIS. The button stands outside the `isOn`
  // branch because it also leads from the map to the camera. Its arrow function calls `switchAr`
  // without an argument, which turns `isOn` round; an argument would be taken for `on`.
  return (
    <>
      {isOn && (
        <View style={styles.picture}>
          {!isLent && (
            <OVAIDetectView
              language={GLOBAL.language}
              isDetect={GLOBAL.Type !== ChunkType.MAP_AR_MAPPING}
              coveredTop={headerHeight(orientation)}
              eye={eye}
              onFault={setFault}
              onArObjectClick={GLOBAL.Type === ChunkType.MAP_AR_ANALYSIS ? storeSeen : undefined}
            />
          )}
          {!isLent && fault && (
            <CameraNotice fault={fault} onRetry={() => void OAIDetectView.startCamera()} />
          )}
        </View>
      )}
      <MapSelectPoint
        ref={slot('AIDETECTCHANGE')}
        headerProps={{
          title: words().Map_Main_Menu.MAP_AR_AI_ASSISTANT_TARGET_COLLECT,
          backAction: endCollecting,
        }}
      />
      <ArModeIcon ref={slot('ArModeIcon')} isOn={isOn} onPress={() => void switchAr()} />
    </>
  )
}

/**
 * Ends the collecting, not the camera: the header and the tool are hidden, while `isOn` stays as
 * it is.
 */
function endCollecting(): void {
  GLOBAL.AIDETECTCHANGE?.setVisible(false)
  void GLOBAL.toolBox?.setVisible(false)
}

interface ArModeIconProps {
  ref: Ref<ArModeIconHandle>
  isOn: boolean
  onPress(): void
}

function ArModeIcon({ ref, isOn, onPress }: ArModeIconProps) {
  const [visible, setVisible] = useState(true)
  // No dependencies are needed, as React keeps the same `setVisible` for the life of the
  // component.
  useImperativeHandle(ref, () => ({ setVisible }), [])
  const across = isAcross(useDevice())
  // The label says where a press leads, not what is shown: MAP while the camera's picture is on.
  const { MAP, ARMAP } = words().Map_Label
  // When hidden, the button stays mounted and moves 200 to the right, so that it can glide both
  // ways. `inert` keeps it from being pressed or focused meanwhile.
  return (
    <View
      inert={!visible}
      style={[
        float.card,
        styles.place,
        glide('transform'),
        across ? { right: barWidth() + 12, bottom: 104 } : { right: 12, bottom: 80 },
        { transform: visible ? [] : [{ translateX: 200 }] },
      ]}
    >
      <MTBtn
        image={getThemeAssets().ar.switch_ar_light}
        aria-label={isOn ? MAP : ARMAP}
        onPress={onPress}
        style={styles.button}
        imageStyle={styles.icon}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  picture: { position: 'absolute', inset: 0, backgroundColor: '#1B1E24' },
  place: { position: 'absolute' },
  button: { width: 48, height: 48 },
  icon: { width: 30, height: 30 },
})
