/*
 * Keeps the input of a search for supply centres: records of single centres, ordered lists of
 * their ids, and a parameter record that refers to one such list. Centres and parameters lie in
 * the shared settings table, lists in a table of their own. A centre must therefore be created
 * before a list can take it.
 */
import { DataError } from '@/engine/data/DataError'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'
import { settingFields } from './settingFields'

/** Settings for finding the best places of centres. */
export function createSupplyObjects(held: HeldObjects) {
  const { settings, session } = held
  const { set, get } = settingFields(held)
  const lists = new Handles<string[]>('list of centres')
  // The ids of lists end with the map they were made for.
  session.events.on('mapReplaced', () => lists.letGo())
  const told = (key: string) => async (id: string, value: unknown) => {
    settings.of(id)[key] = value
    return true
  }
  // Looks the centre up only to have an unknown id refused, then hands the id back for storing.
  const checked = (centre: string): string => {
    settings.of(centre)
    return centre
  }

  return {
    JSSupplyCenter: {
      createObj: async () => settings.hold({ type: 0 }),
      getID: get('id'),
      getMaxWeight: get('maxWeight'),
      getResourceValue: get('resourceValue'),
      getType: get('type'),
      setID: told('id'),
      setMaxWeight: told('maxWeight'),
      setResourceValue: told('resourceValue'),
      setType: told('type'),
    },
    JSSupplyCenters: {
      createObj: async () => lists.hold([]),
      /** Its place. */
      add: async (id: string, centre: string) => lists.of(id).push(checked(centre)) - 1,
      // map checks the whole array before push adds any of it, so a refused id leaves the list as
      // it was. The answer is the new length: 5 after adding three to two.
      addRange: async (id: string, centres: string[]) => lists.of(id).push(...centres.map(checked)),
      // Empties the array in place, so the list's id and parameters that refer to it stay valid.
      clear: async (id: string) => void lists.of(id).splice(0),
      get: async (id: string, place: number) => {
        const centre = lists.of(id)[place]
        if (!centre) throw new DataError('NotFound', `There is no centre ${place}`)
        return centre
      },
      remove: async (id: string, place: number) => lists.of(id).splice(place, 1).length > 0,
      // Answers how many really went: from a list of 4, start 3 and count 5 remove 1.
      removeRange: async (id: string, start: number, count: number) =>
        lists.of(id).splice(start, count).length,
      getCount: async (id: string) => lists.of(id).length,
      set: async (id: string, place: number, centre: string) => {
        lists.of(id)[place] = checked(centre)
      },
      // A copy, so callers can't change the held list through it.
      toArray: async (id: string) => [...lists.of(id)],
    },
    JSLocationAnalystParameter: {
      // Each parameter starts with an empty list of its own, which getSupplyCenters hands out for
      // filling; setSupplyCenters puts another list's id in its place.
      createObj: async () => settings.hold({ centres: lists.hold([]), count: 0, isFromCenter: true }),
      getExpectedSupplyCenterCount: get('count'),
      getNodeDemandField: get('demandField'),
      getSupplyCenters: get('centres'),
      getTurnWeightField: get('turnWeightField'),
      getWeightName: get('weightName'),
      isFromCenter: get('isFromCenter'),
      setExpectedSupplyCenterCount: set('count'),
      setFromCenter: set('isFromCenter'),
      setNodeDemandField: set('demandField'),
      setSupplyCenters: set('centres'),
      setTurnWeightField: set('turnWeightField'),
      setWeightName: set('weightName'),
    },
  }
}
