/*
 * Puts a header over the map while a theme is being previewed, and switches the global touch type
 * together with it. Callers turn it on through the ref. The back action and the back key return to
 * the editor page, while the confirm button stays on the map and hands over to the toolbar.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { getPublicAssets } from '@/assets'
import { Header, HeaderButton } from '@/components'
import { useBackKey } from '@/components/useBackKey'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { ToolbarDispatcher } from './toolbar/ToolbarDispatcher'

export interface PreviewHeaderHandle {
  /** While it shows, taps on the map do nothing. */
  setVisible(visible: boolean): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    PreviewHeader?: PreviewHeaderHandle | null
  }
}

/** Lies over a map whose own theme is being tried out: back to its editor, or on with the theme. */
export function PreviewHeader({ ref }: { ref?: Ref<PreviewHeaderHandle> }) {
  const [visible, setShown] = useState(false)
  function setVisible(next: boolean) {
    setShown(next)
    // Hiding sets NORMAL whatever the type was before, so a tool that needs another touch type
    // must set it after this call.
    GLOBAL.TouchType = next ? TouchType.NULL : TouchType.NORMAL
  }
  useImperativeHandle(ref, () => ({ setVisible }))
  function goBack() {
    NavigationService.navigate('CustomModePage')
    setVisible(false)
  }
  useBackKey(visible, goBack)
  // The hooks above have run by now, so the handle works while nothing is drawn.
  if (!visible) return null

  return (
    <Header
      type="fix"
      title={words().Map_Main_Menu.CUSTOM_THEME_MAP}
      backAction={goBack}
      headerRight={
        <HeaderButton
          icon={getPublicAssets().common.icon_confirm}
          aria-label={words().Map_Settings.CONFIRM}
          onPress={() => {
            setVisible(false)
            GLOBAL.ToolBar?.existFullMap()
            ToolbarDispatcher.setData()
          }}
        />
      }
    />
  )
}
