import type { SystemFacts as Facts } from '@/bridge/EngineBridge'
import { Container } from '@/components'
import { words } from '@/language'
import { usePageParams } from '@/utils/navigation/page'
import { SystemFacts } from './SystemFacts'

export interface SourceCoordsParams {
  paramsData: Facts
}

/** The coordinate system that a dataset is in. */
export function SourceCoordsPage() {
  const { paramsData } = usePageParams<SourceCoordsParams>()
  return (
    <Container scrollable headerProps={{ title: words().Analyst_Labels.PROJECTION_SOURCE_COORDS }}>
      {paramsData && <SystemFacts {...paramsData} />}
    </Container>
  )
}
