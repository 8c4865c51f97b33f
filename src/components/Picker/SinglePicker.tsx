/*
 * Offers one wheel in a picker frame and remembers the item it last reported, by selection or by
 * scrolling. Confirming hands over that remembered item, not the one at `initialKey`.
 */
import { type Ref, useRef } from 'react'
import { StyleSheet } from 'react-native'
import { FingerMenu, type WheelItem } from './FingerMenu'
import { PickerFrame } from './PickerFrame'
import { type PickerHandle, useVisibleFlag } from './useVisibleFlag'

export interface SinglePickerProps<Item extends WheelItem> {
  ref?: Ref<PickerHandle>
  popData: readonly Item[]
  initialKey?: string
  viewableItems?: number
  language?: string
  /** Receives nothing when the wheel was never touched. */
  confirm?: (item?: Item) => void
  cancel?: () => void
}

/** Chooses one item from one wheel. */
export function SinglePicker<Item extends WheelItem>(props: SinglePickerProps<Item>) {
  const { popData, initialKey, viewableItems, language, cancel } = props
  // A ref suffices because nothing drawn here depends on the choice; `confirm` reads it at the
  // moment of the tap.
  const selectItem = useRef<Item>(undefined)
  useVisibleFlag(props.ref)
  const choose = (item: Item) => {
    selectItem.current = item
  }
  return (
    <PickerFrame
      viewableItems={viewableItems}
      language={language}
      confirm={() => props.confirm?.(selectItem.current)}
      cancel={cancel}
    >
      <FingerMenu
        data={popData}
        initialKey={initialKey}
        viewableItems={viewableItems}
        onSelect={choose}
        onScroll={choose}
        style={styles.half}
      />
    </PickerFrame>
  )
}

const styles = StyleSheet.create({ half: { width: '50%' } })
