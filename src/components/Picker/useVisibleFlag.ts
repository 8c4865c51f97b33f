import { type Ref, useImperativeHandle } from 'react'
import { useVisible } from '../useVisible'

export interface PickerHandle {
  /** Only remembers the flag: the owner draws the picker or not. `changed` is called when it is another one. */
  setVisible(visible?: boolean, changed?: () => void): void
}

export function useVisibleFlag(ref: Ref<PickerHandle> | undefined): void {
  const { setVisible } = useVisible()
  useImperativeHandle(ref, () => ({ setVisible }), [setVisible])
}
