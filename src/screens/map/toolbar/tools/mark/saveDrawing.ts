import { OMap } from '@/bridge/EngineBridge'
import { store } from '@/store'
import { saveEdit } from '../edit/saveEdit'
import { userName } from '../start/account'

/** Writes what was drawn to the current layer. The next drawing can begin at once. */
export const saveDrawing = () =>
  saveEdit(async () => {
    const { name = '' } = store.getState().layers.currentLayer
    // By the layer's name: another datasource may have a dataset that is called the same.
    await OMap.setTaggingGrid(name, userName())
    await OMap.setLayerEditable(name, true)
  })
