import { type Ref, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import { FingerMenu } from './FingerMenu'
import { type ChildOf, type ParentItem, type StartItem, startKey } from './Picker'
import { PickerFrame } from './PickerFrame'
import { type PickerHandle, useVisibleFlag } from './useVisibleFlag'

/** An item with the children that it starts at and that it has come to. */
export type ChoosingItem<Parent extends ParentItem> = Parent & {
  initItem?: ChildOf<Parent>
  /** The picker writes it. */
  selectedItem?: ChildOf<Parent>
}

export interface MultiPickerProps<Parent extends ParentItem> {
  ref?: Ref<PickerHandle>
  popData: readonly ChoosingItem<Parent>[]
  currentPopData?: StartItem
  viewableItems?: number
  language?: string
  /** Receives `popData`, each item with its choice in `selectedItem`. */
  confirm?: (popData: readonly ChoosingItem<Parent>[]) => void
  cancel?: () => void
  onLeftSelect?: (item: ChoosingItem<Parent>) => void
  /** Called for a tapped child, and for the choice when a drag and when a fling ends. */
  onRightSelect?: (item: ChildOf<Parent>) => void
}

/** Keeps one chosen child for every item. */
export function MultiPicker<Parent extends ParentItem>(props: MultiPickerProps<Parent>) {
  const { popData, currentPopData, viewableItems, language, cancel } = props
  const [start] = useState(() => popData.find((item) => item.key === startKey(currentPopData)) ?? popData[0])
  const left = useRef(start)
  /** Whose children the right wheel shows, and at which it starts. */
  const [shown, setShown] = useState({ parent: start, startKey: start?.initItem?.key })
  useVisibleFlag(props.ref)

  function chooseLeft(item: ChoosingItem<Parent>) {
    left.current = item
    if (item.children) setShown({ parent: item, startKey: (item.selectedItem ?? item.initItem)?.key })
    props.onLeftSelect?.(item)
  }
  const owner = () => popData.find((item) => item.key === left.current?.key)
  function chooseRight(child: ChildOf<Parent>) {
    const parent = owner()
    // An item without children leaves the wheel of the last one standing, which is none of its own.
    if (parent?.children) parent.selectedItem = child
  }
  function tapRight(child: ChildOf<Parent>) {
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
      <FingerMenu<ChildOf<Parent>>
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
