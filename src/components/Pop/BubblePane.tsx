import { type Ref, useImperativeHandle, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { zIndexLevel } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { Bubble, type BubbleRecord } from './Bubble'

export interface BubblePlace {
  top?: number
  bottom?: number
  left?: number
  right?: number
}

export interface BubblePaneHandle {
  /** One without a title changes nothing. A place stands for all edges: those that it lacks are free. */
  addBubble(bubble: BubbleRecord, place?: BubblePlace): void
  /** The place stays. */
  clear(): void
  /** Also returns to the usual place. */
  reset(): void
}

export interface BubblePaneProps {
  ref?: Ref<BubblePaneHandle>
  /** The oldest make room for what comes after so many. */
  maxSize?: number
}

const usualPlace = (): BubblePlace => ({ left: 20, top: scaleSize(108) })

/** Messages over the map that stay until they are tapped away. */
export function BubblePane({ ref, maxSize = 3 }: BubblePaneProps) {
  const [{ bubbles, place }, setShown] = useState<{ bubbles: readonly BubbleRecord[]; place?: BubblePlace }>({
    bubbles: [],
  })
  useImperativeHandle(
    ref,
    () => ({
      addBubble(bubble, next) {
        if (!bubble.title) return
        setShown((last) => ({
          bubbles: [...last.bubbles, bubble].slice(-maxSize),
          place: next ?? last.place,
        }))
      },
      clear: () => setShown((last) => ({ ...last, bubbles: [] })),
      reset: () => setShown({ bubbles: [] }),
    }),
    [maxSize],
  )
  const remove = (index: number) =>
    setShown((last) => ({ ...last, bubbles: last.bubbles.filter((_, other) => other !== index) }))
  return (
    <View role="status" aria-live="polite" style={[styles.pane, place ?? usualPlace()]}>
      {bubbles.map((bubble, index) => (
        <Bubble key={index} {...bubble} onPress={() => remove(index)} />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  pane: {
    position: 'absolute',
    zIndex: zIndexLevel.THREE,
    maxWidth: '90%',
    gap: 8,
    alignItems: 'flex-start',
    pointerEvents: 'box-none',
  },
})
