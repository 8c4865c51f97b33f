import { type ReactNode, useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react'
import { createPortal } from 'react-dom'
import { Animated, StyleSheet, Text, View } from 'react-native'
import { covered } from '@/components/covered'
import { size, zIndexLevel } from '@/styles'
import { type Message, shown } from '@/utils/toast'
import {
  clearOfQuestion,
  clearOfSubjects,
  newestInSight,
  questionInSight,
  subjectsInSight,
} from './clearOfSubjects'
import { untilScrolled } from './untilScrolled'

/**
 * Shows the messages of `Toast`; the root component holds one. It hangs beside the application's own tree, because
 * every view there keeps its children below the dialogs. It stays when it is empty: screen readers only tell what
 * changes in a place that they know.
 */
export function ToastHost() {
  const messages = useSyncExternalStore(shown.subscribe, shown.now)
  const places = [...new Set(messages.map(({ position }) => position))]
  return createPortal(
    <View role="status" aria-live="polite" style={styles.host}>
      {places.map((position) => (
        <Place key={position} position={position}>
          {messages
            .filter((message) => message.position === position)
            .map((message) => (
              <Bubble key={message.id} message={message} />
            ))}
        </Place>
      ))}
    </View>,
    document.body,
  )
}

function Place({ position, children }: { position: number; children: ReactNode }) {
  const view = useRef<View>(null)
  const [top, setTop] = useState(position)
  // Measured whenever messages come or go, and again for what comes meanwhile: another field, or the page that they lead to.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the messages are the children
  useLayoutEffect(() => {
    if (position <= 0) return
    const { offsetHeight, parentElement } = view.current as unknown as HTMLElement
    const giveWay = () => {
      const screen = parentElement!.getBoundingClientRect()
      const start = screen.top + clearOfSubjects(position, offsetHeight, subjectsInSight(), innerHeight)
      const free = clearOfQuestion(start, offsetHeight, questionInSight(), screen)
      setTop(newestInSight(free, offsetHeight, screen) - screen.top)
    }
    return untilScrolled(giveWay)
  }, [position, children])
  const edge = position < 0 ? { bottom: -position } : styles.middle
  return (
    <View ref={view} style={[styles.place, position > 0 ? { top } : edge]}>
      {children}
    </View>
  )
}

const wantsCalm = () => matchMedia('(prefers-reduced-motion: reduce)').matches

function Bubble({ message }: { message: Message }) {
  const isMoving = message.animation && !wantsCalm()
  const [presence] = useState(() => new Animated.Value(isMoving ? 0 : 1))
  useEffect(() => {
    if (isMoving) Animated.timing(presence, { toValue: 1, duration: 180, useNativeDriver: false }).start()
  }, [presence, isMoving])
  const rise = presence.interpolate({ inputRange: [0, 1], outputRange: [8, 0] })
  return (
    <Animated.View
      style={[
        styles.bubble,
        message.shadow && styles.shadow,
        { opacity: presence, transform: [{ translateY: rise }] },
      ]}
    >
      <Text numberOfLines={16} style={[styles.text, { fontSize: Math.max(15, size.fontSize.fontSizeMd) }]}>
        {message.text}
      </Text>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  host: { position: 'fixed', ...covered, zIndex: zIndexLevel.SYSTEM, pointerEvents: 'none' },
  place: {
    position: 'absolute',
    left: 16,
    right: 16,
    maxWidth: 480,
    marginHorizontal: 'auto',
    alignItems: 'center',
    gap: 8,
  },
  middle: { top: 0, bottom: 0, justifyContent: 'center' },
  bubble: {
    // Long names of layers and files break there.
    maxWidth: '100%',
    paddingVertical: 10,
    paddingHorizontal: 18,
    borderRadius: 10,
    backgroundColor: 'rgba(24, 24, 24, 0.94)',
  },
  shadow: { boxShadow: '0 4px 16px rgba(0, 0, 0, 0.3)' },
  text: { color: '#FFFFFF', textAlign: 'center', whiteSpace: 'pre-wrap' },
})
