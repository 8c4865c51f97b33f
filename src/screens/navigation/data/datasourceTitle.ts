import { ownRoads } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { marksTitle } from '@/screens/map/marksTitle'
import { serviceTitle } from '@/screens/mine/baseMaps/baseMapTitle'
import { isolated } from '@/utils/isolated'

/** What a datasource is called where users choose one. */
export const datasourceTitle = (alias: string): string =>
  alias.startsWith(ownRoads)
    ? words().Application.OWN_ROADS
    : (marksTitle(alias) ?? serviceTitle(alias) ?? isolated(alias))
