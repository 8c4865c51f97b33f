/*
 * Describes supply centres, collections of them, and the parameters of a location analysis that
 * hold such a collection. Centres and collections are handed over by their id fields, not as whole
 * objects. Rows with `makes` name the class that the answer becomes, so `getSupplyCenters` leads
 * to a `SupplyCenters` object, whose `get` leads to a single `SupplyCenter`.
 */
import type { ClassTable } from '../makeClasses'

/**
 * The field in which a `SupplyCenter` holds its id; `add` and `set` both take the centre by it.
 */
const centre = '_OVSupplyCenterId'

/** Settings for finding the best places of centres. */
export const supplies = {
  SupplyCenter: {
    operations: {
      createObj: { free: true, makes: 'SupplyCenter', answers: '*' },
      getID: { answers: '*' },
      getMaxWeight: { answers: '*' },
      getResourceValue: { answers: '*' },
      getType: { answers: '*' },
      setID: { answers: '*' },
      setMaxWeight: { answers: '*' },
      setResourceValue: { answers: '*' },
      setType: { answers: '*' },
    },
  },
  SupplyCenters: {
    operations: {
      createObj: { free: true, makes: 'SupplyCenters', answers: '*' },
      add: { takes: [centre], answers: '*' },
      addRange: {
        // Sends the ids in the order given. Called without a list it sends an empty one, and a
        // centre without an id leaves undefined at its place.
        plan: (centres: readonly { _OVSupplyCenterId?: string }[] = []) => [
          'addRange',
          centres.map((each) => each._OVSupplyCenterId),
        ],
        answers: '*',
      },
      clear: {},
      get: { makes: 'SupplyCenter', answers: '*' },
      remove: { answers: '*' },
      removeRange: { plan: (start = 0, count = 0) => ['removeRange', start, count], answers: '*' },
      getCount: { answers: '*' },
      set: { takes: ['', centre] },
      toArray: { answers: '*' },
    },
  },
  LocationAnalystParameter: {
    operations: {
      createObj: { free: true, makes: 'LocationAnalystParameter', answers: '*' },
      getExpectedSupplyCenterCount: { answers: '*' },
      getNodeDemandField: { answers: '*' },
      getSupplyCenters: { makes: 'SupplyCenters', answers: '*' },
      getTurnWeightField: { answers: '*' },
      getWeightName: { answers: '*' },
      isFromCenter: { answers: '*' },
      setExpectedSupplyCenterCount: {},
      setFromCenter: {},
      setNodeDemandField: {},
      setSupplyCenters: { takes: ['_OVSupplyCentersId'] },
      setTurnWeightField: {},
      setWeightName: {},
    },
  },
} as const satisfies Record<string, ClassTable>
