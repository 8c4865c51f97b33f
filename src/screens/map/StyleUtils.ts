import { GeoStyle, OMap } from '@/bridge/EngineBridge'

function highlight(): GeoStyle {
  const style = new GeoStyle()
  style.setFillForeColor(0, 255, 0, 0.5)
  style.setLineWidth(1)
  style.setLineColor(70, 128, 223)
  style.setMarkerHeight(1)
  style.setMarkerWidth(1)
  style.setMarkerSize(5)
  return style
}

function outline(): GeoStyle {
  const style = new GeoStyle()
  style.setFillOpaqueRate(0)
  style.setLineWidth(0.1)
  style.setLineColor(0, 0, 255)
  style.setMarkerSize(2.4)
  return style
}

/** Nobody waits for a new look, but a failure must not go unseen. */
function select(layerPath: string, style: object): void {
  Promise.resolve(OMap.setSelectionStyle(layerPath, style)).catch((error) =>
    console.warn(`The look of the selection stays: ${error}`),
  )
}

/** How selected and edited objects look. */
export const StyleUtils = {
  setSelectionStyle: (layerPath = '', style: object = highlight()) => select(layerPath, style),
  /** Lets the object's own look show through. */
  setSingleSelectionStyle: (layerPath = '') => select(layerPath, outline()),
  setDefaultMapControlStyle: () =>
    OMap.setMapControlStyle({
      nodeStyle: JSON.stringify(new GeoStyle()),
      nodeColor: [250, 20, 20, 1],
      nodeSize: 1,
      strokeColor: [90, 90, 90, 1],
      strokeFillColor: [200, 200, 200, 127 / 255],
      strokeWidth: 1,
      objectColor: [0, 255, 255, 1],
      objectWidth: 1,
    }),
}
