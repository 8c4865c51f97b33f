/*
 * Covers reading positions from a device and building up points, lines and polygons. Most of it is
 * plain table data, but the position operation runs its own code: it swaps the event listener kept
 * for its receiver and then asks the native side to begin. The shared Map outlives a single call,
 * which is how a later call finds the listener it has to end.
 */
import { events } from '@/bridge/events'
import { native } from '@/bridge/registry'
import type { ClassTable, Held } from '../makeClasses'

/** Who listens to which receiver. */
const listening = new Map<unknown, () => void>()

/**
 * Gives the three element kinds the same two operations; only the class name in makes differs
 * between them.
 */
const form = (name: string) =>
  ({
    createObj: { free: true, makes: name, answers: '*' },
    fromGeometry: { takes: ['_OVGeometryId'], answers: '*' },
  }) as const

/** Positions, and objects that are being collected. */
export const collecting = {
  LocationManager: {
    operations: {
      createObj: { free: true, makes: 'LocationManager', answers: '_locationManagePluginId_' },
      openGpsDevice: {},
      closeGpsDevice: {},
      /** Positions go to one callback: a further call takes its place. */
      getLocationInfo: {
        // Written as a method and not as an arrow function, because it reads the receiver from
        // this.
        async does(this: Held, callback: (event: unknown) => void) {
          // The id is the key in the Map, so two objects holding the same id share one slot and
          // the later callback wins.
          const id = this._OVLocationManagerId
          // The old listener has to end before its entry is overwritten, since the Map holds the
          // function that ends it. Otherwise both callbacks would go on receiving positions.
          listening.get(id)?.()
          listening.set(
            id,
            events.on('com.orvane.RN.JSLocationManager.location_changed_event', (event) => {
              // The check runs when a position arrives, not when the call is made: a wrong
              // argument does not reject, it logs an error at each event.
              if (typeof callback !== 'function')
                return console.error('Please set a callback in the first argument.')
              callback(event)
            }),
          )
          // Comes after the listener is in place, so that a position sent right at the start is
          // not missed. If this rejects, the caller sees the rejection and the listener stays
          // registered.
          await native('Objects')['JSLocationManager.getLocationInfo']!(id)
        },
      },
    },
  },
  CollectorElement: {
    operations: {
      addPoint: { takes: ['_OVPoint2DId'] },
      fromGeometry: { takes: ['_OVGeometryId'], answers: '*' },
      getBounds: { makes: 'Rectangle2D', answers: '*' },
      getGeometry: { makes: 'Geometry', answers: '*' },
      getGeometryType: { answers: '*' },
      getGeoPoints: { answers: '*' },
      getID: { answers: '*' },
      getName: { answers: '*' },
      getNotes: { answers: '*' },
      getPart: { answers: '*' },
      getUserData: { answers: '*' },
      getType: { answers: '*' },
      setName: {},
      setNotes: {},
      setUserData: {},
      getOnClickListenner: { does() {} },
      setOnClickListenner: { does() {} },
    },
  },
  ElementPoint: { base: 'CollectorElement', handle: '_ElementPointId', operations: form('ElementPoint') },
  ElementLine: { base: 'CollectorElement', handle: '_ElementLineId', operations: form('ElementLine') },
  ElementPolygon: {
    base: 'CollectorElement',
    handle: '_ElementPolygonId',
    operations: form('ElementPolygon'),
  },
  // Nobody has ever asked anything of these.
  Collector: { operations: {} },
  Track: { operations: {} },
  Navigation2: { operations: {} },
} as const satisfies Record<string, ClassTable>
