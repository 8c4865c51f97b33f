/*
 * Ties the shared model page to the photo classifier: its bridge calls read and switch the model,
 * and one further model is listed.
 */
import { OAIClassifyView } from '@/bridge/EngineBridge'
import { type FurtherModel, ModelSettings } from './ModelSettings'

const further: readonly FurtherModel[] = [
  { key: 'DUSTBIN_MODEL', name: 'citycase', title: 'DUSTBIN_MODEL', icon: 'classify_dustbin' },
]

/** Which model tells what a photo shows. */
export const ClassifySettingsView = () => (
  <ModelSettings further={further} inUse={OAIClassifyView.getCurrentModel} use={OAIClassifyView.setModel} />
)
