/*
 * Opens the attribute screen for a layer's selected object, handing over the selection's records,
 * their dataset and a filter on the object's id. With no layer or an empty selection it shows a
 * message instead.
 */
import type { Layer } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'

/** Shows what the selected object of a layer is. */
export async function openObject(layer: Layer | undefined, id: number | undefined): Promise<void> {
  const selection = await layer?.getSelection()
  if (!selection || !((await selection.getCount()) ?? 0))
    return Toast.show(words().Workspace_Tools.CHOOSE_OBJECT_FIRST)
  const recordset = await selection.toRecordset()
  const dataset = await recordset?.getDataset()
  NavigationService.navigate('LayerAttributeObj', { dataset, recordset, filter: `OvID=${id}` })
}
