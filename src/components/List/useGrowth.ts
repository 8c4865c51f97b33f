import { useRef, useState } from 'react'
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native'

const portion = 20

/**
 * For a list of any length whose rows are of any height: `drawn` of its `count` rows show at once, others join on the way to
 * them, be it by finger, keyboard or screen reader. Its ScrollView takes `scroll`.
 */
export function useGrowth(count: number) {
  const [drawn, setDrawn] = useState(portion)
  const measured = useRef({ top: 0, room: 0, content: 0 })
  /** Also asked when nobody scrolls: on a tall screen a portion may leave nothing to scroll. */
  function grow(change: Partial<typeof measured.current>) {
    const { top, room, content } = Object.assign(measured.current, change)
    if (drawn < count && content > 0 && top + 3 * room > content) setDrawn(drawn + portion)
  }
  return {
    drawn,
    scroll: {
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => grow({ room: nativeEvent.layout.height }),
      onContentSizeChange: (_: number, content: number) => grow({ content }),
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
        grow({
          top: nativeEvent.contentOffset.y,
          room: nativeEvent.layoutMeasurement.height,
          content: nativeEvent.contentSize.height,
        }),
      scrollEventThrottle: 1,
    },
  }
}
