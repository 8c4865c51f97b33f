/*
 * Draws a column of buttons: two lead to a file list, one to the screen for a new datasource. The
 * file list gets `show` as its callback, which turns the chosen path into what the map screen
 * needs.
 */
import { StyleSheet, View } from 'react-native'
import { EngineType } from '@/bridge/EngineBridge'
import { TextBtn } from '@/components'
import { words } from '@/language'
import { extension, lastName } from '@/platform/files/path'
import type { MapViewParams } from '@/screens/map/MapViewParams'
import { NavigationService } from '@/utils/navigation/NavigationService'

function show(server: string): void {
  // Takes off only the last ending: `a.b.pqb` becomes `a.b`.
  const alias = lastName(server).replace(/\.[^.]*$/, '')
  const wsData: MapViewParams['wsData'] =
    extension(server) === 'pqb'
      ? {
          ...{ type: 'Datasource', mapName: alias, layerIndex: 0 },
          DSParams: { server, alias, engineType: EngineType.PQB },
        }
      : { type: 'Workspace', DSParams: { server } }
  NavigationService.navigate('MapView', { wsData, mapTitle: alias })
}

/**
 * Without a type, the list is opened with `type` undefined.
 */
const choose = (title: string, type?: string) =>
  NavigationService.navigate('WorkspaceFileList', { title, type, cb: show })

/**
 * Each way is handed its own title, so that button and file list bear the same text.
 */
function ways(): [title: string, open: (title: string) => void][] {
  const { Workspace_Pages, Profile } = words()
  return [
    [Workspace_Pages.CHOOSE_WORKSPACE, (title) => choose(title, 'WORKSPACE')],
    [Workspace_Pages.CHOOSE_DATASOURCE, (title) => choose(title)],
    [Profile.NEW_DATASOURCE, () => NavigationService.navigate('NewDSource')],
  ]
}

/** Opens what lies on the device. */
export const OffLineList = () => (
  <View style={styles.list}>
    {ways().map(([title, open]) => (
      <TextBtn key={title} btnText={title} btnClick={() => open(title)} />
    ))}
  </View>
)

const styles = StyleSheet.create({ list: { alignItems: 'flex-start' } })
