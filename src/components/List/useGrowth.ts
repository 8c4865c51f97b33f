import { useState } from 'react'
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native'

const portion = 60

/**
 * For a list of any length whose rows are of any height: `drawn` of its `count` rows show at once, others join on the way to
 * them, be it by finger, keyboard or screen reader. Its ScrollView takes `scroll`.
 */
export function useGrowth(count: number) {
  const [drawn, setDrawn] = useState(portion)
  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, layoutMeasurement, contentSize } = nativeEvent
    const isNearEnd = contentOffset.y + 3 * layoutMeasurement.height > contentSize.height
    if (drawn < count && isNearEnd) setDrawn(drawn + portion)
  }
  return { drawn, scroll: { onScroll, scrollEventThrottle: 1 } }
}
