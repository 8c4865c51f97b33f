import { useEffect, useRef } from 'react'
import type { Dataset, FieldEntry, NewField } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageParams } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { succeeds } from '@/utils/whyFailed'
import { LayerAttributeAdd, type LayerAttributeAddHandle } from './LayerAttributeAdd'

interface Params {
  dataset: Dataset
  /** A field that is only looked at. Without it a new one is described. */
  data: FieldEntry
  /** Called when the dataset has a field more. */
  callBack(): void
}

/** The form for the fields of a dataset, as a page above the one that opened it. */
export function LayerAttributeAddPage() {
  const { dataset, data, callBack } = usePageParams<Params>()
  const form = useRef<LayerAttributeAddHandle>(null)
  useEffect(() => form.current?.open(data), [data])

  async function add(field: NewField): Promise<boolean> {
    const { ATTRIBUTE_ADD_SUCCESS, ATTRIBUTE_ADD_FAILED } = words().Prompt
    const adding = async () => (await dataset?.toDatasetVector())?.addFieldInfo(field)
    if (!(await succeeds(adding(), ATTRIBUTE_ADD_FAILED))) return false
    Toast.show(ATTRIBUTE_ADD_SUCCESS)
    callBack?.()
    return true
  }
  return (
    <LayerAttributeAdd
      ref={form}
      addAttributeField={add}
      onClose={() => NavigationService.goBack('LayerAttributeAdd')}
    />
  )
}
