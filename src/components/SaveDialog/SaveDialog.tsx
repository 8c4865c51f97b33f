import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { TextBtn } from '../Button/TextBtn'
import { Header, type HeaderProps } from '../Container/Header'
import type { PageNavigation } from '../Container/PageNavigation'
import { Dialog, type DialogHandle } from '../Dialog/Dialog'
import { faultOf, MapNameField } from './MapNameField'

export interface SaveDialogHandle {
  /** The field starts with the name, and empty without one. */
  setDialogVisible(visible: boolean, name?: string): void
  getState(): { visible: boolean }
}

export interface SaveDialogProps {
  ref?: Ref<SaveDialogHandle>
  mapName?: string
  navigation?: PageNavigation
  /** Rule over the header's own. */
  headerProps?: HeaderProps
  /** Receives a name that maps can be saved under; then the dialog closes. */
  confirmAction?: (map: { mapName: string }) => void
}

/** Asks for the name that a map is saved under. It lies over the view that holds it. */
export function SaveDialog(props: SaveDialogProps) {
  const dialog = useRef<DialogHandle>(null)
  const [mapName, setMapName] = useState(props.mapName ?? '')
  const [isRefused, setRefused] = useState(false)
  useEffect(() => setMapName(props.mapName ?? ''), [props.mapName])

  function setDialogVisible(visible: boolean, name = '') {
    dialog.current?.setDialogVisible(visible)
    setMapName(name)
    setRefused(false)
  }
  useImperativeHandle(props.ref, () => ({
    setDialogVisible,
    getState: () => ({ visible: dialog.current?.getState().visible ?? false }),
  }))
  function confirm() {
    if (faultOf(mapName)) return setRefused(true)
    props.confirmAction?.({ mapName: withoutBlanks(mapName) })
    setDialogVisible(false)
  }
  const header = (
    <Header
      type="fix"
      navigation={props.navigation}
      headerRight={<TextBtn btnText={words().Profile.SAVE} btnClick={confirm} />}
      backAction={() => setDialogVisible(false)}
      {...props.headerProps}
    />
  )
  return (
    <Dialog ref={dialog} showBtns={false} header={header}>
      <MapNameField
        direction="column"
        value={mapName}
        isRefused={isRefused}
        onChange={setMapName}
        onConfirm={confirm}
      />
    </Dialog>
  )
}
