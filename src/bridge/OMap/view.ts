/*
 * Controls what the map shows: position and zoom, display switches, symbols, edit styles and
 * clipping. Simple calls are listed in a table, while the others check or convert their arguments
 * before the engine gets them. `clipMap` stands outside `guard`, so its errors go straight to the
 * caller.
 */
import type { ClipLayer } from '@/engine/services/clip'
import type { LongWorkOptions } from '@/engine/worker/sideWork'
import { platform } from '@/platform/platform'
import { forward, guard } from '../operations'
import { native } from '../registry'
import { type Channels, packEditColor } from './packEditColor'

interface Point {
  x: number
  y: number
}

/** How the map draws objects that are being edited. Colours are red, green, blue (0 to 255) and alpha (0 to 1). */
export interface EditStyle {
  /** JSON text of a `GeoStyle`. */
  nodeStyle?: string
  /**
   * A number counts as already packed and is passed on unchanged; only an array of channels is
   * converted.
   */
  nodeColor?: Channels | number
  nodeSize?: number
  strokeColor?: Channels | number
  strokeFillColor?: Channels | number
  strokeWidth?: number
  objectColor?: Channels | number
  objectWidth?: number
}

/** Physical pixels of one layout unit. */
const pixelRatio = globalThis.devicePixelRatio ?? 1

const forwarded = forward('OMap', {
  zoom: [2],
  viewEntire: [],
  refreshMap: [],
  moveToCurrent: [],
  showOwnPosition: [],
  getCurrentPosition: [],
  getCurrentLocation: [],
  getMapcenterPosition: [],
  isOnEarth: [],
  toLocationPoint: [],
  pixelPointToMap: [],
  mapToPixel: [],

  setAntialias: [],
  isAntialias: [],
  setVisibleScalesEnabled: [],
  isVisibleScalesEnabled: [],
  setOverlapDisplayed: [],
  isOverlapDisplayed: [],
  setDynamicProjection: [],
  setDynamicviewsetVisible: [],
  setPOIOptimized: [],
  updateMapFixColorsMode: [],
  getMapFixColorsModeValue: [],
  resetMapFixColorsModeValue: [false],

  setLabelColor: [],
  showMarker: [],
  deleteMarker: [],

  getSymbolGroups: ['', ''],
  findSymbolsByGroups: ['', ''],
  findAllSymbolGroupFromFile: [undefined, ''],
  isInSymbolLib: [],
  addSymbolFromFile: [],
  importSymbolLibrary: [undefined, undefined, true],
})

const own = guard('OMap', {
  // Only a missing scale is held back; 0 is passed on.
  setScale: (scale?: number) => (scale === undefined ? undefined : native('OMap').setScale(scale)),
  // The default applies only when no point is given. A record that lacks one coordinate moves
  // nothing and isn't completed from the default.
  moveToPoint(point: Partial<Point> = { x: 116.35805, y: 39.70361 }) {
    const { x, y } = point
    return x === undefined || y === undefined ? undefined : native('OMap').moveToPoint({ x, y })
  },
  /** Packs the colours in the caller's own record. */
  setMapControlStyle(style?: EditStyle) {
    if (!style) return undefined
    // After the first call these fields hold numbers, so the `typeof` test keeps a record that is
    // used again from being packed twice.
    for (const part of ['nodeColor', 'strokeFillColor', 'objectColor'] as const)
      if (typeof style[part] === 'object') style[part] = packEditColor(style[part], platform.os)
    // This colour is packed in the Android order on every platform. [255, 0, 0, 1] puts alpha and
    // red into the two highest bytes, which gives -65536 as a signed number; the three colours
    // above would have red in the lowest byte on iOS.
    if (typeof style.strokeColor === 'object') style.strokeColor = packEditColor(style.strokeColor, 'android')
    return native('OMap').setMapControlStyle(style)
  },
})

const unguarded = {
  clipMap(
    points: Point[] = [],
    layers: ClipLayer[] = [],
    saveAs: string | null = null,
    text = '',
    addition?: object,
    flag = true,
    work?: LongWorkOptions,
  ) {
    // Only Android gets the corners in physical pixels: with a ratio of 3, the point (10, 20)
    // becomes (30, 60). Elsewhere the numbers stay as they are.
    const ratio = platform.os === 'android' ? pixelRatio : 1
    const corners = points.map(({ x, y }) => ({ x: x * ratio, y: y * ratio }))
    return native('OMap').clipMap(corners, layers, saveAs, text, addition, flag, work)
  },
}

export const view = { ...forwarded, ...own, ...unguarded }
