/*
 * Describes the service, callout and message queue classes as rows of data. Plain rows only name
 * arguments and answers, while others carry code: `plan` turns the arguments into a method name
 * followed by the values to send, `reads` turns an answer into an object, and `does` handles the
 * call here. The download, upload and query services name `ServiceBase` as their base, and its
 * callbacks share one module-wide map keyed by service id. The address that `createObj` keeps on
 * iOS is what the downloads by name later read from `this`.
 */
import { events } from '@/bridge/events'
import { ServiceEvent } from '@/engine/codes/ServiceEvent'
import { platform } from '@/platform/platform'
import type { ClassTable, Held } from '../makeClasses'

type Handler = (event: { serviceId: string }) => void
const places = ['first', 'second', 'third', 'fourth']
/** Who listens to which service. */
const listening = new Map<unknown, (() => void)[]>()

/** Where a service was made for an address, one platform sends that along. */
const planWithAddress = (method: string, count: number) =>
  function (this: Held, ...values: unknown[]) {
    // On iOS the address goes right after the method name and before the caller's values, so
    // `downloadByName` sends the name, the address and up to five values there, and the name and
    // up to five values elsewhere. Values beyond `count` are dropped.
    const address = platform.os === 'ios' ? [this._OVDataDownloadServiceURL] : []
    return [method, ...address, ...values.slice(0, count)]
  }

/**
 * The order is the code: `TYPE` answers the index less one, so NONE is -1, LEFT is 0 and
 * RIGHTBOTTOM is 8. Moving or inserting a name shifts the codes after it.
 */
const positions = [
  'NONE',
  'LEFT',
  'TOP',
  'RIGHT',
  'BOTTOM',
  'CENTER',
  'LEFTTOP',
  'RIGHTTOP',
  'LEFTBOTTOM',
  'RIGHTBOTTOM',
]

/** What other machines do for us: data services and the message queue. */
export const services = {
  ServiceBase: {
    constants: ServiceEvent,
    operations: {
      getUrl: { answers: '*' },
      setUrl: {},
      setServerName: {},
      /** Each service has one set of handlers, and tells them of its own work alone. */
      setResponseCallback: {
        // Handlers are matched to events by place: the first one gets the first value of
        // `ServiceEvent`, and so on. A later call replaces the whole set, so handlers left out
        // then are gone.
        does(...handlers: (Handler | undefined)[]) {
          const id = this._OVServiceBaseId
          // The former listeners of this service must stop before new ones start, or one event
          // would reach both the old and the new handlers. On the first call there are none to
          // stop.
          for (const stop of listening.get(id) ?? []) stop()
          const tell = (place: number) => (event: { serviceId: string }) => {
            // The listeners hear the events of other services too, so those with another id are
            // dropped here.
            if (event.serviceId !== id) return
            const handler = handlers[place]
            // A missing handler is noticed only when its event arrives, and is then logged instead
            // of thrown.
            if (typeof handler === 'function') handler(event)
            else console.error(`Could not find the ${places[place]} argument.`)
          }
          // What `events.on` returns is kept as the stop functions that the next call for this id
          // runs.
          listening.set(
            id,
            Object.values(ServiceEvent).map((name, place) => events.on(name, tell(place))),
          )
        },
      },
    },
  },
  DataDownloadService: {
    base: 'ServiceBase',
    operations: {
      createObj: {
        free: true,
        reads({ _dataDownloadServiceId_: id, url }: { _dataDownloadServiceId_: string; url: string }, wrap) {
          const made = wrap('DataDownloadService', id)
          // The address is put on the object because `planWithAddress` reads it from `this` when a
          // download by name is called.
          return platform.os === 'ios' ? Object.assign(made, { _OVDataDownloadServiceURL: url }) : made
        },
      },
      download: {},
      downloadByName: { plan: planWithAddress('downloadByName', 5) },
      downloadAll: {},
      downloadAllByName: { plan: planWithAddress('downloadAllByName', 3) },
      downloadDataset: { takes: ['', 'datasourceId'] },
      updateDataset: { takes: ['', 'datasetId'] },
    },
  },
  DataUploadService: {
    base: 'ServiceBase',
    operations: {
      createObj: { free: true, makes: 'DataUploadService', answers: '_dataUploadServiceId_' },
      addDataset: {},
      cloneDataset: {},
      addFeature: { takes: ['', '_OVFeatureId'] },
      addFeatureByName: { takes: ['', '', '', '_OVFeatureId'] },
      deleteFeature: {},
      deleteFeatureByName: {},
      modifyFeature: { takes: ['', '', '_OVFeatureId'] },
      modifyFeatureByName: { takes: ['', '', '', '', '_OVFeatureId'] },
      commitDataset: { takes: ['', '_OVDatasetId'] },
      deleteDataset: {},
      deleteDatasetByName: {},
    },
  },
  QueryService: {
    base: 'ServiceBase',
    constants: {
      QueryMode: { SqlQuery: 0, FindNearest: 1, DistanceQuery: 2, SpatialQuery: 3, BoundsQuery: 4 },
    },
    operations: {
      createObj: { free: true, makes: 'QueryService', answers: '_queryServiceId_' },
      query: { takes: ['_OVServiceQueryParameterId', ''], answers: '*' },
      queryByUrl: { takes: ['', '_OVServiceQueryParameterId', ''], answers: '*' },
    },
  },
  ServiceQueryParameter: {
    operations: {
      createObj: { free: true, makes: 'ServiceQueryParameter', answers: '*' },
      setAttributeFilter: {},
    },
  },
  Callout: {
    module: 'JSCallOut',
    constants: {
      Image: { STARTPOINT: './resource/startpoint.png', DESTPOINT: './resource/destpoint.png' },
      /** The code of a position, named in capitals or small letters. */
      TYPE(name: string): number | undefined {
        // Only all capitals or all small letters match: 'TOP' and 'top' both give 1, 'Top' gives
        // undefined.
        const place = positions.findIndex((each) => each === name || each.toLowerCase() === name)
        // Without this check an unknown name would turn from -1 into -2 and pass for a code.
        return place < 0 ? undefined : place - 1
      },
    },
    operations: {
      createObj: {
        free: true,
        // The number of arguments passed decides, not their values: the view alone makes a plain
        // callout, the view with width and height a styled one. An explicit undefined counts as
        // passed, and two arguments throw.
        plan(...all: [view: { _OVMapViewId?: number }, width?: unknown, height?: unknown]) {
          const [view, ...style] = all
          if (all.length === 1) return ['createObj', view._OVMapViewId]
          if (all.length === 3) return ['createObjWithStyle', view._OVMapViewId, ...style]
          throw new Error('input param number should be 1 or 3,please check your params')
        },
        makes: 'Callout',
        answers: 'callOutId',
      },
      showAtPoint2d: { takes: ['point2DId'] },
      showAtXY: {},
      updataPoint2d: { calls: 'updataByPoint2d', takes: ['point2DId'] },
      updataXY: { calls: 'updataByXY' },
      setHeight: {},
      setWidth: {},
      setCustomize: {},
      setLocation: {
        // A point object is sent by its id and `y` is then ignored; anything else is sent as a
        // pair, so (3, 4) becomes `setLocationByXY` with 3 and 4.
        plan: (x: number | { _OVPoint2DId?: string }, y?: number) =>
          typeof x === 'object' ? ['setLocation', x._OVPoint2DId] : ['setLocationByXY', x, y],
      },
      setContentView: {},
    },
  },
  AMQPManager: {
    operations: {
      createObj: { free: true, makes: 'AMQPManager', answers: '_AMQPManagerId' },
      connection: { answers: 'isConnection' },
      newReceiver: { makes: 'AMQPReceiver', answers: 'AMQPReceiverId' },
      newSender: { makes: 'AMQPSender', answers: 'AMQPSenderId' },
      disconnection: {},
    },
  },
  AMQPSender: { operations: { sendMessage: {} } },
  AMQPReceiver: { operations: {} },
} as const satisfies Record<string, ClassTable>
