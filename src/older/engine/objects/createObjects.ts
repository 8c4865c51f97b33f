/*
 * Puts the classes of the engine together for one session. All factories share one HeldObjects, so
 * an id given out by one class can be handed to another. Their results are spread into one object
 * by class name, which objectOperations flattens into a table for callers who have just a name and
 * arguments. The default for the side work reads the files parameter, which therefore has to stand
 * before it.
 */
import type { SceneSession } from '@/engine/scene/types'
import type { Session } from '@/engine/session'
import { createSideWork } from '@/engine/worker/sideWork'
import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { type Position, position } from '@/platform/position'
import { createAnalysisObjects } from './analysisObjects'
import { createCalloutObjects } from './calloutObjects'
import { createChartDataObjects } from './chartDataObjects'
import { createChartObjects } from './chartObjects'
import { createCollectingObjects } from './collectingObjects'
import { createDatasetObjects } from './datasetObjects'
import { createFeatureObjects } from './featureObjects'
import { createGeometryObjects } from './geometryObjects'
import { HeldObjects } from './HeldObjects'
import { createLayerObjects } from './layerObjects'
import { createMapObjects } from './mapObjects'
import { createNetworkObjects } from './networkObjects'
import { readableDatasets } from './readableDatasets'
import type { Services } from './Services'
import { createSceneObjects } from './sceneObjects'
import { createServiceObjects } from './serviceObjects'
import { createSettingsObjects } from './settingsObjects'
import { createSupplyObjects } from './supplyObjects'
import { createSymbolObjects } from './symbolObjects'
import { createTextObjects } from './textObjects'
import { createThemeObjects } from './themeObjects'
import { createValueObjects } from './valueObjects'
import { createWorkspaceObjects } from './workspaceObjects'

/**
 * What comes from outside the session. A scene is asked for through a function, so createObjects
 * also works without one, and the default rejects at the moment a scene is requested.
 */
interface Devices {
  position: Pick<Position, 'watch'>
  scene(): Promise<SceneSession>
}

/** The engine for callers who know it as objects: by class, what can be asked of an object with its id. */
export function createObjects(
  session: Session,
  services: Services,
  files: FileService = deviceFiles,
  sideWork = createSideWork(session.data, files),
  devices: Devices = { position, scene: () => Promise.reject(new Error('No scene is open')) },
) {
  const held = new HeldObjects(session)
  // Made once and passed on, so that the factories which read datasets do so through the same
  // object.
  const readable = readableDatasets(held, files, sideWork)
  // These three are kept in variables because themes add methods to JSMap and JSLayer, classes
  // that maps and layers define as well.
  const maps = createMapObjects(held, services, readable)
  const layers = createLayerObjects(held)
  const themes = createThemeObjects(held, readable)
  // A later spread replaces a class of the same name as a whole. The merged JSMap and JSLayer
  // therefore have to stand after the three spreads they repair, and within them a method from
  // themes wins over one of the same name. A factory further down that returned a JSMap would drop
  // the merged one.
  return {
    ...createWorkspaceObjects(held, services, files),
    ...createDatasetObjects(held, services, files, readable),
    ...createGeometryObjects(held),
    ...createSettingsObjects(held),
    ...createValueObjects(held),
    ...maps,
    ...layers,
    ...themes,
    JSMap: { ...maps.JSMap, ...themes.JSMap },
    JSLayer: { ...layers.JSLayer, ...themes.JSLayer },
    ...createNetworkObjects(held, files, sideWork),
    ...createAnalysisObjects(held, sideWork, readable),
    ...createFeatureObjects(held),
    ...createTextObjects(held),
    ...createSymbolObjects(held, services),
    ...createSupplyObjects(held),
    ...createCalloutObjects(held),
    ...createChartObjects(held),
    ...createChartDataObjects(held),
    ...createCollectingObjects(held, devices.position),
    ...createSceneObjects(held, devices.scene),
    ...createServiceObjects(held, services, readable),
  }
}

/**
 * Taken from what createObjects returns, so a new factory's classes appear here by themselves.
 */
export type EngineObjects = ReturnType<typeof createObjects>

/** All of it in one table: by class and operation, as "JSMap.getName". */
export function objectOperations(
  objects: EngineObjects,
): Record<string, (...args: never[]) => Promise<unknown>> {
  // Goes exactly two levels deep: the class JSRecordset with the method moveFirst becomes the key
  // "JSRecordset.moveFirst".
  const operations = Object.entries(objects).flatMap(([module, methods]) =>
    Object.entries(methods).map(([method, operation]) => [`${module}.${method}`, operation] as const),
  )
  return Object.fromEntries(operations)
}
