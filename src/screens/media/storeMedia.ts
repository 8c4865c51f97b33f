import { OMediaCollector } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import type { PositionError } from '@/platform/position'
import { store } from '@/store'
import { showOutcome, whyNotKept } from '../mine/whyFailed'

export type Place = [longitude: number, latitude: number] | 'map'

export interface MediaTarget {
  datasourceAlias: string
  datasetName: string
}

/**
 * Puts photos and films on the map. `place`: longitude and latitude of the device when they were taken; "map" when nobody
 * knows.
 * `mediaName`: what the object is called, otherwise by its time. What can't be stored is said, and can be tried again.
 */
export async function storeMedia(
  { datasourceAlias, datasetName }: MediaTarget,
  mediaPaths: string[],
  place?: Place,
  mediaName?: string,
): Promise<boolean> {
  const { Application, Prompt } = words()
  const add = (at?: Place) =>
    OMediaCollector.addMedia({
      ...{ datasourceName: datasourceAlias, datasetName },
      ...{ mediaPaths, mediaName, place: at },
    })
  try {
    let isPlaced = place !== 'map'
    const isStored = await add(place).catch((error: PositionError) => {
      if (error.name !== 'PositionError') throw error
      isPlaced = false
      return add('map')
    })
    if (!isStored) throw new Error('Nothing was stored')
    const outcome = mediaName ? `${mediaName}:${Prompt.SAVE_SUCCESSFULLY}` : Prompt.COLLECT_SUCCESS
    showOutcome(outcome, isPlaced ? '' : Application.PHOTO_UNPLACED)
  } catch (error) {
    console.error(`Photos can't be stored: ${error}`)
    showOutcome(Prompt.SAVE_FAILED, whyNotKept(error))
    return false
  }
  await followTour()
  return true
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
