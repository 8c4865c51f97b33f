import { forward, later } from '../operations'

const forwarded = forward('OMap', {
  measureLength: [],
  measureArea: [],
  measureAngle: [],

  getStartPoint: [],
  getEndPoint: [],
  addLineOnTrackingLayer: [],
  clearPath: [],
  clearPoint: [],
  clearTrackingLayer: [],
})

const unbuilt = later('OMap', [
  'getDoorPoint',
  'startIndoorNavigation',
  'beginIndoorNavigation',
  'startNavigation',
  'beginNavigation',
  'getNavPathLength',
  'getPathInfos',
  'drawOnlinePath',
  'indoorNavigation',
  'outdoorNavigation',
  'isGuiding',
  'stopGuide',
  'getCurrentFloorID',
  'setCurrentFloorID',
  'getFloorData',
  'initSpeakPlugin',
  'destroySpeakPlugin',
  'setIndustryNavigationListener',
  'setStopNavigationListener',
  'openTrafficMap',
  'removeTrafficMap',
])

/** Measuring, ways, and guidance along them. */
export const routes = { ...forwarded, ...unbuilt }
