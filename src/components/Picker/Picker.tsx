/*
 * Lets the user pick an item from one wheel and, when the first item has children, a child from a
 * second wheel beside it. Both wheels write into the ref `choice`, which is read on confirm. A new
 * item in the first wheel swaps the rows of the second and sends it back to its top.
 */
import { type Ref, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import { FingerMenu, type FingerMenuHandle, type WheelItem } from './FingerMenu'
import { PickerFrame } from './PickerFrame'
import { type PickerHandle, useVisibleFlag } from './useVisibleFlag'

export interface ParentItem extends WheelItem {
  children?: readonly WheelItem[]
}
/**
 * Taken from the parent's own `children` type, so extra fields on the children survive into
 * `confirm`.
 */
export type ChildOf<Parent extends ParentItem> = NonNullable<Parent['children']>[number]

/** Names the item that a picker starts at. Anything without a key starts at the first. */
export type StartItem = { key?: string } | string
export const startKey = (item?: StartItem) => (typeof item === 'object' && item.key) || ''

export interface PickerProps<Parent extends ParentItem> {
  ref?: Ref<PickerHandle>
  popData: readonly Parent[]
  currentPopData?: StartItem
  viewableItems?: number
  language?: string
  /** With one wheel there is no second choice. */
  confirm?: (choices: [Parent | undefined, ChildOf<Parent> | undefined]) => void
  cancel?: () => void
}

/** Chooses an item, and one of its children when the items have some. */
export function Picker<Parent extends ParentItem>(props: PickerProps<Parent>) {
  const { popData, currentPopData, viewableItems, language, cancel } = props
  // Fixed at the first render: a later `currentPopData` moves nothing unless the picker is mounted
  // anew, for example with another `key`.
  const [start] = useState(() => popData.find((item) => item.key === startKey(currentPopData)) ?? popData[0])
  const choice = useRef<[Parent | undefined, ChildOf<Parent> | undefined]>([start, start?.children?.[0]])
  const [secondData, setSecondData] = useState<readonly ChildOf<Parent>[]>(start?.children ?? [])
  const second = useRef<FingerMenuHandle<ChildOf<Parent>>>(null)
  useVisibleFlag(props.ref)

  function chooseFirst(item: Parent) {
    choice.current[0] = item
    if (!item.children) return
    choice.current[1] = item.children[0]
    setSecondData(item.children)
    // The second wheel stays mounted when its rows change, so it is scrolled to the first child,
    // the one just stored as the choice.
    second.current?._scrollToIndex(0)
  }
  function chooseSecond(item: ChildOf<Parent>) {
    choice.current[1] = item
  }
  // The first item alone decides whether there are two wheels. `confirm` receives a copy, so later
  // scrolling cannot change the pair handed out.
  return (
    <PickerFrame
      viewableItems={viewableItems}
      language={language}
      confirm={() => props.confirm?.([...choice.current])}
      cancel={cancel}
    >
      <FingerMenu
        data={popData}
        initialKey={start?.key}
        viewableItems={viewableItems}
        onSelect={chooseFirst}
        onScroll={chooseFirst}
        style={popData[0]?.children && styles.half}
      />
      {popData[0]?.children && (
        <FingerMenu
          ref={second}
          data={secondData}
          viewableItems={viewableItems}
          onSelect={chooseSecond}
          onScroll={chooseSecond}
          style={styles.half}
        />
      )}
    </PickerFrame>
  )
}

const styles = StyleSheet.create({ half: { width: '50%' } })
