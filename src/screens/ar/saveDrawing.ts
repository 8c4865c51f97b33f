import type { OMeasureView } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { tellNotKept } from './tellNotKept'

/** Stores what was drawn, and clears the picture for the next object. False when it stays as it is. */
export async function saveDrawing(
  service: Pick<typeof OMeasureView, 'saveDataset' | 'clearAll'>,
): Promise<boolean> {
  const { Application, Prompt } = words()
  try {
    const isSaved = await service.saveDataset()
    if (isSaved) await service.clearAll()
    Toast.show(isSaved ? Prompt.SAVE_SUCCESSFULLY : Application.AR_TOO_FEW)
    return isSaved
  } catch (error) {
    tellNotKept(error)
    return false
  }
}
