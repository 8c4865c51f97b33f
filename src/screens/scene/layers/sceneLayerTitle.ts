import { words } from '@/language'
import type { SceneLayer } from '@/store'

/** How a layer of a scene is called for its user. */
export const sceneLayerTitle = ({ name }: SceneLayer): string =>
  name === 'World' ? words().Application.WORLD_ON_DEVICE : name
