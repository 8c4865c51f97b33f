/*
 * Shows pictures in a paged strip and moves on by a timer. Timer and finger both end in `current`,
 * and each change of it starts the wait anew, so a picture that was swiped to gets its full time.
 */
import { useEffect, useRef, useState } from 'react'
import { Image, type ImageSourcePropType, ScrollView } from 'react-native'
import { wantsCalm } from '@/components/glide'
import { useDevice } from '@/components/useDevice'

/** Milliseconds that a picture stays. */
const pause = 10_000

/** Pictures that follow each other, and begin again after the last one. A finger swipes from one to the next. */
export function HomeSwiper({ images = [] }: { images?: readonly ImageSourcePropType[] }) {
  const { width } = useDevice()
  const [current, setCurrent] = useState(0)
  const pictures = useRef<ScrollView>(null)

  useEffect(() => {
    // One picture alone has nowhere to go.
    if (images.length < 2) return
    const timer = setTimeout(() => {
      // Of three pictures, 2 is followed by 0.
      const next = (current + 1) % images.length
      pictures.current?.scrollTo({ x: next * width, animated: !wantsCalm() })
      setCurrent(next)
    }, pause)
    // Drops the old timer, so that no two ever run together.
    return () => clearTimeout(timer)
  }, [current, images.length, width])

  // A width of 375 gives a height of 200.
  const size = { width, height: (width * 8) / 15 }
  return (
    <ScrollView
      ref={pictures}
      horizontal
      pagingEnabled
      showsHorizontalScrollIndicator={false}
      scrollEventThrottle={100}
      onScroll={({ nativeEvent }) => setCurrent(Math.round(nativeEvent.contentOffset.x / width))}
      style={[size, { flexGrow: 0 }]}
    >
      {images.map((image, place) => (
        <Image key={place} source={image} style={size} />
      ))}
    </ScrollView>
  )
}
