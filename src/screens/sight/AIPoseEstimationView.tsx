/*
 * Shows the camera's picture, writes down the poses recognised in it, and lets them steer the map
 * on request. Poses come from the engine through a listener that lives as long as the view, and
 * are turned into lines according to the chosen mode. Mode and steering are each kept twice, in
 * the engine and in the state here, so the handlers change both together. While steering is on, an
 * effect brings up the map below and puts everything back when it ends.
 */
import { useEffect, useRef, useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import {
  OPoseEstimationView,
  OVAIPoseEstimationView,
  type SightFault,
  type SteeringMode,
} from '@/bridge/EngineBridge'
import { Header, MTBtn } from '@/components'
import { look } from '@/components/look'
import { sheet } from '@/components/Pop/sheet'
import { useBackKey } from '@/components/useBackKey'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { GLOBAL } from '@/utils/GLOBAL'
import { ToolbarDispatcher } from '../map/toolbar/ToolbarDispatcher'
import { CameraNotice } from '../media/CameraNotice'
import { modeTitle, poseLine, poseModes } from './poseModes'
import { useUpright } from './useUpright'

const mostLines = 5

/** Somebody's gestures steer the map. While they do, the map shows, and the camera's picture steps into a corner. */
export function AIPoseEstimationView() {
  // Has to match the mode the engine is given on mounting.
  const [mode, setMode] = useState<SteeringMode>('MODE_PAN')
  // Turns the page transparent and moves the picture into the corner. Only styles change with it,
  // so the camera's view stays mounted and isn't started anew.
  const [steers, setSteers] = useState(false)
  const [choosesMode, setChoosesMode] = useState(false)
  const [lines, setLines] = useState<readonly string[]>([])
  // Holds whatever the camera's view last reported. Trying again only calls `onResume` and doesn't
  // clear this.
  const [fault, setFault] = useState<SightFault>()
  // The pose listener is set up once and would see the first mode for ever. Through this ref,
  // renewed with each drawing, it reads the current one.
  const latestMode = useRef(mode)
  latestMode.current = mode
  useUpright()
  useBackKey(choosesMode, () => setChoosesMode(false))

  useEffect(() => {
    void OPoseEstimationView.setOperMode('MODE_PAN')
    const poses = OPoseEstimationView.addPoseListener(({ poseType }) => {
      const line = poseLine(latestMode.current, poseType)
      // A pose without a line in the current mode adds nothing. With five lines there, a sixth
      // pushes out the oldest, and the newest is always last, where it is highlighted.
      if (line) setLines((last) => [...last, line].slice(-mostLines))
    })
    return () => poses.remove()
  }, [])
  useEffect(() => {
    // The function returned by `showMap` becomes the effect's cleanup, so the map's former state
    // comes back when steering is switched off and also when the page is left while steering.
    if (steers) return showMap()
  }, [steers])

  function associate() {
    // `steers` keeps its old value until the next drawing, so this line and the next pass on the
    // same new value.
    void OPoseEstimationView.setAssociationMap(!steers)
    setSteers(!steers)
    setChoosesMode(false)
  }
  // The list stays open to show the new choice; the shade or the toolbar closes it. Lines written
  // under the former mode stay.
  function choose(next: SteeringMode) {
    void OPoseEstimationView.setOperMode(next)
    setMode(next)
  }
  function turnCamera() {
    void OPoseEstimationView.switchCamera()
    setChoosesMode(false)
  }

  const texts = words().Map_Main_Menu
  const { ar } = getThemeAssets()
  return (
    <View style={[styles.page, !steers && styles.dark]}>
      <Header title={texts.MAP_AI_POSE_ESTIMATION} />
      <View style={styles.stage}>
        <View style={steers ? styles.corner : styles.whole}>
          <OVAIPoseEstimationView onFault={setFault} />
        </View>
        {fault && <CameraNotice fault={fault} onRetry={() => void OPoseEstimationView.onResume()} />}
        <View role="log" style={styles.lines}>
          {lines.map((line, place) => (
            <Text key={place} style={[styles.line, place === lines.length - 1 && styles.newest]}>
              {line}
            </Text>
          ))}
        </View>
        {choosesMode && (
          <>
            <Pressable aria-hidden tabIndex={-1} onPress={() => setChoosesMode(false)} style={styles.shade} />
            <View
              role="radiogroup"
              aria-label={texts.MAP_AI_POSE_ESTIMATION_LOOK}
              style={[sheet, styles.modes]}
            >
              <Text style={styles.title}>{texts.MAP_AI_POSE_ESTIMATION_LOOK}</Text>
              {poseModes.map((each) => (
                <Pressable
                  key={each}
                  role="radio"
                  aria-checked={each === mode}
                  onPress={() => choose(each)}
                  style={({ pressed }) => [styles.mode, pressed && styles.held]}
                >
                  <Image
                    source={each === mode ? ar.radio_button_on : ar.radio_button_off}
                    style={styles.icon}
                  />
                  <Text style={styles.modeName}>{modeTitle(each)}</Text>
                </Pressable>
              ))}
            </View>
          </>
        )}
      </View>
      <View role="toolbar" style={styles.bar}>
        <MTBtn
          image={ar.toolbar.ai_tab}
          title={
            steers
              ? texts.MAP_AI_POSE_ESTIMATION_ASSOCIATION_CANCEL
              : texts.MAP_AI_POSE_ESTIMATION_ASSOCIATION
          }
          onPress={associate}
          style={styles.button}
          imageStyle={styles.icon}
        />
        <MTBtn
          image={ar.functiontoolbar.ar_bodyposture}
          title={texts.MAP_AI_POSE_ESTIMATION_LOOK}
          onPress={() => setChoosesMode(!choosesMode)}
          style={styles.button}
          imageStyle={styles.icon}
        />
        <MTBtn
          image={ar.toolbar.icon_ar_toolbar_switch}
          title={texts.MAP_AI_POSE_ESTIMATION_SWITCH_CAMERA}
          onPress={turnCamera}
          style={styles.button}
          imageStyle={styles.icon}
        />
      </View>
    </View>
  )
}

/** Clears the way to the map below, until the answer is called. */
function showMap(): () => void {
  const { switchAr, showFullMap } = ToolbarDispatcher.getParams()
  // Remembered for the way back: `GLOBAL.showAIDetect` may have changed by then, and the camera
  // should return only if it was switched off here.
  const wasCamera = GLOBAL.showAIDetect === true
  if (wasCamera) void switchAr?.(false)
  showFullMap?.(true)
  // Undoes the steps in reverse order, with the same functions that were fetched at the start.
  return () => {
    showFullMap?.(false)
    if (wasCamera) void switchAr?.(true)
  }
}

/**
 * `page` has no background of its own, so the map shows through once `dark` is dropped. `lines`
 * takes no touches, which therefore reach what lies under the text.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  dark: { backgroundColor: '#000000' },
  stage: { flex: 1 },
  whole: { position: 'absolute', inset: 0 },
  corner: {
    position: 'absolute',
    bottom: 12,
    end: 12,
    width: '36%',
    maxWidth: 260,
    aspectRatio: 3 / 4,
    borderRadius: 12,
    overflow: 'hidden',
  },
  lines: { position: 'absolute', top: 8, start: 8, gap: 4, alignItems: 'flex-start', pointerEvents: 'none' },
  line: {
    paddingHorizontal: 10,
    borderRadius: 8,
    fontSize: letters(17),
    lineHeight: letters(28),
    color: '#1B1E24',
    backgroundColor: 'rgba(255, 255, 255, 0.85)',
  },
  newest: { color: '#1F5FC9', fontWeight: '600' },
  shade: { position: 'absolute', inset: 0, backgroundColor: 'rgba(0, 0, 0, 0.4)' },
  modes: {
    position: 'absolute',
    bottom: 0,
    left: 0,
    right: 0,
    padding: 16,
  },
  title: {
    paddingHorizontal: 8,
    textAlign: 'left',
    fontSize: letters(17),
    lineHeight: letters(32),
    fontWeight: '600',
    color: look.ink,
  },
  mode: {
    minHeight: 52,
    paddingHorizontal: 8,
    gap: 12,
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: 10,
  },
  held: { backgroundColor: look.held },
  modeName: { flex: 1, textAlign: 'left', fontSize: letters(17), color: look.ink },
  icon: { width: 26, height: 26 },
  bar: {
    minHeight: 76,
    paddingVertical: 6,
    flexDirection: 'row',
    justifyContent: 'space-around',
    backgroundColor: look.surface,
  },
  button: { flex: 1, minHeight: 60 },
})
