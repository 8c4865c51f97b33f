/*
 * Draws one picture in the middle of its page and lets fingers, a wheel or keys enlarge and move
 * it, while a tap, Enter or Escape calls the way back. Each input works out a wished zoom from the
 * current one, and a single function holds it within bounds, stores it and writes it to the image.
 * The zoom lives in a ref and goes straight to the transform, so movement itself needs no render.
 * Until the page is laid out and the picture has loaded there is no size, and zooming does
 * nothing.
 */
import { type PointerEvent, useLayoutEffect, useRef, useState, type WheelEvent } from 'react'
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { lastName } from '@/platform/files/path'
import { useFileAddress } from '../useFileAddress'
import { MediaFault } from './MediaFault'
import { fitted, heldZoom, type Size, type Zoom, zoomedAt } from './zoom'

export interface MediaImageViewProps {
  uri: string
  /** Its file's by default. */
  name?: string
  /** The picture stands for a larger one, and takes its room. */
  isSmallCopy?: boolean
  containerStyle?: StyleProp<ViewStyle>
  /** A tap leaves the picture. */
  backAction?: () => void
}

interface Finger {
  x: number
  y: number
}

const whole: Zoom = { scale: 1, x: 0, y: 0 }
/** A finger that strays less, in layout units, taps. */
const TAP = 8

/** A picture that two fingers enlarge and one moves. */
export function MediaImageView({ uri, name = lastName(uri), ...props }: MediaImageViewProps) {
  const { isSmallCopy = false, containerStyle, backAction } = props
  const { address, isMissing } = useFileAddress(uri)
  const [page, setPage] = useState<Size>({ width: 0, height: 0 })
  const [natural, setNatural] = useState<Size>()
  const [isBroken, setBroken] = useState(false)
  // State and not a ref, since `touchAction` hangs on it: 'pan-x' leaves sideways swipes to the
  // browser, 'none' keeps them here.
  const [isEnlarged, setEnlarged] = useState(false)
  const view = useRef<View>(null)
  const image = useRef<HTMLImageElement>(null)
  const zoom = useRef(whole)
  const fingers = useRef(new Map<number, Finger>())
  const strayed = useRef(0)
  // A picture of 400 by 300 on a page of 200 by 600 gets scale 0.5 and shows as 200 by 150. One of
  // 40 by 30 keeps its size there, but as a small copy it grows five times, to 200 by 150.
  const size = natural && page.width > 0 ? fitted(natural, page, isSmallCopy) : undefined

  function show(next: Zoom) {
    if (!size) return
    // The held zoom is stored, not the wished one: otherwise a drag beyond the edge would have to
    // be undone before the picture moved back.
    zoom.current = heldZoom(next, size, page)
    const { scale, x, y } = zoom.current
    if (image.current) image.current.style.transform = `translate(${x}px, ${y}px) scale(${scale})`
    // A pager turns its pages only while the picture shows whole.
    setEnlarged(scale > 1)
  }
  // A turned device would otherwise show an enlarged picture half beside its page.
  // biome-ignore lint/correctness/useExhaustiveDependencies: fingers and keys show it otherwise
  useLayoutEffect(() => show(zoom.current), [page])

  function fromMiddle({ x, y }: Finger): Finger {
    // `zoomedAt` counts from the page's middle. With a box that starts at 100 and is 400 wide, a
    // finger at 350 lies at 350 - 100 - 200 = 50.
    const box = (view.current as unknown as HTMLElement).getBoundingClientRect()
    return { x: x - box.left - box.width / 2, y: y - box.top - box.height / 2 }
  }
  function touch({ pointerId, clientX: x, clientY: y }: PointerEvent) {
    // Only the first finger starts a new count, so a second one can't turn a drag back into a tap.
    if (fingers.current.size === 0) strayed.current = 0
    fingers.current.set(pointerId, { x, y })
  }
  function move({ pointerId, clientX: x, clientY: y }: PointerEvent) {
    const last = fingers.current.get(pointerId)
    // A mouse also moves without a pressed button, and then has no entry here.
    if (!last) return
    const other = [...fingers.current].find(([id]) => id !== pointerId)?.[1]
    fingers.current.set(pointerId, { x, y })
    // The way is summed over all fingers: 5 units out and 5 back make 10, which is no longer a
    // tap.
    strayed.current += Math.hypot(x - last.x, y - last.y)
    // The finger's place is already stored above, so the picture doesn't jump by the first units
    // once the limit is passed.
    if (strayed.current < TAP) return
    const { scale, x: left, y: top } = zoom.current
    if (!other) return isEnlarged ? show({ scale, x: left + x - last.x, y: top + y - last.y }) : undefined
    const spread = (finger: Finger) => Math.hypot(finger.x - other.x, finger.y - other.y)
    const between = fromMiddle({ x: (x + other.x) / 2, y: (y + other.y) / 2 })
    // Fingers that go from 100 to 110 apart scale by 1.1. The least divisor of 1 covers two
    // fingers on one spot.
    show(zoomedAt(zoom.current, spread({ x, y }) / Math.max(1, spread(last)), between))
  }
  function letGo({ pointerId, type }: PointerEvent) {
    // `delete` is false for a pointer that never went down here, so its release isn't a tap.
    const isLast = fingers.current.delete(pointerId) && fingers.current.size === 0
    // A cancelled pointer, as when the browser takes over a swipe, ends the gesture without
    // leaving.
    if (isLast && type === 'pointerup' && strayed.current < TAP) backAction?.()
  }
  // 400 units of wheel double or halve the scale, and equal turns up and down cancel out within
  // the limits.
  const turnWheel = ({ deltaY, clientX, clientY }: WheelEvent) =>
    show(zoomedAt(zoom.current, 2 ** (-deltaY / 400), fromMiddle({ x: clientX, y: clientY })))

  return (
    <View
      ref={view}
      role="button"
      tabIndex={0}
      aria-label={name}
      onLayout={({ nativeEvent: { layout } }) => setPage({ width: layout.width, height: layout.height })}
      onKeyDown={(event) => {
        if (event.key === 'Enter' || event.key === 'Escape') {
          event.preventDefault()
          backAction?.()
        }
        // 1.25 and 0.8 undo each other.
        if (event.key === '+') show(zoomedAt(zoom.current, 1.25, { x: 0, y: 0 }))
        if (event.key === '-') show(zoomedAt(zoom.current, 0.8, { x: 0, y: 0 }))
      }}
      style={containerStyle ?? styles.page}
    >
      <div
        onPointerDown={touch}
        onPointerMove={move}
        onPointerUp={letGo}
        onPointerCancel={letGo}
        onWheel={turnWheel}
        style={{ ...surface, touchAction: isEnlarged ? 'none' : 'pan-x' }}
      >
        {address && !isBroken && (
          <img
            ref={image}
            src={address}
            alt=""
            draggable={false}
            onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) =>
              setNatural({ width: naturalWidth, height: naturalHeight })
            }
            onError={() => setBroken(true)}
            style={{
              ...size,
              visibility: size ? 'visible' : 'hidden',
              flexShrink: 0,
              willChange: 'transform',
            }}
          />
        )}
      </div>
      {(isMissing || isBroken) && <MediaFault uri={uri} />}
    </View>
  )
}

const surface = {
  position: 'absolute',
  inset: 0,
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  overflow: 'hidden',
  userSelect: 'none',
} as const

const styles = StyleSheet.create({ page: { position: 'absolute', inset: 0, backgroundColor: '#000000' } })
