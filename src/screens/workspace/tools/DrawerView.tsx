/*
 * Shows its children in a panel whose height follows a drag on the handle and settles at a resting
 * height when the drag ends. Each change of height goes through one function, which also tells the
 * listener. A hideable panel that settles at 0 is replaced by a small button, which brings it back
 * at its first height. The ref lets the owner show or hide the panel and read its heights.
 */
import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { PanResponderView } from '@/components'
import { look } from '@/components/look'
import { scaleSize } from '@/utils/screen'
import { restingHeight } from './restingHeight'

export interface DrawerViewHandle {
  setDialogVisible(isVisible: boolean): void
  getDrawerHeight(): number
  getChildrenHeight(): number
}

interface Props {
  ref?: Ref<DrawerViewHandle>
  /** Heights at which it comes to rest, the handle included. */
  thresholds?: readonly number[]
  hiddenAble?: boolean
  heightChangeListener?(heights: { drawerHeight: number; childrenHeight: number }): void
  title?: string
  children?: ReactNode
}

const handleHeight = scaleSize(40)

/** A panel at the lower edge, as high as it was drawn. */
export function DrawerView({ ref, thresholds = [], hiddenAble = true, ...props }: Props) {
  const first = thresholds[0] ?? scaleSize(300)
  const [height, setHeight] = useState(first)
  const [isVisible, setVisible] = useState(true)
  // The height at which the last drag ended. It stays fixed during a drag, since dy is subtracted
  // from it on each move; subtracting from the current height would count the same distance
  // repeatedly.
  const resting = useRef(first)
  function change(next: number) {
    setHeight(next)
    props.heightChangeListener?.({ drawerHeight: next, childrenHeight: next - handleHeight })
  }
  useImperativeHandle(ref, () => ({
    setDialogVisible: setVisible,
    getDrawerHeight: () => height,
    getChildrenHeight: () => height - handleHeight,
  }))

  // With hiddenAble false the panel stays on screen even after setDialogVisible(false).
  if (!isVisible && hiddenAble)
    return (
      <Pressable
        role="button"
        aria-label={props.title}
        onPress={() => {
          setVisible(true)
          // Hiding by drag leaves 0 here, so without this reset the next drag would start from 0
          // instead of the height shown.
          resting.current = first
          change(first)
        }}
        style={styles.show}
      />
    )
  // Upward movement has a negative dy: from 300, a dy of -50 gives 350, and a dy of 400 stops at
  // 0.
  const drag = (_: unknown, { dy }: { dy: number }) => change(Math.max(0, resting.current - dy))
  const end = (_: unknown, { dy }: { dy: number }) => {
    resting.current = restingHeight(Math.max(0, resting.current - dy), thresholds)
    change(resting.current)
    // The listener has already been told of height 0 by change() when the panel disappears.
    if (hiddenAble && resting.current === 0) setVisible(false)
  }
  return (
    <View style={[styles.drawer, { height }]}>
      <View style={styles.handle}>
        <PanResponderView onHandleMove={drag} onHandleMoveEnd={end}>
          <View style={styles.grip} />
        </PanResponderView>
      </View>
      {props.children}
    </View>
  )
}

const styles = StyleSheet.create({
  drawer: {
    position: 'absolute',
    insetInline: 0,
    bottom: 0,
    zIndex: 101,
    overflow: 'hidden',
    backgroundColor: look.surface,
  },
  handle: { height: handleHeight, alignItems: 'center', justifyContent: 'center' },
  grip: { width: 40, height: 5, borderRadius: 3, backgroundColor: look.line },
  show: {
    position: 'absolute',
    insetInlineStart: 20,
    bottom: 30,
    width: 48,
    height: 48,
    borderWidth: 1,
    borderColor: look.line,
    borderRadius: 8,
    backgroundColor: look.surface,
  },
})
