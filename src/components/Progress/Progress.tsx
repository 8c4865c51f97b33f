/*
 * Draws two bars over each other, whose values the owner changes by assigning to the handle
 * instead of passing new properties. An assignment goes through a setter that checks it, stores it
 * in a ref and then in state, so only this component has to draw again. CSS transitions on the
 * width do the animation.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { type DimensionValue, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { wantsCalm } from '../glide'

/** Set them at any time: the bar moves to each new value. Both are shares of its width; below 0 nothing happens. */
export interface ProgressHandle {
  /**
   * Reads back what was last accepted, which may be above 1: 1.2 is kept, drawn as 120% and cut
   * off by the bar, and reported as 100 to screen readers.
   */
  progress: number
  buffer: number
}

export interface ProgressProps {
  ref?: Ref<ProgressHandle>
  /** The first values; later ones are set on the handle. */
  progress?: number
  buffer?: number
  progressColor?: string
  bufferColor?: string
  /** In ms. With 0 each value shows at once. */
  progressAniDuration?: number
  bufferAniDuration?: number
  height?: DimensionValue
  style?: StyleProp<ViewStyle>
  'aria-label'?: string
}

export function Progress(props: ProgressProps) {
  const { progressColor = color.accent, bufferColor = 'rgba(255, 0, 0, 0.7)', height } = props
  const { progressAniDuration = 300, bufferAniDuration = 300 } = props
  // Counts at the first render only. Later changes of `progress` and `buffer` among the properties
  // have no effect.
  const first = { progress: Math.max(0, props.progress ?? 0), buffer: Math.max(0, props.buffer ?? 0) }
  const [shown, setShown] = useState(first)
  // Holds the same values as the state but changes at once, so a getter is right directly after an
  // assignment, and setting `progress` and then `buffer` before the next render loses neither.
  const values = useRef(first)

  useImperativeHandle(props.ref, () => {
    const set = (name: keyof ProgressHandle, value: number) => {
      // Written as a negated comparison so that NaN is refused along with negative numbers. An
      // equal value is dropped to spare a render.
      if (!(value >= 0) || value === values.current[name]) return
      values.current = { ...values.current, [name]: value }
      setShown(values.current)
    }
    return {
      get progress() {
        return values.current.progress
      },
      set progress(value) {
        set('progress', value)
      },
      get buffer() {
        return values.current.buffer
      },
      set buffer(value) {
        set('buffer', value)
      },
    }
  }, [])

  // A share of 0.25 becomes a width of 25%. A `height` that isn't a number, such as '50%', applies
  // to the fills alone, while the bar around them keeps its default.
  const fill = (share: number, backgroundColor: string, duration: number, easing: string) => (
    <View
      style={[
        styles.fill,
        {
          height: height ?? '100%',
          width: `${share * 100}%`,
          backgroundColor,
          transitionProperty: 'width',
          transitionDuration: `${wantsCalm() ? 0 : duration}ms`,
          transitionTimingFunction: easing,
        },
      ]}
    />
  )
  return (
    <View
      role="progressbar"
      aria-label={props['aria-label']}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(Math.min(1, shown.progress) * 100)}
      style={[styles.bar, { height: typeof height === 'number' ? height : scaleSize(8) }, props.style]}
    >
      {fill(shown.progress, progressColor, progressAniDuration, 'linear')}
      {fill(shown.buffer, bufferColor, bufferAniDuration, 'ease-in-out')}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: { width: '100%', overflow: 'hidden' },
  fill: { position: 'absolute', left: 0, top: 0 },
})
