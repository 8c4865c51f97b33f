/*
 * Shows the facts about one coordinate system on a scrolling page by spreading the object it gets
 * into SystemFacts; without that object only the titled frame appears.
 */
import type { SystemFacts as Facts } from '@/bridge/EngineBridge'
import { Container } from '@/components'
import { words } from '@/language'
import { SystemFacts } from './SystemFacts'

interface SourceCoordsPageProps {
  paramsData: Facts
}

/** The coordinate system that a dataset is in. */
export function SourceCoordsPage({ paramsData }: SourceCoordsPageProps) {
  return (
    <Container scrollable headerProps={{ title: words().Analyst_Labels.PROJECTION_SOURCE_COORDS }}>
      {paramsData && <SystemFacts {...paramsData} />}
    </Container>
  )
}
