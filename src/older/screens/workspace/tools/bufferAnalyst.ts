/*
 * Builds a buffer zone for each selected object of a layer and lays it on the map's tracking
 * layer. analyst checks the request, zonesOf draws and counts, and the count decides which message
 * appears.
 */
import {
  BufferAnalystGeometry,
  BufferAnalystParameter,
  GeoStyle,
  heldStyle,
  type Layer,
  OAnalyst,
  type Map as OpenMap,
} from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'

export interface BufferRequest {
  layer?: Layer
  map: OpenMap
  bufferSetting?: { endType?: number; distance?: number }
}

/** Draws zones round the selected objects of a layer. */
export const bufferAnalyst = {
  async analyst({ layer, map, bufferSetting }: BufferRequest): Promise<void> {
    if (!layer) return Toast.show(words().Workspace_Tools.CHOOSE_OBJECT)
    const { endType, distance = 0 } = bufferSetting ?? {}
    // An endType of 0 counts as not set, just like a missing one.
    if (!endType) return Toast.show(words().Workspace_Tools.SET_ANALYSIS)
    const zones = await zonesOf(layer, map, endType, distance)
    Toast.show(zones > 0 ? words().Analyst_Prompt.ANALYSIS_SUCCESS : words().Analyst_Prompt.ANALYSIS_FAIL)
  },
  clear: () => OAnalyst.clear(),
}

async function zonesOf(layer: Layer, map: OpenMap, endType: number, distance: number): Promise<number> {
  const parameter = await new BufferAnalystParameter().createObj()
  await parameter?.setEndType(endType)
  await parameter?.setLeftDistance(distance)
  // Both sides get the same distance, so a zone is equally wide left and right of a line.
  await parameter?.setRightDistance(distance)
  const look = new GeoStyle()
  look.setLineColor(50, 244, 50)
  look.setLineWidth(0.5)
  look.setFillForeColor(244, 50, 50)
  look.setFillOpaqueRate(70)
  const style = await heldStyle(look)
  const tracking = await map.getTrackingLayer()
  const records = await (await layer.getSelection())?.toRecordset()
  const system = await (await layer.getDataset())?.getPrjCoordSys()
  // Any missing piece gives 0, which analyst reports as a failure.
  if (!parameter || !tracking || !records || !system) return 0

  let drawn = 0
  // Only a plain false goes on; an undefined answer from isEOF ends the loop too.
  for (await records.moveFirst(); (await records.isEOF()) === false; await records.moveNext()) {
    const shape = await records.getGeometry()
    const zone = shape && (await BufferAnalystGeometry.createBuffer(shape, parameter, system))
    // An object without a zone is passed over. With three selected and one of them skipped, the
    // result is 2, still a success.
    if (!zone) continue
    await zone.setStyle(style)
    await tracking.add(zone, '')
    drawn++
  }
  await records.dispose()
  await map.refresh()
  return drawn
}
