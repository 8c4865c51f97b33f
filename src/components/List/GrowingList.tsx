import { Fragment, type ReactNode } from 'react'
import { ScrollView, type StyleProp, type ViewStyle } from 'react-native'
import { useGrowth } from './useGrowth'

export interface GrowingListProps {
  count: number
  renderRow: (index: number) => ReactNode
  style?: StyleProp<ViewStyle>
}

/** Scrolls through rows of any height. However many there are, the first show at once. */
export function GrowingList({ count, renderRow, style }: GrowingListProps) {
  const { drawn, scroll } = useGrowth(count)
  return (
    <ScrollView style={style} keyboardShouldPersistTaps="handled" {...scroll}>
      {Array.from({ length: Math.min(drawn, count) }, (_, index) => (
        <Fragment key={index}>{renderRow(index)}</Fragment>
      ))}
    </ScrollView>
  )
}
