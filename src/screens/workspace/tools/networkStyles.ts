/*
 * Makes marker and line styles for the map, each from a new GeoStyle that heldStyle receives once
 * it is filled.
 */
import { GeoStyle, heldStyle } from '@/bridge/EngineBridge'

/**
 * Exactly three numbers, so that a colour can be spread into the setters' arguments.
 */
type Color = readonly [red: number, green: number, blue: number]

export function markerStyle(edge: number, color: Color): Promise<GeoStyle> {
  const style = new GeoStyle()
  style.setPointColor(...color)
  style.setLineColor(...color)
  style.setMarkerSize(edge)
  return heldStyle(style)
}

export function lineStyle(width: number, color: Color): Promise<GeoStyle> {
  const style = new GeoStyle()
  style.setLineColor(...color)
  style.setLineWidth(width)
  return heldStyle(style)
}

/** Says that an analysis is under way, and when it has ended. */
export type Progress = (isBusy: boolean, text?: string) => void
