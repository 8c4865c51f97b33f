/*
 * Runs one conversion behind a progress display and turns its outcome into a boolean. Failures are
 * told to the user here, so a caller only has to act on true.
 */
import { type ConvertDatasetParams, OProcess } from '@/bridge/EngineBridge'
import { longWork } from '@/components/longWork'
import { words } from '@/language'
import { showOutcome, tellFailure, unplaced } from '@/utils/whyFailed'

/** Converts a dataset while the user sees how far it is and may stop it. True: it is there. */
export async function convert(order: ConvertDatasetParams): Promise<boolean> {
  const { CONVERTTING, CONVERT_FAILED } = words().Analyst_Labels
  try {
    const isDone = await longWork(CONVERTTING, (signs) => OProcess.convertDataset(order, signs))
    // Only a plain false is reported. An answer that is neither true nor false ends without a
    // message, and still counts as not converted.
    if (isDone === false) showOutcome(CONVERT_FAILED, '')
    return isDone === true
  } catch (error) {
    tellFailure(CONVERT_FAILED, error, whyNotConverted(error as Error))
    return false
  }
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
  // An error with another name adds no reason of its own.
  return reasons[name] ?? ''
}
