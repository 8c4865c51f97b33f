import { OScene, OVMapView, OVSceneView } from '@/bridge/EngineBridge'
import { Container } from '@/components'
import { words } from '@/language'

/** The open map, or the scene that goes with it, and nothing else. */
export function Map2Dto3D({ mapIs3D = false }: { mapIs3D?: boolean }) {
  const { Map_Module, Map_Label } = words()
  const showScene = () =>
    void OScene.open3DNavigationMap().catch((error) => console.warn(`There is no scene to show: ${error}`))
  return (
    <Container headerProps={{ title: mapIs3D ? Map_Module.MAP_3D : Map_Module.MAP_NAVIGATION }}>
      {mapIs3D ? <OVSceneView aria-label={Map_Label.SCENE} onGetScene={showScene} /> : <OVMapView />}
    </Container>
  )
}
