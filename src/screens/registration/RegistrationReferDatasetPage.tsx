/*
 * Lets the user choose the reference data and goes on to the page with the maps. Datasets of every
 * type that datasetsToChoose yields are offered, with no filter as in the first step. The choice
 * is left in GLOBAL for RegistrationPage.
 */
import type { ChosenDatasets } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { DatasetChoice } from './DatasetChoice'
import { datasetsToChoose, isChosen } from './datasetsToChoose'

/** The second step of a registration: which data show where the others belong. */
export function RegistrationReferDatasetPage() {
  const { Analyst_Labels } = words()
  const list = async () => {
    const groups = await datasetsToChoose()
    // Written into the groups themselves: true for what the first step chose, false for the rest.
    for (const dataset of groups.flatMap(({ data }) => data))
      dataset.hasSelect = isChosen(GLOBAL.RectifyDatasetInfo, dataset)
    return groups
  }
  function goOn(chosen: ChosenDatasets[]) {
    GLOBAL.RectifyReferDatasetInfo = chosen
    NavigationService.navigate('RegistrationPage')
  }
  return (
    <DatasetChoice
      title={Analyst_Labels.REGISTRATION_REFER_DATASET_ADD}
      next={Analyst_Labels.REGISTRATION}
      missing={Analyst_Labels.REGISTRATION_NOT_SETLECT_REFER_DATASET}
      list={list}
      onConfirm={goOn}
    />
  )
}
