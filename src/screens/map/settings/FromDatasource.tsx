/*
 * Lists the map's datasources and copies the coordinate system of the one tapped. The alias gives
 * the row its key and title, while the copying call is told the server and the engine type.
 */
import { ScrollView } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { EmptyView } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { useReadList } from '@/components/useRead'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { copySystem } from './copySystem'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'

export function FromDatasource({ title, cb }: SettingsParams) {
  // As long as this is undefined, neither rows nor the empty view appear, so a slow read doesn't
  // look like an empty result.
  const [datasources] = useReadList(async () => OMap.getDatasources(), [])
  return (
    <SettingsFrame title={title}>
      {datasources?.length === 0 && <EmptyView />}
      <ScrollView>
        {datasources?.map(({ alias, server, engineType }) => (
          <SettingRow
            key={alias}
            title={datasourceTitle(alias)}
            withArrow={false}
            onPress={() =>
              void copySystem(async () => OMap.copyPrjCoordSysFromDatasource(server, engineType), cb)
            }
          />
        ))}
      </ScrollView>
    </SettingsFrame>
  )
}
