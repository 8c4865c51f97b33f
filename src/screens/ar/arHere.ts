import { arAbility } from '@/bridge/EngineBridge'
import { Toast } from '@/utils/toast'
import { whyNoPicture } from './whyNoPicture'

/** Whether things can stand in the camera's picture here. When they can't, the user learns exactly what is lacking. */
export async function arHere(): Promise<boolean> {
  const { fault } = await arAbility()
  if (fault) Toast.show(whyNoPicture(fault), { duration: 5000 })
  return !fault
}
