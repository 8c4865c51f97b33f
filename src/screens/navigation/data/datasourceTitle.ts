import { words } from '@/components/words'
import { isolated } from '@/utils/isolated'

/** Before the name of the account: the datasource that the application keeps for collected roads. */
export const ownRoads = 'default_increment_datasource@'

/** What a datasource is called where users choose one. */
export const datasourceTitle = (alias: string): string =>
  alias.startsWith(ownRoads) ? words().Application.OWN_ROADS : isolated(alias)
