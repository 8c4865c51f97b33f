import { type ComponentProps, useEffect, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import type { ArState } from '@/engine/ar/types'
import type { CameraError } from '@/platform/camera'
import { OARWeather } from '../OARWeather'
import { logFailure } from '../operations'
import { weather } from '../weather'

interface Properties extends ComponentProps<typeof View> {
  /** Told when the camera's picture is there, and why it isn't or has ended. */
  onAr?(state: ArState): void
}

/** The camera's picture with weather over it. A session that tracks the room keeps its picture to itself: this has the camera alone. */
export function OVARWeatherView({ onAr, style, ...more }: Properties) {
  const room = useRef<View>(null)
  const tell = useRef(onAr)
  tell.current = onAr

  useEffect(() => {
    let isGone = false
    let end = () => {}
    const lose = () => {
      if (!isGone) tell.current?.({ fault: 'ar_ended' })
    }
    const start = async () => {
      const effects = await weather().catch(() => undefined)
      if (isGone) return
      if (!effects) return tell.current?.({ fault: 'ar_not_here' })
      end = await effects.enter(room.current as unknown as HTMLElement, lose)
      if (isGone) return end()
      // Nothing stands on a ground here, so nobody has to say how high the lens is.
      tell.current?.({ kind: 'tracked' })
    }
    start().catch(({ code, message }: CameraError) => {
      console.warn(`The camera's picture can't come up: ${message}`)
      if (!isGone) tell.current?.({ fault: `camera_${code ?? 'busy'}` })
    })
    return () => {
      isGone = true
      end()
      OARWeather.onDestroy().catch((error) => logFailure('OVARWeatherView', error))
    }
  }, [])

  return <View {...more} ref={room} style={[styles.all, style]} />
}

const styles = StyleSheet.create({ all: { position: 'absolute', inset: 0, overflow: 'hidden' } })
