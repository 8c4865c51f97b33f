import { useEffect, useRef } from 'react'
import { View } from 'react-native'

/** The end of what is there so far: whoever sees it wants more. Each further end needs a key of its own. */
export function NearEnd({ onReach }: { onReach: () => Promise<void> }) {
  const mark = useRef<View>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: seen once, then there is another end
  useEffect(() => {
    const sight = new IntersectionObserver(([entry]) => {
      if (entry?.isIntersecting) void onReach()
    })
    sight.observe(mark.current as unknown as Element)
    return () => sight.disconnect()
  }, [])
  return <View ref={mark} style={{ height: 1 }} />
}
