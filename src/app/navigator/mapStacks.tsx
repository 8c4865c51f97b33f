import { GLOBAL } from '@/utils/GLOBAL'
import { MapStackNavigator } from '@/utils/navigation/MapStackNavigator'
import { CardStack, type Entrance } from './CardStack'
import { pagesIn } from './pagesIn'
import { TabPages } from './TabPages'

const besideMap = (): Entrance =>
  GLOBAL.getDevice?.().orientation.includes('LANDSCAPE') ? 'from-right' : 'fade'

const mapPages = pagesIn('MapStack')
const scenePages = pagesIn('Map3DStack')

/** An open map and the pages that work beside it. */
export const MapStack = () => (
  <CardStack ref={MapStackNavigator.setTopLevelNavigator} pages={mapPages} entranceOf={besideMap} />
)
export const Map3DStack = () => <CardStack pages={scenePages} entranceOf={besideMap} />

const coworkPages = [...pagesIn('CoworkTabs'), { name: 'CoworkMapStack', component: MapStack }]
/** People who talk about a map and work on it together. The map is built when it is first shown. */
export const CoworkTabs = () => <TabPages pages={coworkPages} build="visited" />
