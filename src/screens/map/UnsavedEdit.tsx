import { type Ref, useImperativeHandle, useRef } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import { PopMenu, type PopMenuHandle } from '@/components'
import { words } from '@/components/words'
import { GLOBAL } from '@/utils/GLOBAL'

export interface UnsavedEditHandle {
  /** `save` answers whether everything is written. */
  ask(save: () => Promise<boolean>): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    UnsavedEdit?: UnsavedEditHandle | null
  }
}

/**
 * Asks what becomes of a drawing or an edit, and ends the tool that it was made with. Without an answer, and when it
 * can't be written, the tool goes on.
 */
export function UnsavedEdit({ ref }: { ref?: Ref<UnsavedEditHandle> }) {
  const menu = useRef<PopMenuHandle>(null)
  const save = useRef(async () => false)
  useImperativeHandle(
    ref,
    () => ({
      ask(how) {
        save.current = how
        menu.current?.setVisible(true)
      },
    }),
    [],
  )

  async function keep() {
    if (await save.current()) await GLOBAL.toolBox?.cancel()
  }
  async function drop() {
    await OMap.cancel()
    await GLOBAL.toolBox?.cancel()
  }
  const { SAVE_TITLE, SAVE_YES, SAVE_NO } = words().Prompt
  return (
    <PopMenu
      ref={menu}
      title={SAVE_TITLE}
      getData={() => [
        { title: SAVE_YES, action: () => void keep() },
        { title: SAVE_NO, action: () => void drop() },
      ]}
    />
  )
}
