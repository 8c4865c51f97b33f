/*
 * Runs the registration through RectifyForm, adding the transformation mode from GLOBAL to the
 * order that the form hands over.
 */
import { ORectifyView, TransformationMode } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { RectifyForm } from './RectifyForm'

/** Registers the chosen datasets by the control points that have been placed. */
export function RegistrationExecutePage() {
  // Falls back to OFFSET when no mode is set, as the pair check in RegistrationPage does.
  const transformationMode = GLOBAL.RegistrationArithmeticMode ?? TransformationMode.OFFSET
  return (
    <RectifyForm
      title={words().Analyst_Labels.REGISTRATION_EXECUTE}
      register={(order, options) =>
        ORectifyView.rectifyRasterDirectByDataset({ ...order, transformationMode }, options)
      }
      onDone={() => NavigationService.goBack('RegistrationExecutePage')}
    />
  )
}
