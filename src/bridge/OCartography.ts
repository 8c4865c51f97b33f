/*
 * Passes the styling of plain layers to the engine service of the same name. Nearly all of it is a
 * table for `forward`, where an empty list means that the method has no default arguments, so
 * callers give the value and the layer themselves.
 */
import { forward } from './operations'
import { native } from './registry'

/** The look of plain layers. Setters take the value first and the layer's name second. */
export const OCartography = {
  ...forward('OCartography', {
    setMakerSymbolID: [],
    setMarkerSize: [],
    getMarkerSize: [],
    setMarkerColor: [],
    setMarkerAngle: [],
    getMarkerAngle: [],
    setMarkerAlpha: [],
    getMarkerAlpha: [],

    setLineSymbolID: [],
    setLineWidth: [],
    getLineWidth: [],
    setLineColor: [],
    setLineSymbolIDByIndex: [],
    setLineWidthByIndex: [],

    setFillSymbolID: [],
    setFillForeColor: [],
    setFillBackColor: [],
    setFillBorderColor: [],
    setFillOpaqueRate: [],
    getFillOpaqueRate: [],
    setFillLinearGradient: [],
    setFillRadialGradient: [],
    setFillSquareGradient: [],
    setFillNoneGradient: [],

    setGridOpaqueRate: [],
    getGridOpaqueRate: [],
    setGridContrast: [],
    getGridContrast: [],
    setGridBrightness: [],
    getGridBrightness: [],

    getTextSizeOfLayer: [],
    setTextSizeOfLayer: [],
    getTextAngleOfLayer: [],
    setTextAngleOfLayer: [],
    setTextFontOfLayer: [],
    setTextColorOfLayer: [],

    setTextFont: [],
    setTextFontSize: [],
    setTextFontColor: [],
    setTextFontRotation: [],
    setTextFontPosition: [],
    setTextStyle: [],
  }),
  // Here the layer's name is the first and only argument.
  getLayerStyle: (layerName: string) => native('OCartography').getLayerStyle(layerName),
  // The order is turned round against the setters above: layer first, then the style, which goes
  // on as an object and not as JSON text.
  setLayerStyle: (layerName: string, style: object) => native('OCartography').setLayerStyle(layerName, style),
}
