import { Action, GeoStyle, OMap, TextStyle, type TrackedObjects } from '@/bridge/EngineBridge'
import { openMapTool } from '../openMapTool'

/** The tool that leads back from the map to the table. */
export type WayBack = 'MAP_TOOL_ATTRIBUTE_RELATE' | 'MAP_TOOL_ATTRIBUTE_SELECTION_RELATE'

/** Green, whatever the object is: each kind takes what it knows of it. */
export function highlight(): string {
  const shape = new GeoStyle()
  shape.setFillForeColor(0, 255, 0, 0.5)
  shape.setLineWidth(1)
  shape.setLineColor(70, 128, 223)
  shape.setMarkerHeight(5)
  shape.setMarkerWidth(5)
  shape.setMarkerSize(10)
  const text = new TextStyle()
  text.setForeColor(0, 255, 0, 0.5)
  return JSON.stringify({ ...shape, ...text })
}

/** Opens the map with these objects highlighted and the first of them in its middle. `notes` are kept by the tool. */
export async function showOnMap(
  objects: TrackedObjects[],
  wayBack: WayBack,
  notes: object = {},
): Promise<void> {
  await OMap.setAction(Action.PAN)
  const places = await OMap.setTrackingLayer(objects, true)
  await openMapTool(wayBack, notes, { isFullScreen: false })
  if (places[0]) await OMap.moveToPoint(places[0])
}
