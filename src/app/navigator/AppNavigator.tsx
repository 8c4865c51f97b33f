/*
 * Builds the root of the navigation: a card stack with the tabs at the bottom, then the map stacks
 * and the remaining root pages. Each change of state goes to the store as a record.
 */
import { NavigationContainer } from '@react-navigation/native'
import { useMemo } from 'react'
import { setNav, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { navRecord } from '@/utils/navigation/routes'
import type { PageName } from '../pages'
import { CardStack, type Entrance } from './CardStack'
import { mainTabs } from './mainTabs'
import { CoworkTabs, Map3DStack, MapStack } from './mapStacks'
import { innerPages, pagesIn } from './pagesIn'

/** Pages that lie left of an open map when the device is held across. */
const fromLeft: ReadonlySet<string> = new Set<PageName>(['NavigationView', 'PointAnalyst'])

const entranceOf = (name: string): Entrance => {
  // Before `getDevice` is set this is undefined, and pages come from the right.
  const isAcross = GLOBAL.getDevice?.().orientation.startsWith('LANDSCAPE')
  return isAcross && fromLeft.has(name) ? 'from-left' : 'from-right'
}

NavigationService.setFrames(innerPages)
const rootPages = pagesIn('root')
const stacks = Object.entries({ MapStack, Map3DStack, CoworkTabs }).map(([name, component]) => ({
  name,
  component,
}))

/** All pages of the application. `tabModules` are the tabs after Home. */
export function AppNavigator({ tabModules }: { tabModules: readonly unknown[] }) {
  // `mainTabs` returns a new component at each call, and React would mount the tabs afresh and
  // lose their state. Callers must therefore pass the same array as long as the tabs don't change.
  const cards = useMemo(
    () => [{ name: 'Tabs', component: mainTabs(tabModules) }, ...stacks, ...rootPages],
    [tabModules],
  )
  return (
    <NavigationContainer
      ref={NavigationService.setTopLevelNavigator}
      documentTitle={{ enabled: false }}
      onStateChange={(state) => state && store.dispatch(setNav(navRecord(state)))}
    >
      <CardStack pages={cards} entranceOf={entranceOf} />
    </NavigationContainer>
  )
}
