import { forward } from '../operations'

/** Measuring, ways, and guidance along them. */
export const routes = forward('OMap', {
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
  showWay: [],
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
