/*
 * Draws a panel of suggested places over its parent, with a button in each row that runs the
 * action of that entry. The panel stays mounted and is moved out of sight by its own extent while
 * hidden; its owner shows and hides it through the handle, and no press in here closes it. The
 * orientation decides which edge it slides from and which of its sides is fixed.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { TextBtn } from '@/components'
import { glide } from '@/components/glide'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { words } from '@/language'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'

export interface Recommendation {
  title: string
  subTitle: string
  /** What the button of the row does. */
  action?(): unknown
}

export interface AnalystMapRecommendHandle {
  setVisible(visible: boolean): void
}

interface Props {
  ref?: Ref<AnalystMapRecommendHandle>
  data: readonly Recommendation[]
  orientation: string
}

/**
 * Worked out at each call and not once at load, so that rows and panel follow the present scale. A
 * row is never less than 64 high.
 */
const rowHeight = () => Math.max(64, scaleSize(100))

/** Places that a way could begin at, in a list that slides in over the map: from below, or from the right of one held across. */
export function AnalystMapRecommend({ ref, data, orientation }: Props) {
  // Starts hidden. While it is false the panel is also inert, so its buttons can't be reached
  // although they are mounted.
  const [isShown, setVisible] = useState(false)
  useImperativeHandle(ref, () => ({ setVisible }), [])
  const across = orientation.startsWith('LANDSCAPE')
  // Upright, there is room for three rows at least: one entry with rows of 64 still gives 192,
  // five give 320. The style caps this at the height of the parent, and the rest scrolls.
  const extent = across ? Math.max(320, scaleSize(500)) : rowHeight() * Math.max(3, data.length)
  return (
    <View
      inert={!isShown}
      style={[
        styles.panel,
        glide('transform'),
        across ? { top: 0, width: extent } : { left: 0, height: extent },
        { transform: isShown ? [] : [across ? { translateX: extent } : { translateY: extent }] },
      ]}
    >
      <ScrollView role="list">
        {data.map((item, place) => (
          <AnalystMapRecommendItem key={place} {...item} />
        ))}
      </ScrollView>
    </View>
  )
}

export const AnalystMapRecommendItem = ({ title, subTitle, action }: Recommendation) => (
  <ListRow role="listitem" style={{ minHeight: rowHeight() }}>
    <View style={styles.texts}>
      <Text numberOfLines={1} style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>
        {title}
      </Text>
      <Text numberOfLines={1} style={[styles.subTitle, { fontSize: size.fontSize.fontSizeSm }]}>
        {subTitle}
      </Text>
    </View>
    <TextBtn
      btnText={words().Analyst_Labels.SET_START_STATION}
      btnClick={() => action?.()}
      containerStyle={styles.button}
    />
  </ListRow>
)

const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    maxHeight: '100%',
    maxWidth: '100%',
    backgroundColor: look.surface,
    boxShadow: '0 0 8px rgba(0, 0, 0, 0.3)',
  },
  texts: { flex: 1, gap: 4 },
  button: { borderWidth: 1, borderColor: look.line, borderRadius: 8 },
  title: { color: look.ink, textAlign: 'left' },
  subTitle: { color: look.quiet, textAlign: 'left' },
})
