import { type Ref, useEffect, useImperativeHandle, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { OMap, type ScaleBar } from '@/bridge/EngineBridge'
import { glide } from '@/components/glide'
import { isAcross, useDevice } from '@/components/useDevice'
import { letters } from '@/platform/letters'
import { useStore } from '@/store'
import { useToolbarHeight } from './useToolbarHeight'

export interface ScaleViewHandle {
  /** Asks the engine anew; for tools that have opened another map. */
  getInitialData(): void
  /** False: everything else around the map has gone, so the bar takes the corner. */
  showFullMap(visible: boolean, immediately?: boolean): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    scaleView?: ScaleViewHandle | null
  }
}

type Bar = Pick<ScaleBar, 'title' | 'width'>

interface ScaleViewProps {
  ref?: Ref<ScaleViewHandle>
  /** The floor of the building in view. Its floors stand in the corner, whatever else around the map has gone. */
  currentFloorID?: string
}

/** How long a length on the map is in the world. */
export function ScaleView({ ref, currentFloorID }: ScaleViewProps) {
  const across = isAcross(useDevice())
  const isShown = useStore(({ setting }) => setting.mapScaleView && !setting.mapNavigation.isShow)
  const toolbar = useToolbarHeight()
  const [bar, setBar] = useState<Bar>()
  const [place, setPlace] = useState({ isInCorner: false, immediately: false })
  useImperativeHandle(
    ref,
    () => ({
      getInitialData: () => read(setBar),
      showFullMap: (visible, immediately = false) => setPlace({ isInCorner: !visible, immediately }),
    }),
    [],
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: a bar that comes back may be out of date
  useEffect(() => {
    read(setBar)
    const subscription = OMap.addScaleChangeDelegate({ scaleViewChange: setBar })
    return () => subscription?.remove()
  }, [isShown])

  if (!isShown || !bar?.title) return null
  const { isInCorner, immediately } = place
  return (
    <View
      style={[
        styles.place,
        !immediately && glide('left', 'bottom'),
        // Whoever measures or draws wants to see it, too.
        isInCorner
          ? { left: currentFloorID ? besideCorner : 16, bottom: 16 + (across ? 0 : toolbar) }
          : { left: besideCorner, bottom: across ? 16 : 80 },
      ]}
    >
      <Text style={styles.title}>{bar.title}</Text>
      <View style={[styles.bar, { width: bar.width }]} />
    </View>
  )
}

/** Right of the zoom buttons, and of the floors that stand in their place. */
const besideCorner = 84

function read(show: (bar: Bar) => void): void {
  // Without a map there is nothing to measure.
  OMap.getScaleData().then(show, () => {})
}

const glow = '0 0 2px #FFFFFF, 0 0 2px #FFFFFF, 0 0 4px #FFFFFF, 0 0 6px #FFFFFF'

const styles = StyleSheet.create({
  place: { position: 'absolute', minHeight: 28, justifyContent: 'flex-end', pointerEvents: 'none' },
  title: { fontSize: letters(14), fontWeight: '700', color: '#181818', textShadow: glow },
  bar: {
    height: 7,
    borderWidth: 2.5,
    borderTopWidth: 0,
    borderColor: '#181818',
    boxShadow: '0 0 0 1.5px rgba(255, 255, 255, 0.9)',
  },
})
