import { OProcess } from '@/bridge/EngineBridge'
import { isMeant } from '@/components/isMeant'
import { words } from '@/language'

type Place = Parameters<typeof OProcess.isFarFromCoordSys>

/** Asks when data lie far from the area that a system is made for. False: another one is wanted. */
export async function mayLieThere(...place: Place): Promise<boolean> {
  if (!(await OProcess.isFarFromCoordSys(...place))) return true
  return isMeant(words().Application.FAR_SYSTEM)
}
