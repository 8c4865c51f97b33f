import { forward, later } from '../operations'

const forwarded = forward('OMap', {
  measureLength: [],
  measureArea: [],
  measureAngle: [],

  getStartPoint: [],
  getEndPoint: [],
  addLineOnTrackingLayer: [],
  getDoorPoint: [],
  startIndoorNavigation: [],
  beginIndoorNavigation: [],
  startNavigation: [],
  beginNavigation: [],
  getNavPathLength: [],
  getPathInfos: [],
  drawOnlinePath: [],
  getFloorData: [],
  getCurrentFloorID: [],
  setCurrentFloorID: [],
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

const unbuilt = later('OMap', ['openTrafficMap', 'removeTrafficMap'])

/** Measuring, ways, and guidance along them. */
export const routes = { ...forwarded, ...unbuilt }
