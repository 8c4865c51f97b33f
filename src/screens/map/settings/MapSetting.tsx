/*
 * Lists the groups of map settings and opens the one tapped. The rows are the thematic map
 * settings, followed by the AR ones for the two AR modules. During joint work a switch for syncing
 * in real time stands below them; it goes straight to CoworkSession instead of opening a page. A
 * tap runs `open` inside `attempt`, and a tap beside the page leads back to the map.
 */
import { ScrollView, StyleSheet } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Container } from '@/components'
import { look } from '@/components/look'
import { SettingRow } from '@/components/Row/SettingRow'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { ChunkType } from '@/constants/ChunkType'
import { CoworkSession } from '@/conversation'
import { words } from '@/language'
import { getMapARSettings, getThematicMapSettings, type ListEntry } from '@/store/settingMenus'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { useCowork } from '../../cowork/useCowork'
import { MapToolbar } from '../MapToolbar'
import { useCurrentMapModule } from '../mapModule'
import { toolNamed } from '../toolbar/toolNamed'
import { attempt } from './attempt'

/** The groups of settings of the open map. */
export function MapSetting({ type }: { type?: string }) {
  const module = useCurrentMapModule()
  const isCowork = useCowork(({ coworkId }) => coworkId !== '')
  const isRealTime = useCowork((session) => session.isRealTime)
  // There may be no current module; then this is false and the AR groups are left out.
  const findsThings = module?.key === ChunkType.MAP_AR || module?.key === ChunkType.MAP_AR_ANALYSIS
  const entries = [...getThematicMapSettings(), ...(findsThings ? getMapARSettings() : [])]
  return (
    <Container
      style={styles.page}
      headerProps={{ title: module?.chunk?.title, withoutBack: true, titleAtStart: true }}
      bottomBar={<MapToolbar type={type} initIndex={3} />}
      onOverlayPress={() => NavigationService.navigate('MapView')}
    >
      <ScrollView>
        {entries.map((entry) => (
          <SettingRow
            key={entry.title}
            icon={entry.leftImage}
            title={entry.title}
            onPress={() => void attempt(() => open(entry))}
          />
        ))}
        {isCowork && (
          <SwitchRow
            icon={getThemeAssets().setting.icon_horizontal_screen}
            title={words().Map_Setting.REAL_TIME_SYNC}
            value={isRealTime}
            onChange={CoworkSession.setIsRealTime}
          />
        )}
      </ScrollView>
    </Container>
  )
}

/**
 * The legend is tested first, so an action of its own entry would not be used. Otherwise the
 * entry's action wins, and an entry without one opens a settings page that is found by its title.
 * Titles are compared in the language in use, so the entries have to be worded in that same
 * language.
 */
async function open({ title, action }: ListEntry) {
  // The legend is set up with the map in view.
  if (title === words().Map_Settings.LEGEND_SETTING) return (await toolNamed('legendModule'))?.action()
  if (action) return action()
  NavigationService.navigate('SecondMapSettings', { title })
}

const styles = StyleSheet.create({
  page: { backgroundColor: look.surface },
})
