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

  indoorNavigation: [],
  outdoorNavigation: [],
  isGuiding: [],
  stopGuide: [],
  followGuide: [],
  setGuideListener: [],
  setIndustryNavigationListener: [],
  setStopNavigationListener: [],
  initSpeakPlugin: [],
  destroySpeakPlugin: [],
  speakGuide: [],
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
  'getCurrentFloorID',
  'setCurrentFloorID',
  'getFloorData',
  'openTrafficMap',
  'removeTrafficMap',
])

/** Measuring, ways, and guidance along them. */
export const routes = { ...forwarded, ...unbuilt }
