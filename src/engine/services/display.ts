import { files } from '@/platform/files/files'
import { platform } from '@/platform/platform'
import { position as receiver } from '@/platform/position'
import { EventConst } from '../codes/EventConst'
import { defaultStyle } from '../document/defaultStyle'
import { withProperties } from '../document/layerTree'
import { styledBy } from '../document/styleRecord'
import type { MapDocument, MapSettings } from '../document/types'
import { nearTo, worldWidth } from '../geometry/aroundEarth'
import { transformer, wgs84 } from '../geometry/crs'
import { isLocalPlane } from '../geometry/localPlane'
import type { Bounds, Position } from '../geometry/types'
import { OwnPosition } from '../locate/OwnPosition'
import type { Session } from '../session'
import { extentOf } from '../session/extentOf'
import { documentOf } from '../session/place'
import { pinSymbol } from '../symbols/pin'
import { colorsOf, recolored } from '../view/pictureColors'
import type { OverlayItem } from '../view/types'
import { geographic } from './gestures'

interface Point {
  x: number
  y: number
}

/** Colours come packed into signed 32-bit numbers; sizes and widths are millimetres. */
interface EditStyle {
  nodeStyle?: string
  nodeColor?: unknown
  nodeSize?: number
  strokeColor?: unknown
  strokeFillColor?: unknown
  strokeWidth?: number
  objectColor?: unknown
  objectWidth?: number
}

/** What a map snaps to that has no list of its own. */
const usualScales = [
  500, 1000, 2000, 5000, 10_000, 25_000, 50_000, 100_000, 250_000, 500_000, 1_000_000, 2_500_000, 5_000_000,
  10_000_000, 25_000_000, 50_000_000, 100_000_000,
]

/** Moves the map on the screen, finds places on it and switches how it is shown. */
export function createDisplayOperations(session: Session) {
  const shown = () => {
    if (!session.view) throw new Error('No map is on the screen')
    return session.view
  }
  const set = async (properties: Partial<MapSettings>) => {
    documentOf(session)
    session.change((document) => {
      const settings = withProperties(document.settings, properties)
      return settings === document.settings ? document : { ...document, settings }
    })
    return true
  }
  /** Of a longitude and latitude. On a plane of its own no place has such. */
  const onMap = ({ x, y }: Point): Position => {
    const { crs } = documentOf(session)
    if (isLocalPlane(crs)) return [Number.NaN, Number.NaN]
    return transformer(wgs84, crs)?.([x, y]) ?? [x, y]
  }
  /** Where a place lies that the map itself has told (`geographic`). */
  const toldPlace = ({ x, y }: Point): Position =>
    isLocalPlane(documentOf(session).crs) ? [x, y] : onMap({ x, y })
  const ownPosition = new OwnPosition(session, ([x, y]) => onMap({ x, y }))
  const pin = (place: Position, text?: string): OverlayItem[] => [
    {
      geometry: { type: 'Point', coordinates: place },
      style: { marker: { symbol: pinSymbol, size: 9, color: '#E53935', angle: 0, opacity: 1 } },
      text,
    },
  ]

  let hasMagnifier = false

  /** The map before its colours were tried out, for as long as nobody said whether they stay. */
  let untried: MapDocument | null = null
  session.events.on('mapReplaced', () => {
    untried = null
  })
  const tryOut = (next: (document: MapDocument) => MapDocument, trial?: boolean) => {
    untried ??= documentOf(session)
    session.change(next, { trial })
  }

  return {
    async zoom(factor: number) {
      const view = shown()
      if (!(factor > 0)) return false
      view.moveTo({ zoom: factor })
      return true
    },
    /** Takes 1/N of "1:N". */
    async setScale(scale: number) {
      if (!(scale > 0 && Number.isFinite(1 / scale))) return false
      shown().moveTo({ scale: Number((1 / scale).toPrecision(12)) })
      return true
    },
    async viewEntire() {
      const extent = await extentOf(documentOf(session), session.data, session.path)
      if (extent) shown().fit(extent)
      return extent !== null
    },
    async refreshMap() {
      shown().refresh()
      return true
    },
    /** The map is in front, or no longer: only then it shows where the device is. */
    async showOwnPosition(isInFront: boolean) {
      ownPosition.show(isInFront)
      return true
    },
    /** The map goes along from there. False when the device is outside of all that the map shows. */
    async moveToCurrent() {
      const fix = await receiver.current()
      const place = onMap({ x: fix.longitude, y: fix.latitude })
      const extent = await extentOf(documentOf(session), session.data, session.path)
      const world = worldWidth(documentOf(session).crs)
      if (!place.every(Number.isFinite) || (extent && !holds(extent, place, world))) return false
      shown().follow(place, true)
      ownPosition.found(fix)
      return true
    },
    /** Whether anybody knows where on the earth the map lies. */
    isOnEarth: async () => !isLocalPlane(documentOf(session).crs),
    /** Answers when the map is there. */
    async moveToPoint(point: Point) {
      const place = toldPlace(point)
      if (!place.every(Number.isFinite)) return false
      await shown().moveTo({ center: place })
      return true
    },
    /** In map units. */
    async getCurrentPosition() {
      const { longitude, latitude } = await receiver.current()
      const [x, y] = onMap({ x: longitude, y: latitude })
      return { x, y }
    },
    async getCurrentLocation() {
      const { longitude, latitude } = await receiver.current()
      return { longitude, latitude }
    },
    async getMapcenterPosition() {
      const document = documentOf(session)
      const [x, y] = geographic(document, session.view?.center() ?? document.view.center)
      return { x, y }
    },
    async toLocationPoint({ x, y, pointName }: Point & { pointName?: string }) {
      const place = onMap({ x: Number(x), y: Number(y) })
      if (!place.every(Number.isFinite)) return false
      shown().setOverlay(searchedPlace, pin(place, pointName))
      void shown().moveTo({ center: place })
      return true
    },
    async pixelPointToMap(point: Point) {
      const [x, y] = geographic(documentOf(session), shown().toMap(point))
      return { x, y }
    },
    mapToPixel: async (point: Point) => shown().toScreen(toldPlace(point)),

    async enableRotateTouch(turn: boolean) {
      shown().set({ turn })
      return true
    },
    async enableSlantTouch(slant: boolean) {
      shown().set({ slant })
      return true
    },
    setAntialias: (antialias: boolean) => set({ antialias }),
    isAntialias: async () => documentOf(session).settings.antialias,
    setVisibleScalesEnabled(visibleScalesEnabled: boolean) {
      const { visibleScales } = documentOf(session).settings
      return set({
        visibleScalesEnabled,
        ...(visibleScalesEnabled && !visibleScales.length && { visibleScales: usualScales }),
      })
    },
    isVisibleScalesEnabled: async () => documentOf(session).settings.visibleScalesEnabled,
    setOverlapDisplayed: (overlap: boolean) => set({ overlap }),
    isOverlapDisplayed: async () => documentOf(session).settings.overlap,
    setDynamicProjection: () => set({ dynamicProjection: true }),
    async setDynamicviewsetVisible(overlays: boolean) {
      shown().set({ overlays })
      return true
    },
    isMagnifierEnabled: async () => hasMagnifier,
    async setIsMagnifierEnabled(magnifier: boolean) {
      shown().set({ magnifier })
      hasMagnifier = magnifier
      return true
    },
    async setPOIOptimized(clearTexts: boolean) {
      shown().set({ clearTexts })
      return true
    },

    updateMapFixColorsMode: async (code: number, value: number, trial?: boolean) => {
      const held = Math.max(-100, Math.min(100, Number(value) || 0))
      tryOut((document) => {
        const fixedColors = { ...document.settings.fixedColors, [code]: held }
        return { ...document, settings: { ...document.settings, fixedColors } }
      }, trial)
      return true
    },
    getMapFixColorsModeValue: async (code: number) => documentOf(session).settings.fixedColors[code] ?? 0,
    /** With true the colours are as before they were tried out; with false they stay. */
    async resetMapFixColorsModeValue(giveBack: boolean) {
      if (giveBack && untried) session.restore(untried)
      untried = null
      return true
    },
    /** Gives the map the colours of a picture, and says by an event how it went. */
    async matchPictureStyle(picture: string) {
      try {
        const content = /^[a-z]+:/i.test(picture)
          ? await (await fetch(picture)).blob()
          : await files.content(picture)
        const colors = await colorsOf(content)
        tryOut((document) => recolored(document, colors))
        session.events.emit(EventConst.MATCH_IMAGE_RESULT, { result: true })
      } catch (error) {
        console.warn(`The picture's colours can't be used: ${(error as Error).message}`)
        session.events.emit(EventConst.MATCH_IMAGE_RESULT, { result: false })
      }
    },
    /** A match tells its result once and then nobody. */
    deleteMatchPictureListener: async () => true,

    /** How drafts and edited objects look. */
    async setMapControlStyle(style: EditStyle) {
      const usual = defaultStyle(0)
      const { marker } = style.nodeStyle ? styledBy(usual, style.nodeStyle) : usual
      const ios = platform.os === 'ios'
      const line = unpacked(style.objectColor, ios)
      const fill = unpacked(style.strokeFillColor, ios)
      const node = unpacked(style.nodeColor, ios)
      const border = unpacked(style.strokeColor, false)
      shown().set({
        draft: {
          marker: { ...marker, ...(node && { color: node.color, opacity: node.opacity }) },
          line: { ...usual.line, ...(line ?? border), width: style.objectWidth ?? style.strokeWidth ?? 0.8 },
          fill: { ...usual.fill, ...fill },
        },
        ...(node && { handle: { color: node.color, size: 0.6 + (style.nodeSize ?? 1) } }),
      })
      return true
    },

    async showMarker(longitude: number, latitude: number, tag: number) {
      const place = onMap({ x: longitude, y: latitude })
      if (!place.every(Number.isFinite)) return false
      shown().setOverlay(markerOf(tag), pin(place))
      return true
    },
    async deleteMarker(tag: number) {
      shown().setOverlay(markerOf(tag), [])
      return true
    },
  }
}

/** The overlay that shows the place a search ended at. */
export const searchedPlace = 'searched place'

const markerOf = (tag: number) => `marker ${tag}`

/** `world`: from edge to edge. The area may reach across one. */
function holds({ left, bottom, right, top }: Bounds, place: Position, world: number): boolean {
  const [x, y] = nearTo(place, (left + right) / 2, world)
  return x >= left && x <= right && y >= bottom && y <= top
}

/** From the top byte on: alpha, then red, green and blue, or the other way round. */
function unpacked(packed: unknown, blueFirst: boolean) {
  if (typeof packed !== 'number') return undefined
  const bytes = [16, 8, 0].map((shift) => (packed >>> shift) & 255)
  const color = (blueFirst ? bytes.reverse() : bytes).map((byte) => byte.toString(16).padStart(2, '0'))
  return { color: `#${color.join('')}`.toUpperCase(), opacity: (packed >>> 24) / 255 }
}
