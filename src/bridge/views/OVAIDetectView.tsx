import { type ComponentProps, useEffect, useRef, useSyncExternalStore } from 'react'
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import type { SightFault } from '@/engine/sight/CameraWatch'
import type { Detection, FoundThing } from '@/engine/sight/Detection'
import type { HowToDetect } from '@/engine/sight/DetectionSettings'
import { tellDeviceFault } from '@/platform/files/deviceFault'
import { letters } from '@/platform/letters'
import { isMotionAllowed } from '@/platform/motion'
import { OAIDetectView } from '../OAIDetectView'
import { logFailure } from '../operations'
import { CameraPicture, type Part } from './CameraPicture'
import { followForeground } from './followForeground'
import { useSight } from './useSight'

/** A thing that was tapped in the camera's picture. */
export interface SeenObject {
  id: number
  name: string
  /** Path of the photo that was taken of it. */
  info: string
  /** Longitude and latitude; absent when the device has no position. */
  place?: [longitude: number, latitude: number] | undefined
  /** The picture doesn't tell where it stands: `place` is that of the device. */
  isUnplaced: boolean
}

interface Properties extends ComponentProps<typeof View> {
  language?: string
  /** False: the camera shows its picture and nothing is found in it. */
  isDetect?: boolean
  /** In place of covering all that lies below. */
  customStyle?: StyleProp<ViewStyle>
  /** Layout units at its top over which something else lies. */
  coveredTop?: number
  /** Metres from the ground to the lens. */
  eye?: number | undefined
  /** The next tap counts once this is done. */
  onArObjectClick?: (object: SeenObject) => void | Promise<void>
  onFault?: (fault?: SightFault) => void
}

/** The camera's picture with frames round what is found in it. They are guesses, so their lines are broken. */
export function OVAIDetectView({
  language = 'EN',
  isDetect = true,
  customStyle,
  coveredTop,
  eye = 1.5,
  onArObjectClick,
  onFault,
  style: _style,
  ...more
}: Properties) {
  const detection = useSight()?.detection
  const first = useRef(language)
  const isTaken = useRef(false)

  useEffect(() => {
    const failed = (error: unknown) => logFailure('OVAIDetectView', error)
    OAIDetectView.initAIDetect(first.current).catch(failed)
    const end = followForeground(
      () => void OAIDetectView.startCamera().catch(failed),
      () => void OAIDetectView.stopCamera().catch(failed),
    )
    return () => {
      end()
      OAIDetectView.dispose().catch(failed)
    }
  }, [])
  useEffect(() => {
    if (!detection) return
    detection.camera.isLooking = isDetect
    detection.eye = eye
  }, [detection, isDetect, eye])

  async function press(thing: FoundThing) {
    if (!detection || !onArObjectClick || isTaken.current) return
    isTaken.current = true
    // iPhones are asked in a tap for what tells where their lens looks.
    void isMotionAllowed().catch(() => false)
    try {
      const [info, place] = await Promise.all([
        detection.photograph(),
        detection.placeOf(thing).catch(() => undefined),
      ])
      const isUnplaced = detection.settings.now.projects && !thing.aside
      await onArObjectClick({ id: thing.id, name: thing.name, info, place, isUnplaced })
    } catch (error) {
      logFailure('OVAIDetectView', error)
      tellDeviceFault(error)
    } finally {
      isTaken.current = false
    }
  }
  return (
    <View {...more} onStartShouldSetResponder={() => true} style={customStyle ?? styles.cover}>
      {detection && (
        <CameraPicture camera={detection.camera} coveredTop={coveredTop} onFault={onFault}>
          {({ answer }, part) =>
            answer?.map((thing) => (
              <Frame
                key={thing.id}
                thing={thing}
                part={part}
                look={detection.settings.now}
                onPress={onArObjectClick && (() => void press(thing))}
              />
            ))
          }
        </CameraPicture>
      )}
      {detection && <Counts detection={detection} />}
    </View>
  )
}

const percent = (part: number): `${number}%` => `${part * 100}%`

interface FrameProps {
  thing: FoundThing
  part: Part
  look: HowToDetect
  onPress?: (() => void) | undefined
}

function Frame({ thing, part, look, onPress }: FrameProps) {
  const { name, score, count } = thing
  // What is half out of sight still shows its name.
  const [left, top] = [Math.max(thing.left, part.left), Math.max(thing.top, part.top)]
  const [right, bottom] = [Math.min(thing.right, part.right), Math.min(thing.bottom, part.bottom)]
  if (right <= left || bottom <= top) return null
  const title = count > 1 ? `${name} × ${count}` : name
  const sureness = `${Math.round(score * 100)}%`
  const color = look.sameColor && look.color ? look.color : colorOf(name)
  const shown = [look.names && title, look.confidence && sureness].filter(Boolean).join(' ')
  return (
    <Pressable
      role="button"
      aria-label={`${title} ${sureness}`}
      disabled={!onPress}
      onPress={onPress}
      style={[
        styles.thing,
        { borderColor: color, borderWidth: look.stroke },
        {
          ...{ left: percent(left), top: percent(top) },
          ...{ width: percent(right - left), height: percent(bottom - top) },
        },
      ]}
    >
      {shown !== '' && (
        <Text numberOfLines={1} style={[styles.title, { backgroundColor: color }]}>
          {shown}
        </Text>
      )}
    </Pressable>
  )
}

function Counts({ detection: { camera, counts } }: { detection: Detection }) {
  useSyncExternalStore(camera.onChange, camera.snapshot)
  if (counts.size === 0) return null
  return (
    <View role="status" style={styles.counts}>
      {Array.from(counts, ([name, count]) => (
        <Text key={name} style={styles.count}>
          {name}: {count}
        </Text>
      ))}
    </View>
  )
}

/** Dark enough for white letters. */
const colors = ['#1F5FC9', '#B4402A', '#2A7D3F', '#8A4FB8', '#9A6400', '#0F7A78', '#B03070'] as const
const colorOf = (name: string) =>
  colors[[...name].reduce((sum, letter) => sum + letter.codePointAt(0)!, 0) % colors.length]!

const styles = StyleSheet.create({
  cover: { position: 'absolute', inset: 0 },
  thing: { position: 'absolute', borderStyle: 'dashed', borderRadius: 6 },
  title: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingHorizontal: 6,
    borderBottomEndRadius: 6,
    fontSize: letters(15),
    lineHeight: letters(24),
    fontWeight: '600',
    color: '#FFFFFF',
  },
  counts: {
    position: 'absolute',
    top: 96,
    start: 12,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 12,
    backgroundColor: 'rgba(24, 24, 24, 0.7)',
  },
  count: { fontSize: letters(16), lineHeight: letters(24), color: '#FFFFFF' },
})
