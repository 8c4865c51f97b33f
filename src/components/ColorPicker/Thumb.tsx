/*
 * Draws the round mark of a picker and makes it a slider for keyboards and screen readers. It
 * holds no state: a key becomes a step for `onStep`, and the owner answers with a new `place`.
 * Dragging isn't handled here.
 */
import { StyleSheet, View } from 'react-native'
import type { Place } from './places'

export interface ThumbProps {
  /**
   * In shares of the radius from the middle, y growing downwards.
   */
  place: Place
  radius: number
  color: string
  label: string
  /** As a whole number. */
  value: number
  most: number
  /** The arrow keys move it, rightwards and upwards by 1. */
  onStep: (right: number, up: number) => void
}

const EDGE = 30
const steps: Record<string, [number, number]> = {
  ArrowRight: [1, 0],
  ArrowLeft: [-1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
}

/** Marks the chosen place of a picker. */
export function Thumb({ place, radius, color, label, value, most, onStep }: ThumbProps) {
  // Half of `EDGE` is taken off to centre the mark: with radius 110 and `place.x` 1, `left` is 205
  // and its middle lies at 220, the picker's right edge.
  return (
    <View
      role="slider"
      tabIndex={0}
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={most}
      aria-valuenow={Math.round(value)}
      aria-valuetext={color}
      onKeyDown={(event) => {
        // Other keys, such as Tab, pass through untouched; for arrows the default is stopped, or
        // the page would scroll too.
        const step = steps[event.key]
        if (!step) return
        event.preventDefault()
        onStep(...step)
      }}
      style={[
        styles.thumb,
        {
          left: radius * (1 + place.x) - EDGE / 2,
          top: radius * (1 + place.y) - EDGE / 2,
          backgroundColor: color,
        },
      ]}
    />
  )
}

const styles = StyleSheet.create({
  thumb: {
    position: 'absolute',
    width: EDGE,
    height: EDGE,
    borderRadius: EDGE / 2,
    borderWidth: 3,
    borderColor: '#FFFFFF',
    boxShadow: '0 0 0 1px rgba(0, 0, 0, 0.5), 0 2px 6px rgba(0, 0, 0, 0.4)',
  },
})
