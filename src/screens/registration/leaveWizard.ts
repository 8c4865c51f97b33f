import { NavigationService } from '@/utils/navigation/NavigationService'

const repeat = 1500
let last = Number.NEGATIVE_INFINITY

/** Closes the first page of the wizard and all above it. A second tap means the same wish. */
export function leaveWizard(): void {
  const now = performance.now()
  if (now - last < repeat) return
  last = now
  NavigationService.goBack('RegistrationDatasetPage')
}
