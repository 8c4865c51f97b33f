import { NavigationService } from '@/utils/navigation/NavigationService'

/** Closes the first page of the wizard and all above it. */
export const leaveWizard = () => NavigationService.goBack('RegistrationDatasetPage')
