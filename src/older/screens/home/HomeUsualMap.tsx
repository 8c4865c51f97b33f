/*
 * Lists the maps that the store keeps for the current user in a row that scrolls sideways, and
 * opens the pressed one. Maps are stored by user and then by module, and the module decides which
 * screen opens.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { Thumbnails, UsualTitle } from '@/components'
import { look } from '@/components/look'
import { ChunkType } from '@/constants/ChunkType'
import { words } from '@/language'
import { type CurrentMap, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'

/** The maps that the account has used last, of all modules. */
export function HomeUsualMap() {
  // An empty name counts as none too, and falls back to the same key.
  const userName = useStore(({ user }) => user.currentUser.userName || 'Customer')
  const latest = useStore(({ map }) => map.latestMap[userName])
  // Flattens the modules into one row: two maps in one and one in another give three pairs, each
  // with its module.
  const maps = Object.entries(latest ?? {}).flatMap(([module, maps]) => maps.map((map) => ({ module, map })))
  const { Workspace_Tools } = words()
  return (
    <View>
      <UsualTitle title={Workspace_Tools.RECENTLY_USED} />
      {maps.length === 0 && <Text style={styles.none}>{Workspace_Tools.NO_MAP_USED}</Text>}
      <ScrollView horizontal showsHorizontalScrollIndicator={false}>
        {maps.map(({ module, map }) => (
          <Thumbnails key={`${module} ${map.path}`} title={map.name} btnClick={() => open(module, map)} />
        ))}
      </ScrollView>
    </View>
  )
}

/**
 * The module is set globally before either screen is opened.
 */
function open(module: string, { name = '', path = '', ...more }: CurrentMap): void {
  GLOBAL.Type = module as ChunkType
  if (module === ChunkType.MAP_3D) NavigationService.navigate('Map3D', { name })
  else {
    // The named fields come last, so they win over any of the same name in the rest.
    const wsData = { ...more, type: 'Map' as const, name, path }
    NavigationService.navigate('MapView', { wsData, mapTitle: name })
  }
}

const styles = StyleSheet.create({
  none: { paddingVertical: 12, paddingHorizontal: 16, color: look.quiet, textAlign: 'left' },
})
