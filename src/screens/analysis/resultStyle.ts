import { GeoStyle } from '@/bridge/EngineBridge'

type Colour = readonly [red: number, green: number, blue: number]

/** How results of analyses look: a green line around a fill that lets the map through. */
export function resultStyle([red, green, blue]: Colour): GeoStyle {
  const style = new GeoStyle()
  style.setLineColor(50, 240, 50)
  style.setLineWidth(0.5)
  style.setMarkerSize(5)
  style.setFillForeColor(red, green, blue)
  style.setFillOpaqueRate(70)
  return style
}
