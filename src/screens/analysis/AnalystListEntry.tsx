/*
 * Lists the methods of one analysis and passes the caller's callback on to the one that is
 * pressed.
 */
import { Container } from '@/components'
import { ConstToolType } from '@/constants/ConstToolType'
import { useStore } from '@/store'
import { AnalystEntryData } from './AnalystEntryData'
import { AnalystListItem } from './components/AnalystListItem'
import { isNetworkAnalysis } from './networkModes'

const { MAP_ANALYSIS_ONLINE_ANALYSIS } = ConstToolType

interface AnalystListEntryProps {
  /** The analysis; by default those that a GIS server does. */
  type?: string
  title: string
  cb?: () => void
}

/** The methods of an analysis that has several. */
export function AnalystListEntry({ type = MAP_ANALYSIS_ONLINE_ANALYSIS, title, cb }: AnalystListEntryProps) {
  // Read through the hook so that a change of language renders the list again with new titles.
  const language = useStore(({ setting }) => setting.language)
  // The order matters: whatever is neither a network analysis nor the online one gets the overlay
  // methods, so a further kind of analysis needs its own branch before that.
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
