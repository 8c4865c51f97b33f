/*
 * Reads and changes the map's angle, colours, scale, bounds and coordinate system. Calls that need
 * no conversion are listed by name, while two setters take apart their argument first: a colour
 * text becomes three numbers, and a bounds record becomes four positional ones.
 */
import { forward, guard } from '../operations'
import { native } from '../registry'

export interface ViewBounds {
  left: number
  bottom: number
  right: number
  top: number
}

const forwarded = forward('OMap', {
  getScaleData: [],
  getMapAngle: [],
  setMapAngle: [],
  getMapBackgroundColor: [],
  getMapColorMode: [],
  setMapColorMode: [],
  getMarkerFixedAngle: [],
  setMarkerFixedAngle: [],
  getTextFixedAngle: [],
  setTextFixedAngle: [],
  getFixedTextOrientation: [],
  setFixedTextOrientation: [],
  isMagnifierEnabled: [],
  setIsMagnifierEnabled: [],
  getMapViewBounds: [],
  getMapCenter: [],
  setMapCenter: [],
  getMapScale: [],
  setMapScale: [],
  getPrjCoordSys: [],
  setPrjCoordSys: [],
  copyPrjCoordSysFromDatasource: [],
  copyPrjCoordSysFromDataset: [],
  copyPrjCoordSysFromFile: [],
  getMapDynamicProjection: [],
  setMapDynamicProjection: [],
  getCoordSysTransMethod: [],
  getCoordSysTransMethodAndParams: [],
  setCoordSysTransMethodAndParams: [],
})

const own = guard('OMap', {
  /** "#RRGGBB" */
  setMapBackgroundColor(color: string) {
    // The starts 1, 3 and 5 step over the "#", so the text must have it. "#FF8000" is cut into
    // "FF", "80" and "00", which gives 255, 128 and 0.
    const [red, green, blue] = [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16))
    return native('OMap').setMapBackgroundColor(red, green, blue)
  },
  setMapViewBounds: ({ left, bottom, right, top }: ViewBounds) =>
    native('OMap').setMapViewBounds(left, bottom, right, top),
})

export const settings = { ...forwarded, ...own }
