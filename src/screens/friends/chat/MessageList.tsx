import {
  type CSSProperties,
  memo,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { Image, Pressable, StyleSheet, View } from 'react-native'
import { picture } from '@/assets/picture'
import { TextBtn } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { earlier, followed, later, type MessageWindow, newest } from './messageWindow'

export interface MessageListHandle {
  /** Shows the end, and stays there. */
  showNewest(): void
}

export interface MessageListProps<Message> {
  ref?: Ref<MessageListHandle>
  /** The oldest first. One that changes is another object. */
  messages: readonly Message[]
  /** The same function as long as it draws the same. */
  renderMessage: (message: Message, before?: Message, after?: Message) => ReactNode
  'aria-label'?: string
}

/** So near the end, in layout units, somebody reads the newest messages. */
const NEAR = 48

/** A conversation of any length, open at its end. Only a part of it is drawn; the rest joins on the way there. */
export function MessageList<Message>({ ref, messages, renderMessage, ...props }: MessageListProps<Message>) {
  const scroller = useRef<HTMLDivElement>(null)
  const rows = useRef<HTMLDivElement>(null)
  const isAtEnd = useRef(true)
  /** What must not move on the screen while others join or leave. */
  const held = useRef<{ row: Element; top: number }>(undefined)
  const [isAway, setAway] = useState(false)
  const count = messages.length
  const [drawn, setDrawn] = useState({ count, window: newest(count) })
  if (drawn.count !== count)
    setDrawn({ count, window: followed(drawn.window, drawn.count, count, isAtEnd.current) })
  const { first, last } = drawn.window

  function showNewest() {
    isAtEnd.current = true
    setAway(false)
    setDrawn({ count, window: newest(count) })
    stayAtEnd()
  }
  function stayAtEnd() {
    const list = scroller.current
    if (list && isAtEnd.current) list.scrollTop = list.scrollHeight
  }
  useImperativeHandle(ref, () => ({ showNewest }))

  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of what is drawn moves the rows
  useLayoutEffect(() => {
    const { row, top } = held.current ?? {}
    held.current = undefined
    if (row?.isConnected && scroller.current)
      scroller.current.scrollTop += row.getBoundingClientRect().top - (top ?? 0)
    else stayAtEnd()
  }, [first, last, messages])
  // A keyboard that slides in, a turned device or a picture that has come leaves the newest message in sight.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it reads nothing that changes
  useEffect(() => {
    const observer = new ResizeObserver(stayAtEnd)
    for (const element of [scroller.current, rows.current]) if (element) observer.observe(element)
    return () => observer.disconnect()
  }, [])

  function move(change: (window: MessageWindow, count: number) => MessageWindow) {
    const list = scroller.current?.getBoundingClientRect()
    const row = [...(rows.current?.children ?? [])].find(
      (each) => each.getBoundingClientRect().bottom > (list?.top ?? 0),
    )
    if (row) held.current = { row, top: row.getBoundingClientRect().top }
    setDrawn({ count, window: change(drawn.window, count) })
  }
  function follow() {
    const { scrollTop, scrollHeight, clientHeight } = scroller.current!
    const below = scrollHeight - clientHeight - scrollTop
    isAtEnd.current = last === count && below < NEAR
    setAway(last < count || below > clientHeight)
    if (scrollTop < clientHeight && first > 0) move(earlier)
    else if (below < clientHeight && last < count) move(later)
  }

  return (
    <View style={styles.frame}>
      <div ref={scroller} role="log" aria-live="off" tabIndex={0} onScroll={follow} style={list} {...props}>
        {first > 0 && <TextBtn btnText={words().Friends.LOAD_EARLIER} btnClick={() => move(earlier)} />}
        <div ref={rows} style={column}>
          {messages.slice(first, last).map((message, place) => (
            <Slot
              key={first + place}
              message={message}
              before={messages[first + place - 1]}
              after={messages[first + place + 1]}
              render={renderMessage as SlotProps['render']}
            />
          ))}
        </div>
      </div>
      {isAway && (
        <Pressable
          role="button"
          aria-label={words().Application.NEWEST_MESSAGES}
          onPress={showNewest}
          style={({ pressed }) => [styles.down, pressed && styles.held]}
        >
          <Image source={picture('chevron-down blue')} style={styles.arrow} />
        </Pressable>
      )}
    </View>
  )
}

interface SlotProps {
  message: unknown
  before: unknown
  after: unknown
  render: (message: unknown, before: unknown, after: unknown) => ReactNode
}

const Slot = memo(({ message, before, after, render }: SlotProps) => (
  <div>{render(message, before, after)}</div>
))

const list: CSSProperties = {
  position: 'absolute',
  inset: 0,
  display: 'flex',
  flexDirection: 'column',
  overflowX: 'hidden',
  overflowY: 'auto',
  overscrollBehavior: 'contain',
  // The rows are held in their place here, since not every browser does it.
  overflowAnchor: 'none',
  outlineOffset: -3,
}

const column: CSSProperties = {
  boxSizing: 'border-box',
  width: '100%',
  maxWidth: 960,
  margin: 'auto auto 0',
  paddingBottom: 10,
}

const styles = StyleSheet.create({
  frame: { flex: 1, overflow: 'hidden' },
  down: {
    position: 'absolute',
    right: 14,
    bottom: 12,
    width: 48,
    height: 48,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: look.line,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: look.surface,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.25)',
  },
  held: { backgroundColor: look.held },
  arrow: { width: 28, height: 28 },
})
