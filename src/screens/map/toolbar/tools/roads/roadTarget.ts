import type { RoadDataset } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { datasetTitle } from '../../../datasetTitle'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** The dataset that takes the collected roads. */
    INCREMENT_DATA?: RoadDataset
  }
}

export const isTarget = ({ datasourceName, datasetName }: RoadDataset): boolean =>
  GLOBAL.INCREMENT_DATA?.datasetName === datasetName &&
  GLOBAL.INCREMENT_DATA.datasourceName === datasourceName

/** What people call the dataset that takes roads; empty without one. */
export const targetTitle = (): string => {
  const { datasetName, datasourceName } = GLOBAL.INCREMENT_DATA ?? {}
  return datasetName === undefined ? '' : datasetTitle(datasetName, datasourceName)
}

/** The dataset that takes roads. Without one the user is told to choose it. */
export function roadTarget(): RoadDataset | undefined {
  if (!GLOBAL.INCREMENT_DATA) Toast.show(words().Prompt.SELECT_LINE_DATASET)
  return GLOBAL.INCREMENT_DATA
}
