import { GLOBAL } from '@/utils/GLOBAL'
import type { PageName } from '../pages'
import { type CardPage, CardStack, type Entrance } from './CardStack'
import { pageNamed } from './pageNamed'
import { TabPages } from './TabPages'

const cards = (...names: PageName[]): CardPage[] =>
  names.map((name) => ({ name, component: pageNamed(name) }))

const besideMap = (): Entrance =>
  GLOBAL.getDevice?.().orientation.includes('LANDSCAPE') ? 'from-right' : 'fade'

const mapPages = cards('MapView', 'LayerManager', 'LayerAttribute', 'MapSetting')
const scenePages = cards('Map3D', 'Layer3DManager', 'LayerAttribute3D', 'Map3DSetting')

/** An open map and the pages that work beside it. */
export const MapStack = () => <CardStack pages={mapPages} entranceOf={besideMap} />
export const Map3DStack = () => <CardStack pages={scenePages} entranceOf={besideMap} />

const coworkPages = [
  { name: 'Chat', component: pageNamed('Chat') },
  { name: 'CoworkMapStack', component: MapStack },
]
/** People who talk about a map and work on it together. The map is built when it is first shown. */
export const CoworkTabs = () => <TabPages pages={coworkPages} build="visited" />
