import { type Ref, useImperativeHandle, useRef } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import { PopMenu, type PopMenuHandle } from '@/components'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'

export interface UnsavedEditHandle {
  /** `save` answers whether everything is written. `leave` follows an answer; by itself it ends the tool. */
  ask(save: () => Promise<boolean>, leave?: () => unknown): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    UnsavedEdit?: UnsavedEditHandle | null
  }
}

const endTool = (): unknown => GLOBAL.toolBox?.cancel()

/**
 * Asks what becomes of a drawing or an edit before it is left. Without an answer, and when it can't be written, the tool
 * goes on.
 */
export function UnsavedEdit({ ref }: { ref?: Ref<UnsavedEditHandle> }) {
  const menu = useRef<PopMenuHandle>(null)
  const asked = useRef({ save: async () => false, leave: endTool })
  useImperativeHandle(
    ref,
    () => ({
      ask(save, leave = endTool) {
        asked.current = { save, leave }
        menu.current?.setVisible(true)
      },
    }),
    [],
  )

  async function keep() {
    const { save, leave } = asked.current
    if (await save()) await leave()
  }
  async function drop() {
    await OMap.cancel()
    await asked.current.leave()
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
