/*
 * Asks whether to save the open map before something else happens, and keeps that something as a
 * callback until the answer. Callers work through the handle: setVisible stores the callback and
 * opens the menu, and the answers lead to goOn, directly or after a successful save. While the
 * question is open, a pending promise is handed to asking; closing the menu resolves it.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { PopMenu, type PopMenuHandle } from '@/components'
import { words } from '@/language'
import { asking } from '@/screens/map/unfinished/asking'
import { useStore } from '@/store'
import { isolated } from '@/utils/isolated'

type SetLoading = (visible: boolean, text?: string, options?: object) => void
type Next = () => unknown

export interface SaveViewHandle {
  /** `next` follows once the map is saved or given up. */
  setVisible(
    visible: boolean,
    setLoading?: SetLoading | null,
    next?: Next | null,
    point?: { x: number; y: number },
  ): void
  setTitle(title: string, yes: string, no: string, cancel?: string): void
  setLoading(visible?: boolean, text?: string, options?: object): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Asks whether the open map is to be saved before it is left. */
    SaveMapView?: SaveViewHandle | null
  }
}

export interface SaveViewProps {
  ref?: Ref<SaveViewHandle>
  /** Answers whether the map is saved. */
  save(): Promise<unknown>
}

/** The question before a changed map is left. */
export function SaveView({ ref, save }: SaveViewProps) {
  const menu = useRef<PopMenuHandle>(null)
  // Harbour.XML is shown as Harbour; a name without that ending stays whole.
  const mapName = useStore(({ map }) => map.currentMap.name)?.replace(/\.xml$/i, '')
  const [titles, setTitles] = useState<{ title: string; yes: string; no: string }>()
  const next = useRef<Next | undefined>(undefined)
  const closed = useRef(() => {})
  const loading = useRef<SetLoading | undefined>(undefined)
  useImperativeHandle(
    ref,
    () => ({
      setVisible(visible, setLoading, following, point) {
        if (setLoading) loading.current = setLoading
        if (visible) next.current = following ?? undefined
        // Settles the promise of an earlier question before its resolver is replaced; otherwise
        // that promise would stay pending for good.
        closed.current()
        if (visible) void asking(new Promise<void>((resolve) => (closed.current = resolve)))
        menu.current?.setVisible(visible, point)
      },
      setTitle: (title, yes, no) => setTitles({ title, yes, no }),
      setLoading: (visible = false, text, options) => loading.current?.(visible, text, options),
    }),
    [],
  )

  function goOn() {
    // Cleared before the call, so that it runs once, and a callback that opens this question again
    // keeps the new one it sets.
    const following = next.current
    next.current = undefined
    following?.()
  }
  async function saveFirst() {
    // If the save answers with something falsy, the callback does not run and the map is not left.
    if (await save()) goOn()
  }
  const { SAVE_TITLE, SAVE_YES, SAVE_NO } = words().Prompt
  // After a copy has been saved, the open map is still the first one.
  const question = mapName ? `${SAVE_TITLE}\n${isolated(mapName)}` : SAVE_TITLE
  const { title, yes, no } = titles ?? { title: question, yes: SAVE_YES, no: SAVE_NO }
  return (
    <PopMenu
      ref={menu}
      title={title}
      onClose={() => closed.current()}
      getData={() => [
        { title: yes, action: saveFirst },
        { title: no, action: goOn },
      ]}
    />
  )
}
