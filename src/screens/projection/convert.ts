import { type ConvertDatasetParams, OProcess } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { showOutcome, unplaced } from '@/screens/mine/whyFailed'
import { GLOBAL } from '@/utils/GLOBAL'

/** Converts a dataset while the user sees how far it is and may stop it. True: it is there. */
export async function convert(order: ConvertDatasetParams): Promise<boolean> {
  const { CONVERTTING, CONVERT_FAILED } = words().Analyst_Labels
  const stop = new AbortController()
  const show = (share: number) =>
    GLOBAL.Loading?.setLoading(true, `${CONVERTTING} ${Math.floor(share * 100)}%`, {
      onCancel: () => stop.abort(),
    })
  show(0)
  try {
    if (await OProcess.convertDataset(order, { onProgress: show, signal: stop.signal })) return true
    showOutcome(CONVERT_FAILED, '')
  } catch (error) {
    if (!stop.signal.aborted) {
      console.warn(`${order.datasetName} can't be converted: ${error}`)
      showOutcome(CONVERT_FAILED, whyNotConverted(error as Error))
    }
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
  return false
}

function whyNotConverted({ name }: Error): string {
  const { Application, Prompt } = words()
  const reasons: Record<string, string> = {
    Exists: Prompt.INVALID_DATASET_NAME,
    BadName: Prompt.INVALID_DATASET_NAME,
    BadValue: Application.BEYOND_SYSTEM,
    NoRoom: Application.DEVICE_FULL,
    Unplaced: unplaced(),
  }
  return reasons[name] ?? ''
}
