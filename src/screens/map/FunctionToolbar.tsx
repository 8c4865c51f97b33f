import { type Ref, useEffect, useImperativeHandle, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { MTBtn } from '@/components'
import { glide } from '@/components/glide'
import { isAcross, useDevice } from '@/components/useDevice'
import { setMap2Dto3D, setOpenOnlineMap, store } from '@/store'
import { size } from '@/styles'
import { screen } from '@/utils/screen'
import { float } from './float'
import { barWidth } from './MapToolbar'
import { type MapFunction, useMapModule } from './mapModule'

export interface FunctionToolbarHandle {
  setVisible(visible: boolean, immediately?: boolean): void
  /** Said before a new map begins: it has no indoor floors. */
  isMapIndoorNavigation(): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    FUNCTIONTOOLBAR?: FunctionToolbarHandle | null
  }
}

/** The functions of a map module, one large button each: a column when the device is upright, else a row. */
export function FunctionToolbar({ ref, type }: { ref?: Ref<FunctionToolbarHandle>; type: string }) {
  const device = useDevice()
  const across = isAcross(device)
  const functions = useFunctions(type)
  const [{ visible, immediately }, setShown] = useState({ visible: true, immediately: false })
  useImperativeHandle(
    ref,
    () => ({
      setVisible: (next, immediately = false) => setShown({ visible: next, immediately }),
      isMapIndoorNavigation() {
        void store.dispatch(setMap2Dto3D(false))
        void store.dispatch(setOpenOnlineMap(false))
      },
    }),
    [],
  )

  if (functions.length === 0) return null
  const free = device.width - barWidth()
  const left = free - functions.length * buttonWidth > 2 * besideRow ? 0 : besideRow
  const away = across ? { translateY: 160 } : { translateX: 160 }
  return (
    <View
      inert={!visible}
      style={[
        styles.place,
        across
          ? [styles.atBottom, { left, right: barWidth() }]
          : { right: 12, top: screen.getHeaderHeight(device.orientation) + 16 },
        !immediately && glide('transform'),
        { transform: visible ? [] : [away] },
      ]}
    >
      <ScrollView
        role="toolbar"
        horizontal={across}
        showsHorizontalScrollIndicator={false}
        showsVerticalScrollIndicator={false}
        style={[float.card, styles.bar, across ? styles.row : styles.column]}
      >
        {functions.map((each) => (
          <MTBtn
            key={each.title}
            title={each.title}
            image={each.image}
            onPress={() => void each.action()}
            style={styles.button}
            imageStyle={styles.icon}
            textStyle={[styles.title, { fontSize: size.fontSize.fontSizeXs }]}
          />
        ))}
      </ScrollView>
    </View>
  )
}

/** Fetched once: a map keeps the buttons that it was opened with. */
function useFunctions(type: string): readonly MapFunction[] {
  const factories = useMapModule(type)?.functionModules
  const [functions, setFunctions] = useState<readonly MapFunction[]>([])
  useEffect(() => {
    if (!factories) return
    Promise.all(factories.map((make) => make())).then(setFunctions, (error) =>
      console.error(`The functions of the map can't be fetched: ${error}`),
    )
  }, [factories])
  return functions
}

const buttonWidth = 72
/** What the zoom buttons and the scale bar take to the left of a row. */
const besideRow = 160
/** Five and a half buttons: the half one says that there are more. */
const room = 5.5 * 68

const styles = StyleSheet.create({
  place: { position: 'absolute', pointerEvents: 'box-none' },
  atBottom: { bottom: 12, alignItems: 'center', paddingHorizontal: 12 },
  bar: { flexGrow: 0, scrollbarWidth: 'none' },
  column: { width: buttonWidth, maxHeight: room },
  row: { maxWidth: '100%' },
  button: { width: buttonWidth, height: 68, paddingHorizontal: 4 },
  icon: { width: 30, height: 30 },
  title: { lineHeight: 16 },
})
