import type { DatumPurpose } from '@/screens/ar/afterDatum'
import { arHere } from '@/screens/ar/arHere'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Given, PageName } from '@/utils/navigation/pages'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

/** Hands the camera over to a page that works in its picture. The map takes it back by itself. */
export async function openWithCamera<Name extends PageName>(
  page: Name,
  ...given: Given<Name>
): Promise<void> {
  const { setToolbarVisible, removeAIDetect } = ToolbarDispatcher.getParams()
  await setToolbarVisible?.(false)
  removeAIDetect?.(true)
  NavigationService.navigate(page, ...given)
}

/** Such a page needs to know how the device is held. */
export async function openInCamera<Name extends PageName>(page: Name, ...given: Given<Name>): Promise<void> {
  if (await arHere()) await openWithCamera(page, ...given)
}

/** First the user says where the device stands; then the page opens that works there. */
export async function openAtDatum(purpose: DatumPurpose): Promise<void> {
  if (!(await arHere())) return
  GLOBAL.EnterDatumPointType = purpose
  await openWithCamera('EnterDatumPoint')
}
