/*
 * Collects the settings of a text style in public fields, mostly one plain assignment per setter,
 * so that `JSON.stringify` writes out just what was set. The setters don't depend on each other:
 * they may come in any order, and the last value wins.
 */
import { packColor } from './packedColor'

/**
 * How text is drawn. It travels as JSON like `GeoStyle`. Its setters answer a promise, but have stored the value
 * when they return.
 */
export class TextStyle {
  /**
   * `declare` adds a type and no initialiser, so a new style has no own properties. A field
   * created as undefined would overwrite a set one when styles are merged with `Object.assign`.
   */
  declare Alignment?: number
  declare BackColor?: number
  declare BackOpaque?: boolean
  declare Bold?: boolean
  declare FontHeight?: number
  declare FontName?: string
  declare FontScale?: number
  declare FontWidth?: number
  declare ForeColor?: number
  declare Italic?: boolean
  declare Outline?: boolean
  declare Rotation?: number
  declare Shadow?: boolean
  declare SizeFixed?: boolean
  declare Strikeout?: boolean
  declare Underline?: boolean
  declare Weight?: number
  /** Stands for a text style that the engine holds. */
  declare _OVTextStyleId?: string

  /**
   * No `await` comes before the assignment, here or in the other setters. One placed there would
   * delay the store until after the call returns.
   */
  async setAlignment(value: number) {
    this.Alignment = value
  }

  async setBackColor(red: number, green: number, blue: number, alpha?: number) {
    // A missing alpha goes on as undefined, so its meaning is settled in `packColor`.
    this.BackColor = packColor(red, green, blue, alpha)
  }

  async setBackOpaque(value: boolean) {
    this.BackOpaque = value
  }

  async setBold(value: boolean) {
    this.Bold = value
  }

  async setFontHeight(value: number) {
    this.FontHeight = value
  }

  async setFontName(value: string) {
    this.FontName = value
  }

  async setFontScale(value: number) {
    this.FontScale = value
  }

  async setFontWidth(value: number) {
    this.FontWidth = value
  }

  async setForeColor(red: number, green: number, blue: number, alpha?: number) {
    this.ForeColor = packColor(red, green, blue, alpha)
  }

  async setItalic(value: boolean) {
    this.Italic = value
  }

  async setOutline(value: boolean) {
    this.Outline = value
  }

  async setRotation(value: number) {
    this.Rotation = value
  }

  async setShadow(value: boolean) {
    this.Shadow = value
  }

  async setSizeFixed(value: boolean) {
    this.SizeFixed = value
  }

  async setStrikeout(value: boolean) {
    this.Strikeout = value
  }

  async setUnderline(value: boolean) {
    this.Underline = value
  }

  async setWeight(value: number) {
    this.Weight = value
  }
}
