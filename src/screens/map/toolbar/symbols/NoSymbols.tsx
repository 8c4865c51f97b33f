import { EmptyView } from '@/components'
import { words } from '@/language'
import { noData } from '@/utils/whyEmpty'
import { mapWays } from '../../mapModule'

/** In place of symbols to draw with: names the tab that has some. */
export function NoSymbols({ isRecent }: { isRecent: boolean }) {
  const { PLOT, COLLECTION, COLLECTION_SYMBOL, COLLECTION_GROUP } = words().Map_Main_Menu
  const tool = mapWays().hasPlots ? PLOT : COLLECTION
  return <EmptyView title={noData(tool, isRecent ? COLLECTION_SYMBOL : COLLECTION_GROUP)} />
}
