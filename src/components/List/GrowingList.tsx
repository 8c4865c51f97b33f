import { Fragment, type ReactNode, useState } from 'react'
import { type NativeScrollEvent, ScrollView, type StyleProp, type ViewStyle } from 'react-native'

export interface GrowingListProps {
  count: number
  renderRow: (index: number) => ReactNode
  style?: StyleProp<ViewStyle>
}

const PORTION = 60

const isNearEnd = ({ contentOffset, layoutMeasurement, contentSize }: NativeScrollEvent) =>
  contentOffset.y + 3 * layoutMeasurement.height > contentSize.height

/** Scrolls through rows of any height. However many there are, the first show at once; others join on the way to them. */
export function GrowingList({ count, renderRow, style }: GrowingListProps) {
  const [drawn, setDrawn] = useState(PORTION)
  return (
    <ScrollView
      style={style}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={1}
      onScroll={({ nativeEvent }) => {
        if (drawn < count && isNearEnd(nativeEvent)) setDrawn(drawn + PORTION)
      }}
    >
      {Array.from({ length: Math.min(drawn, count) }, (_, index) => (
        <Fragment key={index}>{renderRow(index)}</Fragment>
      ))}
    </ScrollView>
  )
}
