import { arAbility } from '@/bridge/EngineBridge'
import { isMotionAllowed } from '@/platform/motion'
import { Toast } from '@/utils/toast'
import { whyNoPicture } from './whyNoPicture'

/** Whether things can stand in the camera's picture here. When they can't, the user learns exactly what is lacking. */
export async function arHere(): Promise<boolean> {
  // Nothing may come before it in the tap. Where nobody was asked, the page does it with a button.
  const asked = isMotionAllowed().catch(() => true)
  const { kind, fault } = await arAbility()
  const lack = kind === 'sensors' && !(await asked) ? 'motion_denied' : fault
  if (lack) Toast.show(whyNoPicture(lack), { duration: 5000 })
  return !lack
}
