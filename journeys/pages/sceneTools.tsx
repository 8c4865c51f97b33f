/*
 * Shows the quarter inside the application's own navigator, store and toolbar, and records which
 * towers are touched. Opening makes the scene, mounts the page, waits for the view, opens the
 * scene in it and only then connects the listener and starts the tool. The street is made
 * separately, on top of the same quarter, for work that needs a road. Touches arrive in a shared
 * array which nothing here clears.
 */
import { NavigationContainer } from '@react-navigation/native'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { CardStack } from '../../src/app/navigator/CardStack'
import { OScene, OVSceneView, roadName } from '../../src/bridge/EngineBridge'
import { SurfaceView } from '../../src/components'
import { DatasetType } from '../../src/engine/codes/DatasetType'
import { FieldType } from '../../src/engine/codes/FieldType'
import { plainField } from '../../src/engine/data/plainField'
import { wgs84 } from '../../src/engine/geometry/crs'
import { slot } from '../../src/screens/map/slot'
import { ToolBar } from '../../src/screens/map/toolbar/ToolBar'
import { toolNamed } from '../../src/screens/map/toolbar/toolNamed'
import { store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'
import { scene } from './scene'

/** Names of the towers that touches have told, the last one last. */
const touched: unknown[] = []

/**
 * The touched array is handed out itself and not as a copy, so a reader sees later touches too.
 */
const sceneTools = {
  touched,
  /** The quarter, and a street from Ash to Birch that ends well before Cedar. Nobody has built a network of it. */
  async makeStreet() {
    await scene.make()
    const { data, account } = await scene.engine()
    const path = `${account}/Data/Datasource/Street.pqb`
    await data.createDatasource(path)
    await data.openDatasource(path)
    // The line runs about 22 m south of the towers, whose fronts are at 50.005. It is about 143 m
    // long and ends within the width of Birch, some 120 m before Cedar begins at 10.007.
    const coordinates = [
      [10.0033, 50.0048],
      [10.0053, 50.0048],
    ]
    // The field for the road name is declared, but the one feature gives no value for it.
    const fields = [plainField(roadName, FieldType.TEXT)]
    await data.createDataset(path, { name: 'Roads', type: DatasetType.LINE, crs: wgs84, fields }, [
      { geometry: { type: 'LineString', coordinates }, values: {} },
    ])
    await data.closeDatasource(path)
  },
  /** Three towers in a row across the screen, seen from above, and the toolbar over them. */
  async open() {
    await scene.make()
    document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
    document.body.innerHTML = '<div id="frame" style="position:fixed;inset:0;display:flex"></div>'
    // The page component is built inside the promise so that the view can resolve it. Everything
    // after this needs the view, above all the stage, which is taken as present further down.
    await new Promise((shown) => {
      const component = () => (
        <div style={{ position: 'absolute', inset: 0, display: 'flex' }}>
          <OVSceneView onGetScene={shown} />
          <SurfaceView ref={slot('MapSurfaceView')} />
          <ToolBar screen={{}} />
        </div>
      )
      createRoot(document.getElementById('frame')!).render(
        <Provider store={store}>
          <NavigationContainer>
            <CardStack pages={[{ name: 'Map3D', component }]} entranceOf={() => 'from-right'} />
          </NavigationContainer>
        </Provider>,
      )
    })
    await OScene.openScence('Quarter')
    const { stage } = await scene.sceneSession()
    // Above the middle of Birch, looking straight down, so that Ash and Cedar lie at equal
    // distances to the left and right.
    await stage!.goTo({ x: 10.00525, y: 50.00525, z: 730, heading: 0, pitch: -90 }, 0)
    GLOBAL.openWorkspace = true
    // The callback is in place before listening starts, so that no touch goes unrecorded. The void
    // keeps it from returning the new length of the array.
    await OScene.addAttributeListener({ callback: ({ name }) => void touched.push(name) })
    await OScene.setListener()
    await OScene.getAttribute()
    // If no tool has this name, nothing is started and open still resolves.
    await (await toolNamed('tool3DModule'))?.action()
  },
}

export type SceneTools = typeof sceneTools
Object.assign(globalThis, { sceneTools })
