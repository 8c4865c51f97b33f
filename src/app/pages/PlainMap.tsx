/*
 * Shows a bare map view and, once the view hands over its instance, opens the entries the page was
 * given; without entries nothing is opened.
 */
import { OMap, OVMapView } from '@/bridge/EngineBridge'
import { Container } from '@/components'
import { openMap, openWorkspace, store } from '@/store'
import { usePageParams } from '@/utils/navigation/page'
import type { MapViewParams, WorkspaceDataEntry } from '../mapModules/Chunk'

/** The map alone, until its screen is there. */
export function PlainMap() {
  const { mapTitle, wsData = [] } = usePageParams<MapViewParams>()
  return (
    <Container headerProps={{ title: mapTitle }}>
      <OVMapView onGetInstance={() => void openAll(wsData)} />
    </Container>
  )
}

async function openAll(entries: WorkspaceDataEntry[]): Promise<void> {
  // Each entry is awaited before the next, so the given order is kept, and one that fails leaves
  // those after it unopened.
  for (const entry of entries) {
    if (entry.type === 'Workspace') await store.dispatch(openWorkspace(entry.DSParams))
    if (entry.type === 'Map') await store.dispatch(openMap(entry))
    if (entry.type === 'Datasource') await OMap.openDatasource(entry.DSParams, entry.layerIndex)
  }
}
