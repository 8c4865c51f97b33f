import { type Ref, useEffect, useImperativeHandle, useRef } from 'react'
import { SimpleDialog, type SimpleDialogHandle } from '@/components'
import { useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { NavRoute } from '@/utils/navigation/routes'

const isOpen = (routes: readonly NavRoute[] = [], page: string): boolean =>
  routes.some(({ key, routes: inner }) => key === page || isOpen(inner, page))

/** The question over all pages. It goes, with all that it holds, when the page does that it was asked on. */
export function PageDialog({ ref }: { ref: Ref<SimpleDialogHandle> }) {
  const dialog = useRef<SimpleDialogHandle>(null)
  const askedOn = useRef<string>(undefined)
  const pages = useStore(({ nav }) => nav.routes)
  useEffect(() => {
    if (!askedOn.current || isOpen(pages, askedOn.current)) return
    askedOn.current = undefined
    dialog.current?.setVisible(false)
    dialog.current?.reset()
  }, [pages])
  useImperativeHandle(
    ref,
    () => ({
      set: (options) => dialog.current?.set(options),
      reset: () => dialog.current?.reset(),
      setVisible(visible) {
        askedOn.current = undefined
        dialog.current?.setVisible(visible)
        // Whoever asks may be closing a page at the same moment.
        if (visible)
          setTimeout(() => {
            askedOn.current = NavigationService.activePage()
          })
      },
    }),
    [],
  )
  return <SimpleDialog ref={dialog} />
}
