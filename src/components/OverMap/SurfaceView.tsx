import { type Ref, useImperativeHandle, useMemo, useState } from 'react'
import { PanResponder, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { orientation as device } from '@/platform/orientation'
import { color } from '@/styles'
import { keepFromFlinging } from './keepFromFlinging'
import { draggedCircle, rectangleCorners, type ScreenPoint } from './shapes'

export const ShapeType = { RECTANGLE: 'RECTANGLE', CIRCLE: 'CIRCLE' } as const
export type ShapeType = keyof typeof ShapeType

export interface SurfaceViewHandle {
  /** Toggles without a flag. While the surface shows, the screen doesn't turn. */
  show(visible?: boolean): void
  /**
   * Points of the screen: the corners of the rectangle in the order of the drag, or start and end of the circle's drag.
   * All are 0 before the first drag.
   */
  getResult(): ScreenPoint[]
}

export interface SurfaceViewProps {
  ref?: Ref<SurfaceViewHandle>
  type?: ShapeType
  /** How the device is held, such as "LANDSCAPE-LEFT". */
  orientation?: string
  style?: StyleProp<ViewStyle>
}

const zero: ScreenPoint = { x: 0, y: 0 }
const nowhere = { start: zero, end: zero, corner: zero }

/** Lies over the map and lets a finger draw one shape. */
export function SurfaceView({ ref, type = 'RECTANGLE', orientation = '', style }: SurfaceViewProps) {
  const [isShown, setShown] = useState(false)
  const [{ start, end, corner }, setDrag] = useState(nowhere)

  useImperativeHandle(ref, () => ({
    show(visible = !isShown) {
      setShown(visible)
      // A scene has no map to ask.
      OMap.setDynamicviewsetVisible(visible).catch(() => undefined)
      if (visible) {
        device.lock(orientation.startsWith('LANDSCAPE') ? 'LANDSCAPE' : 'PORTRAIT')
        return
      }
      setDrag(nowhere)
      device.unlock()
    },
    getResult: () => (type === 'CIRCLE' ? [start, end] : rectangleCorners(start, end)),
  }))

  const { panHandlers } = useMemo(() => {
    const follow = (x: number, y: number) => setDrag((last) => ({ ...last, end: { x, y } }))
    return PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onMoveShouldSetPanResponder: () => true,
      onPanResponderGrant({ nativeEvent }, { x0: x, y0: y }) {
        const corner = { x: x - nativeEvent.locationX, y: y - nativeEvent.locationY }
        setDrag({ start: { x, y }, end: { x, y }, corner })
      },
      onPanResponderMove: (_, { moveX, moveY }) => follow(moveX, moveY),
    })
  }, [])

  if (!isShown) return null
  const circle = draggedCircle(start, end)
  return (
    <View ref={keepFromFlinging} style={[styles.surface, style]} {...panHandlers}>
      <svg style={{ width: '100%', height: '100%', pointerEvents: 'none' }}>
        <g
          transform={`translate(${-corner.x} ${-corner.y})`}
          fill="none"
          stroke={color.accent}
          strokeWidth={5}
        >
          {type === 'CIRCLE' ? (
            <circle cx={circle.x} cy={circle.y} r={circle.radius} />
          ) : (
            <rect
              x={Math.min(start.x, end.x)}
              y={Math.min(start.y, end.y)}
              width={Math.abs(end.x - start.x)}
              height={Math.abs(end.y - start.y)}
            />
          )}
        </g>
      </svg>
    </View>
  )
}

const styles = StyleSheet.create({
  surface: { position: 'absolute', inset: 0, touchAction: 'none', cursor: 'crosshair' },
})
