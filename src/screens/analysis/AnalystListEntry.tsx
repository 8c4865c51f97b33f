import { Container } from '@/components'
import { ConstToolType } from '@/constants/ConstToolType'
import { useStore } from '@/store'
import { usePageParams } from '@/utils/navigation/page'
import { AnalystEntryData } from './AnalystEntryData'
import { AnalystListItem } from './components/AnalystListItem'
import { isNetworkAnalysis } from './networkModes'

const { MAP_ANALYSIS_ONLINE_ANALYSIS } = ConstToolType

export interface AnalystListEntryParams {
  /** The analysis; by default those that a GIS server does. */
  type?: string
  title: string
  cb: () => void
}

/** The methods of an analysis that has several. */
export function AnalystListEntry() {
  const { type = MAP_ANALYSIS_ONLINE_ANALYSIS, title, cb } = usePageParams<AnalystListEntryParams>()
  const language = useStore(({ setting }) => setting.language)
  const entries = isNetworkAnalysis(type)
    ? AnalystEntryData.getLocalAnalystEntryData(language, type)
    : type === MAP_ANALYSIS_ONLINE_ANALYSIS
      ? AnalystEntryData.getOnlineAnalystData(language)
      : AnalystEntryData.getOverlayAnalystData(language)
  return (
    <Container scrollable headerProps={{ title, headerOnTop: true }}>
      {entries.map(({ key, title, image, action }) => (
        <AnalystListItem key={key} title={title} icon={image} onPress={() => action(cb)} />
      ))}
    </Container>
  )
}
