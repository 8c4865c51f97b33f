import { OScene } from '@/bridge/EngineBridge'
import { NavigationService } from '@/utils/navigation/NavigationService'

/** Shows the scene, and a layer of it as a whole. */
export async function flyTo(name: string): Promise<void> {
  NavigationService.navigate('Map3D')
  await OScene.ensureVisibleLayer(name)
}
