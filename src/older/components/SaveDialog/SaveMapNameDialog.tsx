/*
 * Wraps one name field in a dialog that the owner shows and hides through the handle. The typed
 * name lives here as state, starts from the `mapName` prop and reaches the owner through
 * `confirmAction` once it has passed the check.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { Dialog, type DialogHandle } from '@/components/Dialog/Dialog'
import { faultOf, MapNameField } from '@/components/SaveDialog/MapNameField'
import { withoutBlanks } from '@/platform/withoutBlanks'

export interface SaveMapNameDialogHandle {
  setDialogVisible(visible: boolean): void
}

export interface SaveMapNameDialogProps {
  ref?: Ref<SaveMapNameDialogHandle>
  mapName?: string
  /** Come back beside the name. */
  wsName?: string
  path?: string
  /** Receives a name that maps can be saved under. The owner closes the dialog. */
  confirmAction?: (map: { mapName: string; wsName: string; path?: string }) => void
  cancelAction?: () => void
}

/** Asks for the name of a map in a workspace. */
export function SaveMapNameDialog({ ref, wsName = '', path, ...props }: SaveMapNameDialogProps) {
  const dialog = useRef<DialogHandle>(null)
  const [mapName, setMapName] = useState(props.mapName ?? '')
  const [isRefused, setRefused] = useState(false)
  // A new `mapName` from the owner replaces whatever has been typed so far.
  useEffect(() => setMapName(props.mapName ?? ''), [props.mapName])
  useImperativeHandle(
    ref,
    () => ({
      setDialogVisible(visible) {
        // Showing or hiding clears the refusal, so an earlier attempt leaves no mark; the typed
        // name stays.
        setRefused(false)
        dialog.current?.setDialogVisible(visible)
      },
    }),
    [],
  )

  function confirm() {
    // With a fault the owner hears nothing and the field is marked as refused.
    if (faultOf(mapName)) return setRefused(true)
    props.confirmAction?.({ mapName: withoutBlanks(mapName), wsName, path })
  }
  return (
    <Dialog ref={dialog} confirmAction={confirm} cancelAction={props.cancelAction}>
      <MapNameField
        direction="row"
        maxLength={20}
        value={mapName}
        isRefused={isRefused}
        onChange={setMapName}
        onConfirm={() => dialog.current?.confirm()}
      />
    </Dialog>
  )
}
