import type { ViewStyle } from 'react-native'
import { Const } from '@/constants/Const'

/** Lets these properties of a view glide to their next value. Devices set to less movement change them at once. */
export const glide = (...properties: string[]): ViewStyle => ({
  transitionProperty: properties.join(', '),
  transitionDuration: wantsCalm() ? '0ms' : `${Const.ANIMATED_DURATION}ms`,
  transitionTimingFunction: 'cubic-bezier(0.2, 0, 0, 1)',
})

export const wantsCalm = () => matchMedia('(prefers-reduced-motion: reduce)').matches
