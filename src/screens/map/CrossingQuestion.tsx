import { type Ref, useImperativeHandle, useRef } from 'react'
import { PopMenu, type PopMenuHandle } from '@/components'
import { useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { besideTool } from './besideTool'
import { toolbarHeight } from './useToolbarHeight'

export interface CrossingQuestionHandle {
  isMeant(): Promise<boolean>
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    crossingQuestion?: CrossingQuestionHandle | null
  }
}

/** Whether a region may be stored. One whose edge crosses itself may only when the user says so. */
export async function mayStore(hasCrossing: () => Promise<boolean>): Promise<boolean> {
  const question = GLOBAL.crossingQuestion
  return !question || !(await hasCrossing()) || question.isMeant()
}

/** Tells of a region whose edge crosses itself, while it can still be corrected. */
export function CrossingQuestion({ ref }: { ref?: Ref<CrossingQuestionHandle> }) {
  const menu = useRef<PopMenuHandle>(null)
  const answer = useRef((_: boolean) => {})
  const device = useDevice()
  useImperativeHandle(
    ref,
    () => ({
      isMeant: () =>
        new Promise((resolve) => {
          answer.current = resolve
          menu.current?.setVisible(true, besideTool(device, toolbarHeight()))
        }),
    }),
    [device],
  )
  const { Application, Prompt } = words()
  return (
    <PopMenu
      ref={menu}
      title={Application.REGION_CROSSED}
      hasCancel={false}
      data={[
        { title: Prompt.SAVE_YES, action: () => answer.current(true) },
        { title: Application.REGION_CORRECT },
      ]}
      onClose={() => answer.current(false)}
    />
  )
}
