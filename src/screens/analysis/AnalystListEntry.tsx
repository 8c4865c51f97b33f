import { getThemeAssets } from '@/assets'
import { Container } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { words } from '@/components/words'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageParams } from '@/utils/navigation/page'
import { overlayMethods } from './overlayMethods'

export interface AnalystListEntryParams {
  title: string
  cb: () => void
}

/** The methods of an analysis that has several. */
export function AnalystListEntry() {
  const { title, cb } = usePageParams<AnalystListEntryParams>()
  return (
    <Container scrollable headerProps={{ title, headerOnTop: true }}>
      {overlayMethods.map(({ key, icon }) => (
        <SettingRow
          key={key}
          title={words().Analyst_Methods[key]}
          icon={getThemeAssets().analyst[icon]}
          onPress={() => NavigationService.navigate('OverlayAnalystView', { method: key, cb })}
        />
      ))}
    </Container>
  )
}
