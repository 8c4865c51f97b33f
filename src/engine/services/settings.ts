/*
 * Gives settings pages named getters and setters over the open map's document. Plain settings,
 * angles and coordinate systems go through session.change and so can be undone, while moving or
 * scaling goes through lookFrom or lookAt and leaves nothing to save. Input passes through
 * `number`, which accepts typed texts and throws on anything that isn't finite. Coordinate
 * systems, wherever they are taken from, end in setSystem, which converts the document.
 */
import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { cleanPath } from '@/platform/files/path'
import { EngineType } from '../codes/EngineType'
import { changeSystem } from '../document/changeSystem'
import { withProperties } from '../document/layerTree'
import type { ColorMode, MapSettings, MapViewState } from '../document/types'
import { webMercator } from '../geometry/crs'
import { datumMethods } from '../geometry/datum'
import { definitionIn } from '../geometry/systems/definitionIn'
import { Systems } from '../geometry/systems/Systems'
import type { CoordinateSystem, DatumTransformation } from '../geometry/types'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import { documentOf, lookAt, lookFrom, mapBounds, mapPlace } from '../session/place'
import { scaleBar } from '../view/scaleBar'
import { fileDatasets } from '../workspace/openDatasource'

/**
 * The position in this list is the stored colour mode, so the order must not change: 3 reads as
 * BLACK_WHITE_REVERSE.
 */
const colorModes = ['DEFAULT', 'BLACKWHITE', 'GRAY', 'BLACK_WHITE_REVERSE', 'ONLY_BLACK_WHITE_REVERSE']

/** The systems that the settings page offers, by the name they have there. */
const offered: Record<string, { name: string; text: string }> = {
  GCS_CHINA_2000: { name: 'GCS_CHINA_2000', text: 'EPSG:4490' },
  GCS_WGS_1984: { name: 'GCS_WGS_1984', text: 'EPSG:4326' },
  Xi_An_1980_China: { name: 'Xi-An 1980 China', text: 'EPSG:4610' },
  Beijing54_Albers_Equal_Area: {
    name: 'Beijing54_Albers_Equal_Area',
    text: '+proj=aea +lat_1=25 +lat_2=47 +lat_0=0 +lon_0=105 +x_0=0 +y_0=0 +ellps=krass +towgs84=15.8,-154.4,-82.3,0,0,0,0 +units=m +no_defs',
  },
  Sphere_Mercator: { name: 'Sphere_Mercator', text: 'EPSG:3857' },
}

/** A datum transformation as the settings page gives it: metres, arc seconds and parts per million. */
export interface TransformationRecord {
  /**
   * Read back as the method's name; when set, the method's code is accepted as well.
   */
  coordSysTransMethod: string
  translateX: number | string
  translateY: number | string
  translateZ: number | string
  rotateX: number | string
  rotateY: number | string
  rotateZ: number | string
  scaleDifference: number | string
}

/** What the open map's settings pages read and change. Setters answer true once the map has the value. */
export function createSettingsOperations(session: Session, files: FileService = deviceFiles) {
  // Makes a getter that looks up the document at each call, so it follows whichever map is open by
  // then.
  const read =
    <K extends keyof MapSettings>(key: K) =>
    async () =>
      documentOf(session).settings[key]

  const set = async (changes: Partial<MapSettings>): Promise<boolean> => {
    documentOf(session)
    session.change((document) =>
      withProperties(document, { settings: withProperties(document.settings, changes) }),
    )
    return true
  }
  // The type lets through only keys whose setting is a boolean; a text or number setting can't be
  // given by mistake. The value is turned into a real boolean before it is stored.
  const flag =
    (key: { [K in keyof MapSettings]: MapSettings[K] extends boolean ? K : never }[keyof MapSettings]) =>
    (on: boolean) =>
      set({ [key]: Boolean(on) })

  // Moves the view without session.change, which is why scrolling and zooming make no undo step.
  const look = async (place: Partial<Pick<MapViewState, 'center' | 'scale'>>): Promise<boolean> => {
    lookFrom(session, place)
    return true
  }
  // Angles belong to the document, unlike centre and scale, so turning the map is a change that
  // can be undone.
  const turn = async (place: Partial<MapViewState>): Promise<boolean> => {
    const now = mapPlace(session)
    // withProperties hands back the same object when no value differs, so setting the angle that
    // the map already has adds no undo step.
    if (withProperties(now, place) === now) return true
    // Undo turns the map back where it is by then, not where it once was.
    lookFrom(session, {})
    session.change((document) => ({ ...document, view: { ...document.view, ...place } }))
    return true
  }

  // As in `turn`, the present place is settled first, so that undo comes back to it and
  // changeSystem starts from what the user sees.
  const setSystem = (system: CoordinateSystem) => {
    lookFrom(session, {})
    session.change((document) => changeSystem(document, system))
  }
  // The transformation is part of the coordinate system. Taking it away removes the key instead of
  // storing undefined, and the view and its centre keep their numbers, since the system itself
  // stays the same.
  const setTransformation = async (transformation: DatumTransformation | undefined) => {
    const { transformation: _, ...own } = documentOf(session).crs
    const crs = transformation ? { ...own, transformation } : own
    lookFrom(session, {})
    session.change((document) => ({ ...document, crs }))
    return true
  }
  const copySystem = (system: CoordinateSystem | null | undefined) => {
    documentOf(session)
    // Without a definition there is nothing to take over: the answer is false and the map keeps
    // its system.
    if (!system?.definition) return false
    setSystem(system)
    return { prjCoordSysName: system.name }
  }

  return {
    getScaleData: async () => {
      // The scale bar is measured on the view, so it can't be had from the document alone.
      if (!session.view) throw new Error('The map is not on the screen')
      const { title, width } = scaleBar(session.view, documentOf(session))
      return { title, width }
    },

    getMapAngle: async () => mapPlace(session).angle,
    setMapAngle: (angle: number) => turn({ angle: number(angle) }),
    getMapSlantAngle: async () => mapPlace(session).slant,
    setMapSlantAngle: (slant: number) => turn({ slant: number(slant) }),

    getMapBackgroundColor: read('background'),
    setMapBackgroundColor: (red: number, green: number, blue: number) => {
      // Rounds, then keeps each part within 0 to 255: 300 becomes 255 and -4 becomes 0.
      const parts = [red, green, blue].map((part) => Math.min(Math.max(Math.round(number(part)), 0), 255))
      // The padding keeps two digits for each part: 7 becomes "07", without which the colour would
      // be too short.
      const background = `#${parts.map((part) => part.toString(16).padStart(2, '0')).join('')}`
      return set({ background: background.toUpperCase() })
    },
    getMapColorMode: async () => colorModes[documentOf(session).settings.colorMode],
    async setMapColorMode(mode: number) {
      // Any number that is no position in the list, such as 5, -1 or 1.5, is refused before the
      // map changes.
      if (!colorModes[mode]) throw new Error(`There is no colour mode ${mode}`)
      return set({ colorMode: mode as ColorMode })
    },

    getMarkerFixedAngle: read('fixedMarkerAngle'),
    setMarkerFixedAngle: flag('fixedMarkerAngle'),
    getTextFixedAngle: read('fixedTextAngle'),
    setTextFixedAngle: flag('fixedTextAngle'),
    getFixedTextOrientation: read('fixedTextOrientation'),
    setFixedTextOrientation: flag('fixedTextOrientation'),

    getMapViewBounds: async () => mapBounds(session),
    /** False for an area without width or height. */
    async setMapViewBounds(left: number, bottom: number, right: number, top: number) {
      const bounds = { left: number(left), bottom: number(bottom), right: number(right), top: number(top) }
      // Answers before the view is touched, so a refused area leaves the map where it was.
      if (bounds.right <= bounds.left || bounds.top <= bounds.bottom) return false
      // The bounds are taken to be in the map's own system.
      lookAt(session, bounds, documentOf(session).crs)
      return true
    },
    getMapCenter: async () => {
      const [x, y] = mapPlace(session).center
      return { x, y }
    },
    setMapCenter: (x: number, y: number) => look({ center: [number(x), number(y)] }),
    /** N of "1:N"; the setter takes 1/N. */
    getMapScale: async () => mapPlace(session).scale,
    async setMapScale(fraction: number) {
      // Zero has no denominator to show, and a negative scale has no meaning; texts that are no
      // number have already thrown.
      if (!(number(fraction) > 0)) throw new Error('A scale is a number above 0')
      // Twelve digits are enough for a scale and drop the noise of the division:
      // 24999.999999999996 would become 25000.
      return look({ scale: Number((1 / number(fraction)).toPrecision(12)) })
    },

    getPrjCoordSys: async () => documentOf(session).crs.name,
    async setPrjCoordSys(code: string | number) {
      // A name from the settings page wins, then a number is read as an EPSG code, and anything
      // else is taken as a definition. So 31467 becomes "EPSG:31467", and "Sphere_Mercator"
      // becomes "EPSG:3857".
      const { name, text } = offered[code] ?? { text: Number(code) ? `EPSG:${code}` : String(code) }
      const system = (await Systems.open()).ofText(text)
      documentOf(session)
      if (!system) throw new Error(`There is no coordinate system "${code}"`)
      // An offered system keeps the page's name for it, so getPrjCoordSys answers with a name that
      // the page knows.
      setSystem(name ? { ...system, name } : system)
      return true
    },
    async copyPrjCoordSysFromDatasource(server: string, engineType: number = EngineType.PQB) {
      // For any other engine the server isn't asked: the map gets web Mercator under the name that
      // the settings page uses.
      if (engineType !== EngineType.PQB) return copySystem({ ...webMercator, name: 'Sphere_Mercator' })
      // The first dataset speaks for the whole datasource; one without datasets gives false.
      return copySystem((await fileDatasets(session, server))[0]?.crs)
    },
    async copyPrjCoordSysFromDataset(alias: string, dataset: string) {
      // The dataset is opened first, because the data service is asked by what openedDataset
      // returns.
      return copySystem((await session.data.dataset(await openedDataset(session, alias, dataset))).crs)
    },
    async copyPrjCoordSysFromFile(path: string, _extension?: string) {
      const text = definitionIn(await files.readText(cleanPath(path)))
      // copySystem's false becomes an error record here, whereas copying from a datasource or
      // dataset answers plain false.
      return copySystem((await Systems.open()).ofText(text)) || { error: 'ILLEGAL_COORDSYS' }
    },

    getMapDynamicProjection: read('dynamicProjection'),
    setMapDynamicProjection: flag('dynamicProjection'),
    /** Empty: data come to the map as their own systems know it. */
    getCoordSysTransMethod: async () => {
      const method = documentOf(session).crs.transformation?.method
      // Also empty when the stored code isn't among the known methods.
      return datumMethods.find(({ code }) => code === method)?.name ?? ''
    },
    /** What the map was told last; null without a transformation. */
    async getCoordSysTransMethodAndParams(): Promise<TransformationRecord | null> {
      const { transformation } = documentOf(session).crs
      const method = datumMethods.find(({ code }) => code === transformation?.method)
      if (!transformation || !method) return null
      // The order is the one in which setCoordSysTransMethodAndParams stores them. Missing
      // parameters read as 0, so a transformation with only three shifts comes back with zero
      // rotations and scale difference.
      const [translateX = 0, translateY = 0, translateZ = 0, ...others] = transformation.parameters
      const [rotateX = 0, rotateY = 0, rotateZ = 0, scaleDifference = 0] = others
      return {
        ...{ coordSysTransMethod: method.name, translateX, translateY, translateZ },
        ...{ rotateX, rotateY, rotateZ, scaleDifference },
      }
    },
    /** An empty method takes the transformation away. */
    async setCoordSysTransMethodAndParams(
      record: Pick<TransformationRecord, 'coordSysTransMethod'> & Partial<TransformationRecord>,
    ) {
      if (record.coordSysTransMethod === '') return setTransformation(undefined)
      // Matches the name or the code, and a code may be a number or a text: 9607 and "9607" find
      // the same method.
      const method = datumMethods.find(({ name, code }) =>
        [name, String(code)].includes(String(record.coordSysTransMethod)),
      )
      if (!method) throw new Error(`There is no transformation "${record.coordSysTransMethod}"`)
      const { translateX, translateY, translateZ, rotateX, rotateY, rotateZ, scaleDifference } = record
      // This order is what the getter unpacks; change both together.
      const parameters = [translateX, translateY, translateZ, rotateX, rotateY, rotateZ, scaleDifference]
      // All seven are stored, with 0 for those left out. An empty text isn't taken as left out:
      // `number` throws, and the map stays as it was.
      return setTransformation({
        method: method.code,
        parameters: parameters.map((each) => number(each ?? 0)),
      })
    },
  }
}

/** Typed values may come as texts. */
function number(value: unknown): number {
  // A blank text is left unconverted and so refused below; Number would have made it 0. " 1.5 "
  // gives 1.5.
  const read = typeof value === 'string' && value.trim() ? Number(value) : value
  if (typeof read === 'number' && Number.isFinite(read)) return read
  throw new Error(`"${value}" is no number`)
}
