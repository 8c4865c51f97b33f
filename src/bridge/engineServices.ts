/*
 * Builds the operations of each service out of the engine's session and what the device offers:
 * position, files and screen. The entries written out here are functions, so a service is made
 * when its entry is called, and those that need the session wait for `engine()` first. The
 * collector, the way finder and the ways found last are kept at module level, which lets services
 * made at different times work on the same ones. Several services for the camera's picture also
 * import their code at that moment.
 */
import type { ThingKind } from '@/engine/ar/things/types'
import { Collector } from '@/engine/collect/Collector'
import { suggestionFeedback } from '@/engine/online/suggestionFeedback'
import type { FoundWays } from '@/engine/roads/types'
import { WayFinder } from '@/engine/roads/WayFinder'
import { createAttributeOperations } from '@/engine/services/attributes'
import { createClipOperations } from '@/engine/services/clip'
import { createCoworkOperations } from '@/engine/services/cowork'
import { createDisplayOperations } from '@/engine/services/display'
import { createEditingOperations } from '@/engine/services/editing'
import { createGestureOperations } from '@/engine/services/gestures'
import { createGuidanceOperations } from '@/engine/services/guidance'
import { createHistoryOperations } from '@/engine/services/history'
import { createLayerOperations } from '@/engine/services/layers'
import { createMeasuringOperations } from '@/engine/services/measuring'
import { createNetworkOperations } from '@/engine/services/networks'
import { createOAIClassifyView } from '@/engine/services/OAIClassifyView'
import { createOAIDetectView } from '@/engine/services/OAIDetectView'
import { createOAnalyst } from '@/engine/services/OAnalyst'
import { createOARWeather } from '@/engine/services/OARWeather'
import { createOCartography } from '@/engine/services/OCartography'
import { createOCollector } from '@/engine/services/OCollector'
import { createODatasource } from '@/engine/services/ODatasource'
import { createOFacilityAnalyst } from '@/engine/services/OFacilityAnalyst'
import { createOIllegallyParkView } from '@/engine/services/OIllegallyParkView'
import { createOLocation } from '@/engine/services/OLocation'
import { createOMapSuspension } from '@/engine/services/OMapSuspension'
import { createOMediaCollector } from '@/engine/services/OMediaCollector'
import { createOMessageService } from '@/engine/services/OMessageService'
import { createOOnlineService } from '@/engine/services/OOnlineService'
import { createPlotOperations } from '@/engine/services/OPlot'
import { createOPoseEstimationView } from '@/engine/services/OPoseEstimationView'
import { createOProcess } from '@/engine/services/OProcess'
import { createORectifyView } from '@/engine/services/ORectifyView'
import { createOScene } from '@/engine/services/OScene'
import { createOSpeechRecognizer } from '@/engine/services/OSpeechRecognizer'
import { createOThemeCartography } from '@/engine/services/OThemeCartography'
import { createOTransportationAnalyst } from '@/engine/services/OTransportationAnalyst'
import { createOZandorService } from '@/engine/services/OZandorService'
import { createPlaceOperations } from '@/engine/services/places'
import { createPlotAnimationOperations } from '@/engine/services/plotAnimation'
import { createRoadCleaning } from '@/engine/services/roadCleaning'
import { createRoadCollecting } from '@/engine/services/roadCollecting'
import { createRouteOperations } from '@/engine/services/routes'
import { createSettingsOperations } from '@/engine/services/settings'
import { createSymbolOperations } from '@/engine/services/symbolLibraries'
import { createTaggingOperations } from '@/engine/services/tagging'
import { createWorkspaceOperations } from '@/engine/services/workspace'
import type { Session } from '@/engine/session'
import type { Services } from '@/older/engine/objects/Services'
import { files } from '@/platform/files/files'
import { position } from '@/platform/position'
import { keepScreenOn } from '@/platform/screenLock'
import { arStage } from './ar'
import { engine } from './engine'
import { events } from './events'
import { sceneSession } from './scene'
import { sightSession } from './sight'
import { startServices } from './startServices'
import { weather } from './weather'

/**
 * Empty until `OMap` or `OCollector` is made; whichever comes first creates it for both.
 */
let collector: Collector | undefined
/** One for all that is collected: it must not take what is under way elsewhere for something left behind. */
const collectorOf = (session: Session): Collector => {
  // The check and the assignment run without an `await` between them, so two services made at the
  // same time can't end up with a collector each. The session of the first call stays in use and
  // later arguments are ignored, which works because `engine()` answers the same session every
  // time.
  collector ??= new Collector(session, { position, files })
  return collector
}

/** The ways that were found last: on the map and in the camera's picture one is led along the same. */
const found: FoundWays = { indoor: null, outdoor: null }
/**
 * Shared by `OMap` and `OARNavigationView`, made by the first of them.
 */
let finder: WayFinder | undefined
const finderOf = (session: Session): WayFinder => {
  // The finder gets the very object that guidance and `OARNavigationView` receive. Ways have to be
  // put into its `indoor` and `outdoor`; a new object in its place would leave the others with the
  // old one.
  finder ??= new WayFinder(session, found)
  return finder
}

/** What stands in the camera's picture brings a library of its own, so it comes when it is wanted. */
const placing = (kind: ThingKind) => async () => {
  // The import stands inside the returned function: `placing('image')` in the table below loads
  // nothing until that entry is called.
  const { createOARPlacement } = await import('@/engine/services/OARPlacement')
  // The stage is asked for only after the engine has started, so a failing engine rejects here
  // before `arStage` is called.
  return createOARPlacement(await engine(), await arStage(), kind)
}
const projecting = async () => {
  // Unlike `placing`, this needs the stage alone and doesn't ask for the engine.
  const { createOProjectModelView } = await import('@/engine/services/OProjectModelView')
  return createOProjectModelView(await arStage())
}

/** How each native service is made out of the engine. A service without operations has no engine behind it yet. */
export const engineServices = {
  ...startServices,
  OMap: async () => {
    const session = await engine()
    // Hides the module's variable of the same name, which may still be undefined; this one is
    // always set.
    const finder = finderOf(session)
    // Kept in a constant because its `setTrackingLayer` is used twice: as an operation of the map
    // and by road cleaning.
    const editing = createEditingOperations(session)
    // All groups end up in one flat object. Where two of them have an operation of the same name,
    // the later spread wins, so moving a line can change which one is called. `findAnew` is handed
    // on without its finder, here and in `OARNavigationView`, so it has to work when called as a
    // plain function.
    return {
      ...createLayerOperations(session),
      ...createWorkspaceOperations(session),
      ...createAttributeOperations(session),
      ...createHistoryOperations(session),
      ...createGestureOperations(session),
      ...createDisplayOperations(session),
      ...createSymbolOperations(session),
      ...createSettingsOperations(session),
      ...editing,
      ...createMeasuringOperations(session),
      ...createTaggingOperations(session),
      ...createClipOperations(session),
      ...createNetworkOperations(session),
      ...createRouteOperations(session, finder),
      ...createRoadCollecting(session, collectorOf(session), files),
      ...createRoadCleaning(session, editing.setTrackingLayer),
      ...createGuidanceOperations(session, found, { position, keepScreenOn, findAnew: finder.findAnew }),
      ...createPlaceOperations(session),
      ...createCoworkOperations(session),
      suggestionFeedback,
    }
  },
  OMapSuspension: async () => createOMapSuspension(await engine(), files),
  ODatasource: async () => createODatasource(await engine()),
  OPlot: async () => {
    const session = await engine()
    return { ...createPlotOperations(session), ...createPlotAnimationOperations(session, { files }) }
  },
  OCollector: async () => {
    const session = await engine()
    // The same collector that road collecting in `OMap` gets, whichever service is made first.
    return createOCollector(session, { position, files }, collectorOf(session))
  },
  OMediaCollector: async () => createOMediaCollector(await engine(), { position, files }),
  // Needs only `events`, so making it doesn't start the engine. The same goes for `OLocation` and
  // `OOnlineService`.
  OMessageService: async () => createOMessageService({ events }),
  OAnalyst: async () => createOAnalyst(await engine()),
  OCartography: async () => createOCartography(await engine()),
  OThemeCartography: async () => createOThemeCartography(await engine()),
  OLocation: async () => createOLocation({ events }),
  OProcess: async () => createOProcess(await engine()),
  ORectifyView: async () => createORectifyView(await engine()),
  OTransportationAnalyst: async () => createOTransportationAnalyst(await engine()),
  OFacilityAnalyst: async () => createOFacilityAnalyst(await engine()),
  OScene: async () => createOScene(await engine(), await sceneSession(), files),
  OMeasureView: async () => {
    const { createOMeasureView } = await import('@/engine/services/OMeasureView')
    return createOMeasureView(await engine(), await arStage(), files)
  },
  OMeasureAreaView: async () => {
    // Comes from the same module as `OMeasureView`, so the second of the two to be made finds it
    // already loaded.
    const { createOMeasureAreaView } = await import('@/engine/services/OMeasureView')
    return createOMeasureAreaView(await engine(), await arStage(), files)
  },
  OCollectSceneFormView: async () => {
    const { createOCollectSceneFormView } = await import('@/engine/services/OCollectSceneFormView')
    return createOCollectSceneFormView(await engine(), await arStage(), files)
  },
  OOnlineService: async () => createOOnlineService({ events }),
  OZandorService: async () => createOZandorService(),
  OSpeechRecognizer: async () => createOSpeechRecognizer(),
  OAIDetectView: async () => createOAIDetectView(await sightSession()),
  OAIClassifyView: async () => createOAIClassifyView(await engine(), await sightSession(), files),
  OPoseEstimationView: async () => createOPoseEstimationView(await sightSession()),
  OIllegallyParkView: async () => createOIllegallyParkView(await sightSession()),
  OARImage: placing('image'),
  OARVideoView: placing('video'),
  OARWebView: placing('web'),
  OARText: placing('text'),
  OARWeather: async () => createOARWeather(await weather()),
  OProjectModelView: projecting,
  OCastModelOperateView: async () => {
    // Makes a further set of model operations, apart from that of `OProjectModelView`, and passes
    // on three of them.
    const { onResume, onPause, onDestory } = await projecting()
    // The model's own operation is spelled `onDestory`, while the bridge forwards `onDestroy` for
    // this service. Without the renaming that call would find no operation.
    return { onResume, onPause, onDestroy: onDestory }
  },
  /** Every object of the older interface, its operations by class and name. */
  Objects: async (service: (name: keyof Services) => unknown) => {
    const { createObjects, objectOperations } = await import('@/older/engine/objects/createObjects')
    // Asks `service` for each of the four names and keys the answers by them: `OPlot` becomes the
    // entry `OPlot: service('OPlot')`. The compiler checks that each name belongs to `Services`,
    // but the cast hides a name that is left out, so a new member of `Services` has to be added
    // here by hand.
    const services = Object.fromEntries(
      (['OMap', 'ODatasource', 'OMessageService', 'OPlot'] as const).map((name) => [name, service(name)]),
    ) as unknown as Services
    // `sceneSession` is passed without being called, unlike in `OScene`, so making the objects
    // doesn't open a scene at this point.
    const devices = { position, scene: sceneSession }
    // The undefined holds the fourth place, so that `devices` arrives as the fifth argument.
    const objects = createObjects(await engine(), services, files, undefined, devices)
    // Keys join class and operation with a dot, like `JSGeoStyle.createObj`, which `heldStyle`
    // looks up. The wide type means that a misspelt key shows only at run time.
    return objectOperations(objects) as Record<string, (...args: unknown[]) => Promise<unknown>>
  },
  OARNavigationView: async () => {
    const { createOARNavigationView } = await import('@/engine/services/OARNavigationView')
    const session = await engine()
    const { findAnew } = finderOf(session)
    // Gets the same `found` and `findAnew` as guidance in `OMap`, which keeps both on one way.
    return createOARNavigationView(session, await arStage(), found, { position, keepScreenOn, findAnew })
  },
}

/**
 * Follows the table by itself: for each entry it takes what the function returns and unwraps the
 * promise. A new entry above therefore needs no second declaration here.
 */
export type EngineServices = {
  [Name in keyof typeof engineServices]: Awaited<ReturnType<(typeof engineServices)[Name]>>
}
