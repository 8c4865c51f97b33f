/*
 * Collects drawing settings as properties of the instance itself, so `JSON.stringify` can take it
 * as it stands. Colour setters pack their parts into one number, which the colour getters unpack;
 * the other setters keep the value as given.
 */
import { packColor, unpackColor } from './packedColor'

/**
 * How points, lines and regions are drawn. It travels as JSON: the engine reads the fields by these names, and only
 * those that were set.
 */
export class GeoStyle {
  /**
   * `declare` states the type and creates no property. An ordinary field could exist from the
   * start, holding undefined, and the keys would then follow this list instead of the order of the
   * setters.
   */
  declare LineColor?: number
  declare LineStyle?: number
  declare LineWidth?: number
  declare MarkerStyle?: number
  declare MarkerSize?: number
  declare MarkerHeight?: number
  declare MarkerWidth?: number
  declare MarkerAngle?: number
  declare FillStyle?: number
  declare FillForeColor?: number
  declare FillOpaqueRate?: number
  declare PointColor?: number
  /** Stands for a style that the engine holds. */
  declare _OVGeoStyleId?: string

  setLineColor(red: number, green: number, blue: number, alpha?: number) {
    this.LineColor = packColor(red, green, blue, alpha)
  }

  getLineColor() {
    // A fully transparent black is packed as 0 and reads back as undefined.
    return unpackColor(this.LineColor)
  }

  setLineStyle(value: number) {
    this.LineStyle = value
  }

  getLineStyle() {
    // A stored 0 is answered like a style that was never set, though it still travels in the JSON.
    return this.LineStyle || undefined
  }

  setLineWidth(value: number) {
    this.LineWidth = value
  }

  getLineWidth() {
    return this.LineWidth || undefined
  }

  setMarkerStyle(value: number) {
    this.MarkerStyle = value
  }

  getMarkerStyle() {
    return this.MarkerStyle || undefined
  }

  setMarkerSize(value: number) {
    this.MarkerSize = value
  }

  getMarkerSize() {
    return this.MarkerSize || undefined
  }

  setMarkerHeight(value: number) {
    this.MarkerHeight = value
  }

  setMarkerWidth(value: number) {
    this.MarkerWidth = value
  }

  setMarkerAngle(value: number) {
    this.MarkerAngle = value
  }

  setFillStyle(value: number) {
    this.FillStyle = value
  }

  getFillStyle() {
    return this.FillStyle || undefined
  }

  setFillForeColor(red: number, green: number, blue: number, alpha?: number) {
    this.FillForeColor = packColor(red, green, blue, alpha)
  }

  getFillForeColor() {
    return unpackColor(this.FillForeColor)
  }

  setFillOpaqueRate(value: number) {
    this.FillOpaqueRate = value
  }

  getFillOpaqueRate() {
    return this.FillOpaqueRate || undefined
  }

  setPointColor(red: number, green: number, blue: number, alpha?: number) {
    this.PointColor = packColor(red, green, blue, alpha)
  }

  getPointColor() {
    return unpackColor(this.PointColor)
  }
}
