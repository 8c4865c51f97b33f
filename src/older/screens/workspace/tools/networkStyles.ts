import { GeoStyle, heldStyle } from '@/bridge/EngineBridge'

type Color = [red: number, green: number, blue: number]

/** How points of a network are marked. */
export function getGeoStyle(width: number, height: number, ...color: Color): Promise<GeoStyle> {
  const style = new GeoStyle()
  style.setPointColor(...color)
  style.setLineColor(...color)
  style.setMarkerSize(Math.max(width, height))
  return heldStyle(style)
}

export function getGeoLineStyle(width: number, ...color: Color): Promise<GeoStyle> {
  const style = new GeoStyle()
  style.setLineColor(...color)
  style.setLineWidth(width)
  return heldStyle(style)
}

/** Says that an analysis is under way, and when it has ended. */
export type Progress = (isBusy: boolean, text?: string) => void
