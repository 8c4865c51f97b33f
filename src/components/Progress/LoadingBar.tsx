import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { color } from '@/styles'
import { useDevice } from '../useDevice'

const step = 150

/** A page that loads doesn't tell how far it is: the bar grows ever more slowly and stops short of the end. */
function nextWidth(width: number, whole: number): number {
  if (width < whole - 250) return width * 1.01
  return Math.min(width + 1, whole - 50)
}

export function LoadingBar() {
  const { width: whole } = useDevice()
  const [width, setWidth] = useState(0.4 * whole)
  useEffect(() => {
    const timer = setInterval(() => setWidth((now) => nextWidth(now, whole)), step)
    return () => clearInterval(timer)
  }, [whole])
  return <View role="progressbar" style={[styles.bar, { width }]} />
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    top: 0,
    left: 0,
    height: 2,
    borderTopRightRadius: 1,
    borderBottomRightRadius: 1,
    backgroundColor: color.switch,
    transitionProperty: 'width',
    transitionDuration: `${step}ms`,
    transitionTimingFunction: 'linear',
  },
})
