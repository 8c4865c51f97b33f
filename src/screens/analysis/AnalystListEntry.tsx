import { getThemeAssets } from '@/assets'
import { Container } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageParams } from '@/utils/navigation/page'
import { serverAnalyses } from './onServer/serverAnalyses'
import { overlayMethods } from './overlayMethods'

export interface AnalystListEntryParams {
  /** "MAP_ANALYSIS_ONLINE_ANALYSIS": those that a GIS server does. */
  type?: string
  title: string
  cb: () => void
}

/** The methods of an analysis that has several. */
export function AnalystListEntry() {
  const { type, title, cb } = usePageParams<AnalystListEntryParams>()
  const methods = type === ConstToolType.MAP_ANALYSIS_ONLINE_ANALYSIS ? serverAnalyses : overlayMethods
  return (
    <Container scrollable headerProps={{ title, headerOnTop: true }}>
      {methods.map(({ key, icon, ...method }) => (
        <SettingRow
          key={key}
          title={words().Analyst_Methods[key]}
          icon={getThemeAssets().analyst[icon]}
          onPress={() =>
            'type' in method
              ? NavigationService.navigate('OnlineAnalystView', { type: method.type, cb })
              : NavigationService.navigate('OverlayAnalystView', { method: key, cb })
          }
        />
      ))}
    </Container>
  )
}
