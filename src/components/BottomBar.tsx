import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { Image, type ImageSourcePropType, Pressable, StyleSheet, Text, View } from 'react-native'
import { letters } from '@/platform/letters'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { useDevice } from './useDevice'

export interface BottomBarButton {
  /** Also names the page that a tap leads to. */
  key: string
  title?: string
  /** What it does, where it has no title. */
  label?: string
  image: ImageSourcePropType
  /** Runs before the bar turns. */
  action?: () => void
}

export interface BottomBarHandle {
  /** Turns to a page; to one without buttons it doesn't. */
  goto(key: string): void
  /** What the owner's actions keep between pages. */
  getData(): Record<string, unknown>
  addData(data: Record<string, unknown>): void
}

export interface BottomBarProps {
  ref?: Ref<BottomBarHandle>
  /** Shown until the page "main" is there. */
  data?: readonly BottomBarButton[]
  /** The buttons of a page, and what runs once they show. */
  getData: (
    key: string,
    bar: BottomBarHandle,
  ) => { data: readonly BottomBarButton[]; pageAction?: (bar: BottomBarHandle) => void }
}

/** Of the buttons together. */
const widest = 640

/** A dark bar of buttons that lead to further buttons. */
export function BottomBar({ ref, data = [], getData }: BottomBarProps) {
  const [buttons, setButtons] = useState(data)
  const supplier = useRef(getData)
  supplier.current = getData
  const [bar] = useState<BottomBarHandle>(() => {
    const shared: Record<string, unknown> = {}
    const handle: BottomBarHandle = {
      goto(key) {
        const page = supplier.current(key, handle)
        if (page.data.length === 0) return
        setButtons(page.data)
        page.pageAction?.(handle)
      },
      getData: () => shared,
      addData: (added) => void Object.assign(shared, added),
    }
    return handle
  })
  useImperativeHandle(ref, () => bar, [bar])
  useEffect(() => bar.goto('main'), [bar])

  function press({ key, action }: BottomBarButton) {
    action?.()
    bar.goto(key)
  }
  const edge = Math.max(32, scaleSize(60))
  // On a wide screen the buttons stay together.
  const paddingHorizontal = Math.max(20, (useDevice().width - widest) / 2)
  return (
    <View role="toolbar" style={[styles.bar, { paddingHorizontal, minHeight: Math.max(64, scaleSize(96)) }]}>
      {buttons.map((button) => (
        <Pressable
          key={button.key}
          role="button"
          aria-label={button.title ?? button.label ?? button.key}
          onPress={() => press(button)}
          style={({ pressed }) => [styles.button, pressed && styles.held]}
        >
          <Image source={button.image} resizeMode="contain" style={{ width: edge, height: edge }} />
          {Boolean(button.title) && (
            <Text numberOfLines={2} style={styles.title}>
              {button.title}
            </Text>
          )}
        </Pressable>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingVertical: 6,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    backgroundColor: color.black,
  },
  button: { minWidth: 56, minHeight: 48, flexShrink: 1, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.5 },
  title: { fontSize: letters(14), color: color.white, textAlign: 'center' },
})
