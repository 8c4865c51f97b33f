import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { words } from '@/language'
import { PopModal, type PopModalHandle } from '../Pop/PopModal'
import type { WheelItem } from './FingerMenu'
import { Picker } from './Picker'

interface Question {
  /** Each one has a wheel of its own, also while the last one still fades. */
  turn: number
  items: readonly WheelItem[]
  current: string
  confirm(item: WheelItem | undefined): unknown
}

export interface PopModalListHandle {
  /**
   * Opens the wheel at the item with the key `current`, or at the first one. `confirm` takes the item under the band when
   * the user is done; nothing when there is none.
   */
  ask<Item extends WheelItem>(
    items: readonly Item[],
    current: string | undefined,
    confirm: (item: Item | undefined) => unknown,
  ): void
}

/** One wheel at the bottom edge of the screen, for all the choices of a form. */
export function PopModalList({ ref }: { ref: Ref<PopModalListHandle> }) {
  const panel = useRef<PopModalHandle>(null)
  const [question, setQuestion] = useState<Question>()
  useImperativeHandle(
    ref,
    () => ({
      ask(items, current = '', confirm) {
        const asked = { items, current, confirm: confirm as Question['confirm'] }
        setQuestion((last) => ({ ...asked, turn: (last?.turn ?? 0) + 1 }))
        panel.current?.setVisible(true)
      },
    }),
    [],
  )
  const close = () => panel.current?.setVisible(false)
  return (
    <PopModal ref={panel} aria-label={words().Application.CHOOSE}>
      {question && (
        <Picker
          key={question.turn}
          popData={question.items}
          currentPopData={{ key: question.current }}
          viewableItems={5}
          confirm={([item]) => {
            question.confirm(item)
            close()
          }}
          cancel={close}
        />
      )}
    </PopModal>
  )
}
