import { useEffect, useRef } from 'react'
import type { Dataset, FieldEntry, NewField } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { LayerAttributeAdd, type LayerAttributeAddHandle } from '@/screens/layers/fields/LayerAttributeAdd'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { tellFailure } from '@/utils/whyFailed'
import { tellOutcome } from '../workspace/writeObject'

interface LayerAttributeAddPageProps {
  dataset: Dataset
  /** A field that is to be changed. Without it a new one is described. */
  data?: FieldEntry
  /** Called when the dataset has the field as it was described. */
  callBack?(): void
}

/** The form for the fields of a dataset, as a page above the one that opened it. */
export function LayerAttributeAddPage({ dataset, data, callBack }: LayerAttributeAddPageProps) {
  const form = useRef<LayerAttributeAddHandle>(null)
  useEffect(() => form.current?.open(data), [data])

  const { Prompt } = words()
  async function told(
    work: Promise<boolean | undefined>,
    success: string,
    failure: string,
  ): Promise<boolean> {
    try {
      const isDone = (await work) === true
      await tellOutcome(isDone, [success, failure], dataset)
      if (isDone) callBack?.()
      return isDone
    } catch (error) {
      tellFailure(failure, error)
      return false
    }
  }
  const add = async (field: NewField) => (await dataset?.toDatasetVector())?.addFieldInfo(field)
  const change = async (name: string, field: NewField) =>
    (await dataset?.toDatasetVector())?.changeFieldInfo(name, field)
  return (
    <LayerAttributeAdd
      ref={form}
      addAttributeField={(field) =>
        told(add(field), Prompt.ATTRIBUTE_ADD_SUCCESS, Prompt.ATTRIBUTE_ADD_FAILED)
      }
      changeAttributeField={(name, field) =>
        told(change(name, field), Prompt.SETTING_SUCCESS, Prompt.SETTING_FAILED)
      }
      onClose={() => NavigationService.goBack('LayerAttributeAdd')}
    />
  )
}
