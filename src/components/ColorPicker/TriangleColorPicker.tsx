/*
 * Splits choosing a colour in two: the ring sets the hue, the triangle saturation and brightness.
 * The owner keeps the colour as text, while the picker remembers its last own choice in hue,
 * saturation and brightness, because text can't hold all of that. Drags, keys and thumbs work from
 * `shown`, which is one or the other. Changes pass through `choose`, which stores them and reports
 * the text; the old colour's square reports directly.
 */
import { useCallback, useRef, useState } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { words } from '@/language'
import { colorHex, colorRgba } from '@/utils/dataUtil'
import { type Hsv, hsvOf, rgbOf } from './hsv'
import { hueGradient, PickerCanvas } from './PickerCanvas'
import { corners, hueAt, inTriangle, onRing, type Place, RING, triangleColor } from './places'
import { Thumb } from './Thumb'
import { useDragPlace } from './useDragPlace'

export interface TriangleColorPickerProps {
  radius: number
  color: string
  /** Shown beside the picker, to be chosen again. */
  oldColor: string
  onChange: (color: string) => void
}

/** A ring of hues around a triangle of what white and black make of one of them. */
export function TriangleColorPicker({ radius, color, oldColor, onChange }: TriangleColorPickerProps) {
  /** Grey has no hue and black no saturation: the thumbs stay where the finger left them. */
  const [own, setOwn] = useState<Hsv>({ h: 0, s: 0, v: 0 })
  const channels = colorRgba(color)
  // As long as the owner's colour is what `own` comes to, `own` rules. With hue 240 and brightness
  // 0 the text is plain black, yet the hue thumb stays at 240. An unreadable text also leaves the
  // thumbs in place.
  const isOwn = typeof channels === 'string' || colorHex(rgbOf(own)) === colorHex(channels)
  // A colour from elsewhere is converted, with the last hue passed along because grey brings none.
  const shown = isOwn ? own : hsvOf(channels, own.h)
  const picker = useRef<View>(null)
  // A ref, since it has to outlast the drawings during a drag but needn't cause one.
  const isOnRing = useRef(false)

  function choose(change: Partial<Hsv>) {
    // Starts from `shown`, not `own`, so that after a colour from outside the parts left unchanged
    // are the visible ones.
    const next = { ...shown, ...change }
    setOwn(next)
    onChange(colorHex(rgbOf(next)))
  }
  function follow(place: Place, isStart: boolean) {
    // Decided only where the drag begins: a finger that starts on the ring keeps turning the hue
    // even when it slides across the triangle, and the reverse.
    if (isStart) isOnRing.current = Math.hypot(place.x, place.y) > RING
    choose(isOnRing.current ? { h: hueAt(place) } : triangleColor(place))
  }
  const held = (share: number) => Math.max(0, Math.min(1, share))
  // Whole degrees limit the redrawing: moves within one degree, or inside the triangle, leave the
  // canvas as it is.
  const hue = Math.round(shown.h)
  // `PickerCanvas` draws anew for every new function, so this one may change only with the hue.
  const draw = useCallback(
    (context: CanvasRenderingContext2D, size: number) => drawPicker(context, size, hue),
    [hue],
  )
  const { STYLE_COLOR, SATURATION } = words().Map_Main_Menu
  // At radius 120 the share gives 43.2, so the least size of 44 applies.
  const edge = Math.max(44, radius * 0.36)
  // Readable colours are reported as `colorHex` writes them, others as they came.
  const old = colorRgba(oldColor)
  return (
    <View>
      <View ref={picker} {...useDragPlace(picker, radius, follow)} style={styles.picker}>
        <PickerCanvas radius={radius} draw={draw} />
        <Thumb
          place={onRing(shown.h, (1 + RING) / 2)}
          radius={radius}
          color={`hsl(${hue}, 100%, 50%)`}
          label={STYLE_COLOR}
          value={hue}
          most={360}
          onStep={(right, up) => choose({ h: (shown.h + 5 * (right + up) + 360) % 360 })}
        />
        <Thumb
          place={inTriangle(shown)}
          radius={radius}
          color={colorHex(rgbOf(shown))}
          label={SATURATION}
          value={shown.s * 100}
          most={100}
          onStep={(right, up) => choose({ s: held(shown.s + right * 0.05), v: held(shown.v + up * 0.05) })}
        />
      </View>
      <Pressable
        role="button"
        aria-label={oldColor}
        onPress={() => onChange(typeof old === 'string' ? old : colorHex(old))}
        style={[styles.old, { width: edge, height: edge, left: -edge * 0.6, backgroundColor: oldColor }]}
      />
    </View>
  )
}

function drawPicker(context: CanvasRenderingContext2D, radius: number, hue: number) {
  context.beginPath()
  context.arc(0, 0, radius, 0, 2 * Math.PI)
  // Runs the other way round, which cuts the hole out of the disc; in the same direction the fill
  // would cover the middle too.
  context.arc(0, 0, radius * (RING + 0.03), 0, 2 * Math.PI, true)
  context.fillStyle = hueGradient(context)
  context.fill()

  // The light of hue and white, each fading towards the opposite edge, adds up to every mix with black.
  const [top, left, right] = [corners.hue, corners.white, corners.black].map(({ x, y }) => ({
    x: x * radius,
    y: y * radius,
  }))
  // A linear gradient is even across its direction. Aimed at the middle of the opposite edge, it
  // reaches black along that whole edge.
  const fading = (from: Place, to: Place, color: string) => {
    const gradient = context.createLinearGradient(from.x, from.y, to.x, to.y)
    gradient.addColorStop(0, color)
    gradient.addColorStop(1, '#000000')
    return gradient
  }
  const between = (a: Place, b: Place) => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 })
  // Begins a new path, or the fills below would paint the ring again.
  context.beginPath()
  for (const corner of [top, left, right]) context.lineTo(corner.x, corner.y)
  context.closePath()
  context.fillStyle = fading(top, between(left, right), `hsl(${hue} 100% 50%)`)
  context.fill()
  // Adds the channels of both fills: halfway between red and white, half red and half white make
  // about 255, 128, 128. Painted normally, the white layer would hide the hue, as its dark end is
  // opaque black.
  context.globalCompositeOperation = 'lighter'
  context.fillStyle = fading(left, between(top, right), '#ffffff')
  context.fill()
  context.globalCompositeOperation = 'source-over'
}

const styles = StyleSheet.create({
  picker: { touchAction: 'none', cursor: 'crosshair' },
  old: {
    position: 'absolute',
    bottom: 0,
    borderWidth: 2,
    borderColor: '#C0C0C0',
    borderRadius: 8,
  },
})
