import { type Ref, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import { FingerMenu, type WheelItem } from './FingerMenu'
import { type ParentItem, type StartItem, startKey } from './Picker'
import { PickerFrame } from './PickerFrame'
import { type PickerHandle, useVisibleFlag } from './useVisibleFlag'

export interface ChoosingItem<Child extends WheelItem> extends ParentItem {
  children?: readonly Child[]
  /** The child that the wheel starts at. */
  initItem?: Child
  /** The choice; the picker writes it. */
  selectedItem?: Child
}

export interface MultiPickerProps<Child extends WheelItem, Parent extends ChoosingItem<Child>> {
  ref?: Ref<PickerHandle>
  popData: readonly Parent[]
  currentPopData?: StartItem
  viewableItems?: number
  language?: string
  /** Receives `popData`, each item with its choice in `selectedItem`. */
  confirm?: (popData: readonly Parent[]) => void
  cancel?: () => void
  onLeftSelect?: (item: Parent) => void
  /** Called for a tapped child, and for the choice when a drag and when a fling ends. */
  onRightSelect?: (item: Child) => void
}

/** Keeps one chosen child for every item. */
export function MultiPicker<Child extends WheelItem, Parent extends ChoosingItem<Child>>(
  props: MultiPickerProps<Child, Parent>,
) {
  const { popData, currentPopData, viewableItems, language, cancel } = props
  const [start] = useState(() => popData.find((item) => item.key === startKey(currentPopData)) ?? popData[0])
  const left = useRef(start)
  /** Whose children the right wheel shows, and at which it starts. */
  const [shown, setShown] = useState({ parent: start, startKey: start?.initItem?.key })
  useVisibleFlag(props.ref)

  function chooseLeft(item: Parent) {
    left.current = item
    if (item.children) setShown({ parent: item, startKey: (item.selectedItem ?? item.initItem)?.key })
    props.onLeftSelect?.(item)
  }
  const owner = () => popData.find((item) => item.key === left.current?.key)
  function chooseRight(child: Child) {
    const parent = owner()
    // An item without children leaves the wheel of the last one standing, which is none of its own.
    if (parent?.children) parent.selectedItem = child
  }
  function tapRight(child: Child) {
    chooseRight(child)
    if (owner()?.children) props.onRightSelect?.(child)
  }
  function reportRight() {
    const choice = owner()?.selectedItem
    if (choice) props.onRightSelect?.(choice)
  }
  return (
    <PickerFrame
      viewableItems={viewableItems}
      language={language}
      confirm={() => props.confirm?.(popData)}
      cancel={cancel}
    >
      <FingerMenu
        data={popData}
        initialKey={start?.key}
        viewableItems={viewableItems}
        onSelect={chooseLeft}
        onScroll={chooseLeft}
        style={styles.half}
      />
      <FingerMenu<Child>
        key={shown.parent?.key}
        data={shown.parent?.children}
        initialKey={shown.startKey}
        viewableItems={viewableItems}
        onSelect={tapRight}
        onScroll={chooseRight}
        onDragEnd={reportRight}
        onScrollEnd={reportRight}
        style={styles.half}
      />
    </PickerFrame>
  )
}

const styles = StyleSheet.create({ half: { width: '50%' } })
