import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef, FoundPlace, PlaceQuery } from '../data/types'
import { lineLength } from '../geometry/lineLength'

/** The places of many datasets, the nearest first. One that can't be read hides no place of the others. */
export async function findPlacesIn(
  data: Remote<DataService>,
  datasets: readonly Promise<DatasetRef>[],
  query: PlaceQuery,
): Promise<FoundPlace[]> {
  const found = await Promise.all(
    datasets.map(async (opened) => {
      try {
        return await data.findPlaces(await opened, query)
      } catch (error) {
        console.warn(`A dataset can't be searched for places: ${(error as Error).message}`)
        return []
      }
    }),
  )
  return oncePerPlace(found)
    .sort((a, b) => a.distance - b.distance)
    .slice(0, query.limit)
}

/** A hotel can be a point of one dataset and a building of another: so near to each other, in metres, they are one. */
const sameSpot = 50

function oncePerPlace(found: readonly FoundPlace[][]): FoundPlace[] {
  const places: FoundPlace[] = []
  for (const dataset of found) {
    const others = [...places]
    for (const place of dataset) {
      const twin = others.find(
        ({ name, location }) => name === place.name && isNear(location, place.location),
      )
      if (!twin) {
        places.push(place)
        continue
      }
      if (place.address.length > twin.address.length) twin.address = place.address
      twin.floor ??= place.floor
    }
  }
  return places
}

const isNear = (a: FoundPlace['location'], b: FoundPlace['location']) =>
  lineLength([
    [a.x, a.y],
    [b.x, b.y],
  ]) < sameSpot
