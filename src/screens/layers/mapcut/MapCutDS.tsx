import { useState } from 'react'
import { getPublicAssets } from '@/assets'
import { Container, TextBtn } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { words } from '@/language'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { NavigationService } from '@/utils/navigation/NavigationService'

interface MapCutDSProps {
  /** Aliases to choose from. */
  data: string[]
  /** Gets the chosen alias, or nothing when the user went back. */
  cb: (alias?: string) => void
}

/** Asks which datasource gets what is cut. A new one is made once it is needed. */
export function MapCutDS({ data, cb }: MapCutDSProps) {
  const [aliases, setAliases] = useState(data)
  const { MAP_CLIP, NEW_DATASOURCE } = words().Map_Main_Menu

  function answer(alias?: string) {
    cb(alias)
    NavigationService.goBack('MapCutDS')
  }
  const nameNew = () =>
    NavigationService.navigate('InputPage', {
      ...{ headerTitle: NEW_DATASOURCE, type: 'name' },
      cb(name: string) {
        NavigationService.goBack('InputPage')
        setAliases((last) => [...new Set([...last, name])])
      },
    })
  return (
    <Container
      scrollable
      headerProps={{
        title: MAP_CLIP,
        headerOnTop: true,
        headerRight: <TextBtn btnText={NEW_DATASOURCE} btnClick={nameNew} />,
        backAction: () => answer(),
      }}
    >
      {aliases.map((alias) => (
        <SettingRow
          key={alias}
          icon={getPublicAssets().navigation.icon_datasource}
          title={datasourceTitle(alias)}
          withArrow={false}
          onPress={() => answer(alias)}
        />
      ))}
    </Container>
  )
}
