/*
 * Opens the attribute page for what is selected in a layer, or asks for a selection.
 */
import type { Layer } from '@/bridge/EngineBridge'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'

/** Shows what the selected object of a layer is. */
export async function openObject(layer: Layer | undefined, id: number | undefined): Promise<void> {
  const selection = await layer?.getSelection()
  // No layer, no selection, no count and a count of 0 all end here, before any navigation.
  if (!selection || !((await selection.getCount()) ?? 0)) return Toast.show('请选择目标')
  const recordset = await selection.toRecordset()
  const dataset = await recordset?.getDataset()
  // An id of 7 gives the filter OvID=7.
  NavigationService.navigate('LayerAttributeObj', { dataset, recordset, filter: `OvID=${id}` })
}
