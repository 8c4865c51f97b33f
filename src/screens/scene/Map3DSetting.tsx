/*
 * Lists the name, heading, finger action and view mode of the open scene as rows to read. The
 * setting is read from the engine through useRead, and pulling the page down reads it again. The
 * finger action comes from GLOBAL instead, and is looked up at each render.
 */
import { ScrollView } from 'react-native'
import { OScene } from '@/bridge/EngineBridge'
import { RefreshControl } from '@/components/RefreshControl'
import { SettingRow } from '@/components/Row/SettingRow'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { LayerSection } from '../layers/manager/LayerSection'
import { ScenePage } from './ScenePage'

/** What a finger does in the scene. */
function actionTitle(): string {
  const { Application, Map_Main_Menu } = words()
  // An unset action shows as a dash; whatever is set besides PANSELECT3D counts as moving the
  // scene.
  if (!GLOBAL.action3d) return '–'
  return GLOBAL.action3d === 'PANSELECT3D' ? Map_Main_Menu.TOOLS_SELECT : Application.SCENE_MOVES
}

/** The open scene in a few words. */
export function Map3DSetting() {
  const [setting, read] = useRead(() => OScene.getSetting(), [])
  const { SCENE_NAME, FOV, SCENE_OPERATION_STATUS, VIEW_MODE, SPHERICAL, BASIC_SETTING } = words().Map_Setting
  // No setting means no rows, and then the section is left out. The heading is rounded to tenths
  // before the remainder is taken, so 359.96 becomes 360 and shows as 0, not 360.
  const rows = setting && [
    { title: SCENE_NAME, value: setting.sceneNmae },
    { title: FOV, value: String((Math.round(setting.heading * 10) / 10) % 360) },
    { title: SCENE_OPERATION_STATUS, value: actionTitle() },
    { title: VIEW_MODE, value: SPHERICAL },
  ]
  return (
    <ScenePage tab={3}>
      <ScrollView refreshControl={<RefreshControl onRefresh={read} />}>
        {rows && (
          <LayerSection title={BASIC_SETTING}>
            {rows.map((row) => (
              <SettingRow key={row.title} {...row} />
            ))}
          </LayerSection>
        )}
      </ScrollView>
    </ScenePage>
  )
}
