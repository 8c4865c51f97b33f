import { forward, later } from '../operations'

const forwarded = forward('OMap', {
  measureLength: [],
  measureArea: [],
  measureAngle: [],

  clearTrackingLayer: [],
})

const unbuilt = later('OMap', [
  'getStartPoint',
  'getEndPoint',
  'getDoorPoint',
  'startIndoorNavigation',
  'beginIndoorNavigation',
  'startNavigation',
  'beginNavigation',
  'getNavPathLength',
  'getPathInfos',
  'addLineOnTrackingLayer',
  'drawOnlinePath',
  'drawSelectedLineOnTrackingLayer',
  'clearPath',
  'clearPoint',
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
