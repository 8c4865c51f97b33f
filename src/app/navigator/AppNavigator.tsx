import { NavigationContainer } from '@react-navigation/native'
import { useMemo } from 'react'
import { setNav, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { navRecord } from '@/utils/navigation/routes'
import { routes } from '../routes'
import { CardStack, type Entrance } from './CardStack'
import { mainTabs } from './mainTabs'
import { CoworkTabs, Map3DStack, MapStack } from './mapStacks'
import { pageNamed } from './pageNamed'

/** Pages that lie left of an open map when the device is held across. */
const fromLeft = ['NavigationView', 'PointAnalyst']

const entranceOf = (name: string): Entrance => {
  const isAcross = GLOBAL.getDevice?.().orientation.startsWith('LANDSCAPE')
  return isAcross && fromLeft.includes(name) ? 'from-left' : 'from-right'
}

const frames = { MapStack, Map3DStack, CoworkTabs }
const isFrame = (name: string): name is keyof typeof frames => name in frames

/** All pages of the application. `tabModules` are the tabs after Home. */
export function AppNavigator({ tabModules }: { tabModules: readonly unknown[] }) {
  const cards = useMemo(
    () =>
      routes.map(({ name, swipe }) => ({
        name,
        swipe,
        component: name === 'Tabs' ? mainTabs(tabModules) : isFrame(name) ? frames[name] : pageNamed(name),
      })),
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
