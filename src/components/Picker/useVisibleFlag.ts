import { type Ref, useImperativeHandle, useRef } from 'react'

export interface PickerHandle {
  /** Only remembers the flag: the owner draws the picker or not. `changed` is called when it is another one. */
  setVisible(visible?: boolean, changed?: () => void): void
}

export function useVisibleFlag(ref: Ref<PickerHandle> | undefined): void {
  const visible = useRef(false)
  useImperativeHandle(
    ref,
    () => ({
      setVisible(next = !visible.current, changed) {
        if (next === visible.current) return
        visible.current = next
        changed?.()
      },
    }),
    [],
  )
}
