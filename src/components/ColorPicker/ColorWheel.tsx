/*
 * Lets a finger or the arrow keys choose hue by angle and saturation by distance from the middle,
 * always at full brightness. Both ways end in `choose`, which moves the thumb and reports the
 * colour as hexadecimal text. The state is the wheel's own, so the owner only listens.
 */
import { useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { words } from '@/language'
import { colorHex, colorRgba } from '@/utils/dataUtil'
import { type Hsv, hsvOf, rgbOf } from './hsv'
import { hueGradient, PickerCanvas } from './PickerCanvas'
import { onRing, wheelColor } from './places'
import { Thumb } from './Thumb'
import { useDragPlace } from './useDragPlace'

export interface ColorWheelProps {
  radius: number
  /** Where the thumb starts. Afterwards only the finger moves it. */
  initialColor: string
  onChange: (color: string) => void
}

/** Hues around white. */
export function ColorWheel({ radius, initialColor, onChange }: ColorWheelProps) {
  // Brightness is forced to 1, so a dark red starts on the same place as a bright one. A text that
  // `colorRgba` doesn't turn into channels starts at white, in the middle. Nothing is reported
  // until the user moves.
  const [color, setColor] = useState<Hsv>(() => {
    const channels = colorRgba(initialColor)
    return typeof channels === 'string' ? { h: 0, s: 0, v: 1 } : { ...hsvOf(channels), v: 1 }
  })
  const wheel = useRef<View>(null)
  function choose(next: Hsv) {
    setColor(next)
    onChange(colorHex(rgbOf(next)))
  }
  // Hue goes round in steps of 5 degrees; adding 360 first keeps it from turning negative: 0 - 5 +
  // 360 gives 355. Saturation stops at 0 and 1 instead.
  const step = (right: number, up: number) =>
    choose({
      h: (color.h + 5 * right + 360) % 360,
      s: Math.max(0, Math.min(1, color.s + up * 0.05)),
      v: 1,
    })
  return (
    <View
      ref={wheel}
      {...useDragPlace(wheel, radius, (place) => choose(wheelColor(place)))}
      style={styles.wheel}
    >
      <PickerCanvas radius={radius} draw={drawWheel} />
      <Thumb
        place={onRing(color.h, color.s)}
        radius={radius}
        color={colorHex(rgbOf(color))}
        label={words().Map_Main_Menu.STYLE_COLOR}
        value={color.h}
        most={360}
        onStep={step}
      />
    </View>
  )
}

/**
 * Stands outside the component so that it stays the same function, and the canvas isn't redrawn at
 * every move of the thumb.
 */
function drawWheel(context: CanvasRenderingContext2D, radius: number) {
  context.beginPath()
  context.arc(0, 0, radius, 0, 2 * Math.PI)
  context.fillStyle = hueGradient(context)
  context.fill()
  // White fades from opaque in the middle to clear at the rim. The second fill reuses the same
  // circle, laying this over the hues.
  const white = context.createRadialGradient(0, 0, 0, 0, 0, radius)
  white.addColorStop(0, '#ffffff')
  white.addColorStop(1, '#ffffff00')
  context.fillStyle = white
  context.fill()
}

const styles = StyleSheet.create({ wheel: { touchAction: 'none', cursor: 'crosshair' } })
