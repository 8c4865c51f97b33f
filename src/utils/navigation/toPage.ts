import { NavigationService } from './NavigationService'
import type { Given, PageName } from './pages'

/** What a button does that leads to a page. */
export const toPage =
  <Name extends PageName>(name: Name, ...given: Given<Name>) =>
  (): void =>
    NavigationService.navigate(name, ...given)
