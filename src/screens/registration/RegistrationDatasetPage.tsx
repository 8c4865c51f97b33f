/*
 * Lets the user choose the datasets to be moved, then branches: page type 1 goes on to a saved
 * registration, any other value to the choice of reference data. The choice isn't passed along in
 * the navigation but left in GLOBAL, where the later steps read it.
 */
import { type ChosenDatasets, DatasetType } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { DatasetChoice } from './DatasetChoice'
import { type ChoiceGroup, datasetsToChoose, isChosen } from './datasetsToChoose'

interface RegistrationDatasetPageProps {
  /** 1: a saved registration is applied. */
  pageType?: number
  /** Whose saved registrations are offered then. */
  userName?: string
}

const { POINT, LINE, Network, REGION, POINT3D, LINE3D, REGION3D, CAD } = DatasetType
const kinds: number[] = [POINT, LINE, Network, REGION, POINT3D, LINE3D, REGION3D, CAD]

/** The first step of a registration: which data lie in the wrong place. */
export function RegistrationDatasetPage({ pageType, userName }: RegistrationDatasetPageProps) {
  const { Analyst_Labels } = words()
  const isFast = pageType === 1

  // Both GLOBAL values must be set before navigating. chosen alone isn't searched for CAD: the
  // types are looked up in the groups, and one chosen CAD dataset is enough to take the LINE and
  // QUADRATIC modes off the arithmetic page.
  function goOn(chosen: ChosenDatasets[], groups: readonly ChoiceGroup[]) {
    GLOBAL.IsHaveCadDataset = groups.some(({ data }) =>
      data.some((dataset) => dataset.datasetType === CAD && isChosen(chosen, dataset)),
    )
    GLOBAL.RectifyDatasetInfo = chosen
    if (isFast) NavigationService.navigate('RegistrationFastPage', { userName })
    else NavigationService.navigate('RegistrationReferDatasetPage')
  }
  return (
    <DatasetChoice
      title={Analyst_Labels.REGISTRATION_DATASET}
      next={isFast ? Analyst_Labels.REGISTRATION : Analyst_Labels.REGISTRATION_REFER_DATASET_ADD}
      missing={Analyst_Labels.REGISTRATION_NOT_SETLECT_DATASET}
      list={() => datasetsToChoose(({ datasetType }) => kinds.includes(datasetType))}
      onConfirm={goOn}
    />
  )
}
