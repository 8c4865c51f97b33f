/*
 * Shows a panel that asks either for one entry, with a wheel, or for several, with rows to tick;
 * `type` decides which. The wheel keeps its own position and is asked for it only on confirming,
 * while ticks are state of this component. Confirming only reports the choice; cancelling closes
 * the panel first and then tells the owner.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { ScrollView } from 'react-native'
import {
  FingerMenu,
  type FingerMenuHandle,
  PopModal,
  type PopModalHandle,
  type WheelItem,
} from '@/components'
import { PickerFrame } from '@/components/Picker/PickerFrame'
import { words } from '@/language'
import { PopModalCheckItem } from './PopModalCheckItem'

export interface PopModalListHandle extends Pick<PopModalHandle, 'setVisible'> {
  /** Ticks stay, also while the list is closed, until this. */
  clearMultiSelected(): void
}

interface Common<Item> {
  ref?: Ref<PopModalListHandle>
  popData: readonly Item[]
  cancel?(): void
  confirmTitle?: string
  cancelTitle?: string
  language?: string
}
interface One<Item> extends Common<Item> {
  type?: 'finger'
  /** Where the wheel begins. */
  currentPopData?: { key: string }
  /** Its owner closes the list. Nothing: there was nothing to choose from. */
  confirm?(item: Item | undefined): void
}
interface Several<Item> extends Common<Item> {
  type: 'multi'
  /** Gets what is ticked, in the order of the ticks. */
  confirm?(items: readonly Item[]): void
}

/**
 * Taller lists scroll within these 342 units.
 */
const sixRows = { maxHeight: 6 * 57 }

/** Asks for one entry of a list, by a wheel, or for any number of them. */
export function PopModalList<Item extends WheelItem>(props: One<Item> | Several<Item>) {
  const { popData } = props
  const panel = useRef<PopModalHandle>(null)
  // Stays null in a list of several, where no wheel is mounted.
  const wheel = useRef<FingerMenuHandle<Item>>(null)
  // Whole items in the order in which they were ticked, which is also what `confirm` gets.
  const [ticked, setTicked] = useState<readonly Item[]>([])
  useImperativeHandle(props.ref, () => ({
    setVisible: (visible, changed) => panel.current?.setVisible(visible, changed),
    clearMultiSelected: () => setTicked([]),
  }))
  function toggle(item: Item) {
    // If taking the key out made the list shorter, the item was ticked and is now off; otherwise
    // it goes to the end. With a and b ticked, pressing a leaves b, and pressing c gives a, b, c.
    const others = ticked.filter(({ key }) => key !== item.key)
    setTicked(others.length < ticked.length ? others : [...ticked, item])
  }
  // Compares keys and not objects, so a tick holds when the owner passes new objects with the same
  // keys.
  const isTicked = (item: Item) => ticked.some(({ key }) => key === item.key)
  return (
    <PopModal ref={panel} aria-label={words().Application.CHOOSE}>
      <PickerFrame
        language={props.language}
        confirmTitle={props.confirmTitle}
        cancelTitle={props.cancelTitle}
        viewableItems={props.type === 'multi' ? undefined : 5}
        confirm={() =>
          props.type === 'multi'
            ? props.confirm?.(ticked)
            : props.confirm?.(wheel.current?.getCurrentData().data)
        }
        cancel={() => {
          panel.current?.setVisible(false)
          props.cancel?.()
        }}
      >
        {props.type === 'multi' ? (
          <ScrollView style={sixRows}>
            {popData.map((item) => (
              <PopModalCheckItem key={item.key} data={item} selected={isTicked(item)} onSelect={toggle} />
            ))}
          </ScrollView>
        ) : (
          <FingerMenu ref={wheel} data={popData} initialKey={props.currentPopData?.key} />
        )}
      </PickerFrame>
    </PopModal>
  )
}
