import { type ComponentProps, useEffect, useRef } from 'react'
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import type { ArError, ArOptions, ArSession, ArState } from '@/engine/ar/types'
import { arStage } from '../ar'

export interface ArViewProps extends ComponentProps<typeof View>, Pick<ArOptions, 'eye' | 'walking'> {
  /** Told when the session is there, and why it isn't or has ended. To begin anew, give the view another key. */
  onAr?(state: ArState): void
  /** In place of filling its parent. */
  customStyle?: StyleProp<ViewStyle>
}

/** The camera's picture with what stands in it. While it shows, the services find its session on the stage. */
export function ArView({ onAr, eye, walking, customStyle, style: _style, ...more }: ArViewProps) {
  const room = useRef<View>(null)
  const first = useRef({ eye, walking })
  const tell = useRef(onAr)
  tell.current = onAr

  useEffect(() => {
    let isGone = false
    let session: ArSession | undefined
    const start = async () => {
      const parts = await Promise.all([arStage(), import('@/engine/ar/startAr')]).catch(() => undefined)
      if (isGone) return
      if (!parts) return tell.current?.({ fault: 'ar_not_here' })
      const [stage, { startAr }] = parts
      const onEnd = (state: ArState) => {
        // One that ends before it has begun rejects.
        if (!session) return
        if (stage.session === session) stage.set(null)
        if (state.fault) tell.current?.(state)
      }
      session = await startAr(room.current as unknown as HTMLElement, { ...first.current, onEnd })
      if (isGone) return session.end()
      stage.set(session)
      tell.current?.({ kind: session.kind, hasCompass: session.hasCompass() })
    }
    start().catch((error: ArError) => {
      console.warn(`The camera's picture can't come up: ${error.message}`)
      if (!isGone) tell.current?.({ fault: error.code ?? 'camera_busy' })
    })
    return () => {
      isGone = true
      session?.end()
    }
  }, [])

  useEffect(() => {
    if (eye !== undefined) void arStage().then(({ session }) => session?.raise(eye))
  }, [eye])

  return <View {...more} ref={room} style={customStyle ?? styles.all} />
}

const styles = StyleSheet.create({
  all: { position: 'absolute', inset: 0, overflow: 'hidden' },
})
