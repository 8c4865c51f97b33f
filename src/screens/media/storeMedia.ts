import { OMediaCollector } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { store } from '@/store'
import { showOutcome, tellFailure } from '@/utils/whyFailed'

/** "map" when nobody knows; "own" when pictures from the album should say it themselves. */
export type Place = [longitude: number, latitude: number] | 'map' | 'own'

export interface MediaTarget {
  datasourceAlias: string
  datasetName: string
}

/**
 * Puts photos and films on the map. `place`: where they were taken, otherwise where the device is. `mediaName`: what the
 * object is called, otherwise by its time. `remark`: what else is to be said of its place. What can't be stored is said, and can be tried again.
 */
export async function storeMedia(
  { datasourceAlias, datasetName }: MediaTarget,
  mediaPaths: string[],
  place?: Place,
  mediaName?: string,
  remark = '',
): Promise<boolean> {
  const { Application, Prompt } = words()
  /** Answers what is to be said about their place. */
  const add = async (at: Place | undefined, said = '') => {
    const target = { datasourceName: datasourceAlias, datasetName }
    if (!(await OMediaCollector.addMedia({ ...target, mediaPaths, mediaName, place: at })))
      throw new Error('Nothing was stored')
    return said
  }
  const { PHOTO_HERE, PHOTO_UNPLACED } = Application
  try {
    const said = await add(place, place === 'map' ? PHOTO_UNPLACED : remark)
      .catch(after('Unplaced', () => add(undefined, PHOTO_HERE)))
      .catch(after('PositionError', () => add('map', PHOTO_UNPLACED)))
    const outcome = mediaName ? `${mediaName}:${Prompt.SAVE_SUCCESSFULLY}` : Prompt.COLLECT_SUCCESS
    showOutcome(outcome, said)
  } catch (error) {
    tellFailure(Prompt.SAVE_FAILED, error)
    return false
  }
  await followTour()
  return true
}

const after =
  <T>(name: string, next: () => Promise<T>) =>
  (error: Error) => {
    if (error.name !== name) throw error
    return next()
  }

/** What is stored stays stored, whatever becomes of the line that joins a tour. */
async function followTour(): Promise<void> {
  const { name } = store.getState().layers.currentLayer
  try {
    if (await OMediaCollector.isTourLayer(name)) await OMediaCollector.updateTour(name)
  } catch (error) {
    console.warn(`The line of a tour stays as it was: ${error}`)
  }
}
