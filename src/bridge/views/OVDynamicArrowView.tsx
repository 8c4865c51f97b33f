/*
 * Lays a centred arrow over its parent without taking touches from what lies below. The arrow is
 * rendered hidden, and its element is handed to pointAhead with the stage once both have loaded.
 * What pointAhead returns is kept and called on unmounting.
 */
import { type ComponentProps, useEffect, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { arStage } from '../ar'

/** An arrow over the camera's picture for whoever is led along a way and looks elsewhere. */
export function OVDynamicArrowView(props: ComponentProps<typeof View>) {
  const arrow = useRef<HTMLDivElement>(null)

  useEffect(() => {
    let isGone = false
    // Does nothing until pointAhead has started, so the cleanup can call it at any moment.
    let end = () => {}
    const start = async () => {
      const [stage, { pointAhead }] = await Promise.all([
        arStage(),
        import('@/engine/ar/guidance/pointAhead'),
      ])
      // The view may have gone while the two were loading. Starting then would leave something
      // running that no cleanup ends.
      if (!isGone && arrow.current) end = pointAhead(stage, arrow.current)
    }
    start().catch((error: Error) => console.warn(`No arrow points ahead: ${error.message}`))
    return () => {
      isGone = true
      end()
    }
  }, [])

  return (
    <View {...props} style={styles.layer}>
      <div ref={arrow} style={{ visibility: 'hidden', width: 112, height: 112 }}>
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path
            d="M12 2 21 20 12 16 3 20Z"
            fill="#1F6FEB"
            stroke="#FFFFFF"
            strokeWidth="1.2"
            strokeLinejoin="round"
          />
        </svg>
      </div>
    </View>
  )
}

const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    width: '100%',
    height: '100%',
    zIndex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'transparent',
    pointerEvents: 'none',
  },
})
