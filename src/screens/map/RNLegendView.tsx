import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native'
import { type LegendItem, OMap } from '@/bridge/EngineBridge'
import { breakable } from '@/components/breakable'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { type Legend, useStore } from '@/store'
import { isDarkColor } from '@/utils/dataUtil'
import { GLOBAL } from '@/utils/GLOBAL'
import { scaleSize, setSpText } from '@/utils/screen'
import { legendLabel } from './legendLabel'
import { useLegendPlace } from './useLegendPlace'

/** An item is drawn with a picture or, for a plain ground, with its colour. */
type Item = Omit<LegendItem, 'image'> & { image?: string; color?: string }

export interface RNLegendViewHandle {
  /** Asks the engine for the legend, and for each change of it. */
  getLegendData(): void
  _contentChange(items: Item[]): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    legend?: RNLegendViewHandle | null
  }
}

interface RNLegendViewProps {
  ref?: Ref<RNLegendViewHandle>
  /** The map has a button in its upper left corner. */
  isUnderButton?: boolean
}

/** The type of layers that no theme tells of. They stand last. */
const plainLayer = 4

/** What the symbols of the map mean. Nothing shows unless the legend of this kind of map module is switched on. */
export function RNLegendView(props: RNLegendViewProps) {
  const legend = useStore(({ setting }) => setting.mapLegend[GLOBAL.Type ?? ''])
  return legend?.isShow ? <Panel {...props} legend={legend} /> : null
}

function Panel({ ref, isUnderButton, legend }: RNLegendViewProps & { legend: Legend }) {
  const { place, isOverWork } = useLegendPlace(legend.legendPosition, isUnderButton)
  const [items, setItems] = useState<readonly Item[]>([])
  /** How much of it is in view, where that begins, and how much there is. */
  const [rows, setRows] = useState({ seen: 0, from: 0, all: 0 })
  const handle = useRef<RNLegendViewHandle>({
    getLegendData: () => void OMap.addLegendListener({ legendContentChange: handle.current._contentChange }),
    _contentChange: (next) => setItems(next.toSorted((a, b) => a.type - b.type)),
  })
  useImperativeHandle(ref, () => handle.current, [])
  useEffect(() => {
    handle.current.getLegendData()
    return () => void OMap.removeLegendListener()
  }, [])

  const isLonger = rows.seen + 3 < rows.all
  const { Map_Settings, Map_Label } = words()
  const { column, backgroundColor, widthPercent, heightPercent, imagePercent, fontPercent } = legend
  const picture = {
    width: (scaleSize(120) * imagePercent) / 100,
    height: (scaleSize(120) * imagePercent) / 200,
  }
  const fontSize = Math.max(11, (setSpText(40) * fontPercent) / 100)
  const isDark = isDarkColor(backgroundColor)
  const ink = isDark && styles.light
  // Below the classes of themes, layers would look like some more of them.
  const firstLayer = items.findIndex(({ type }) => type === plainLayer)
  const shown: readonly Item[] =
    firstLayer > 0 ? items.toSpliced(firstLayer, 0, { type: plainLayer, title: Map_Label.LAYER }) : items
  return (
    <View
      role="region"
      aria-label={Map_Settings.THEME_LEGEND}
      style={[
        styles.panel,
        place,
        {
          backgroundColor,
          width: scaleSize((600 * widthPercent) / 100),
          maxHeight: scaleSize((420 * heightPercent) / 100),
        },
        (isOverWork || !isLonger) && styles.through,
      ]}
    >
      <Text role="heading" numberOfLines={1} style={[styles.title, ink]}>
        {Map_Settings.THEME_LEGEND}
      </Text>
      <ScrollView
        tabIndex={0}
        onLayout={({ nativeEvent: { layout } }) => setRows((last) => ({ ...last, seen: layout.height }))}
        onContentSizeChange={(_, all) => setRows((last) => ({ ...last, all }))}
        scrollEventThrottle={100}
        onScroll={({ nativeEvent: { contentOffset } }) =>
          setRows((last) => ({ ...last, from: contentOffset.y }))
        }
        style={rows.from + rows.seen + 3 < rows.all && styles.more}
        contentContainerStyle={styles.grid}
      >
        {shown.map((item, index) => {
          const isHeading = !item.image && !item.color
          return (
            <View
              key={`${item.title}${index}`}
              style={[styles.cell, { width: isHeading ? '100%' : `${100 / column}%` }]}
            >
              {item.image ? (
                <Image
                  source={{ uri: `data:image/png;base64,${item.image}` }}
                  resizeMode="contain"
                  style={[picture, isDark && styles.paper]}
                />
              ) : (
                item.color && <View style={[picture, { backgroundColor: item.color }]} />
              )}
              <Text numberOfLines={2} style={[styles.label, { fontSize }, isHeading && styles.heading, ink]}>
                {breakable(legendLabel(item), /(?<=~)/)}
              </Text>
            </View>
          )
        })}
      </ScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    padding: 6,
    borderWidth: 2,
    borderColor: '#181818',
    borderRadius: 4,
  },
  // There is nothing to scroll, or something to touch below.
  through: { pointerEvents: 'none' },
  title: { fontSize: letters(13), fontWeight: '700', textAlign: 'center', color: '#181818' },
  // What fades out goes on below.
  more: { maskImage: 'linear-gradient(#000 calc(100% - 26px), transparent)' } as object,
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  cell: {
    minHeight: 22,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingVertical: 1,
    paddingHorizontal: 2,
  },
  label: { flex: 1, fontWeight: '500', color: '#181818', textAlign: 'left' },
  heading: { fontWeight: '700' },
  light: { color: '#FFFFFF' },
  // What is drawn in dark colours is seen on a dark ground, too.
  paper: { backgroundColor: '#FFFFFF', borderRadius: 2 },
})
