import type { FileService } from '@/platform/files/files'
import { cleanPath, lastName, parentFolder } from '@/platform/files/path'
import { uniqueName } from '@/platform/files/uniqueName'
import type { Position as DevicePosition } from '@/platform/position'
import { createQueue } from '@/platform/queue'
import { DatasetType } from '../codes/DatasetType'
import { EventConst } from '../codes/EventConst'
import { DataError } from '../data/DataError'
import type { DatasetRef, Feature, Value } from '../data/types'
import { allLayers } from '../document/layerTree'
import { editorOf } from '../edit/Editor'
import { transformer, wgs84 } from '../geometry/crs'
import { lineLength } from '../geometry/lineLength'
import { isOnEarth } from '../geometry/localPlane'
import { middleOf } from '../geometry/middleOf'
import type { Position } from '../geometry/types'
import { droppedFilesOf } from '../media/DroppedFiles'
import { openFilm } from '../media/film'
import { knownPictures } from '../media/knownPictures'
import { localTime } from '../media/localTime'
import { MediaCallouts } from '../media/MediaCallouts'
import { addMediaFields, fileNames, type MediaField, storedNames } from '../media/mediaFields'
import { type PictureTags, pictureTags, tagsReach } from '../media/pictureTags'
import { SmallPictures } from '../media/smallPictures'
import { drawTourLine } from '../media/tourLine'
import type { Session } from '../session'
import { isGone, lastingRef } from '../session/lastingRef'
import { openedDataset } from '../session/openedDataset'
import { showMarks } from '../workspace/showMarks'

export interface MediaRecord {
  datasourceName: string
  datasetName: string
  mediaPaths: string[]
  /** What the object is called; otherwise by its time. */
  mediaName?: string
  /**
   * Where pictures stand that don't say it themselves: at a longitude and latitude, in the middle of what the map shows
   * ("map"), or nowhere ("own"); otherwise where the device is.
   */
  place?: [number, number] | 'map' | 'own'
}

/** The photos and films of one object. */
export interface MediaInfo {
  layerName: string
  geoID: number
  mediaName: string
  /** Paths in the device's tree. */
  mediaFilePaths: string[]
  description: string
  /** Longitude and latitude. */
  coordinate: { x: number; y: number }
  modifiedDate: string
  httpAddress: string
}

export interface MediaChange {
  name: MediaField
  value: string | string[]
}

interface Picture extends PictureTags {
  path: string
}

interface Devices {
  files: FileService
  position: DevicePosition
}

/** Within so many metres pictures were taken at one place. */
const sameSpot = 20

/** Photos and films that belong to places: they lie in the account's "Data/Media" and are named by objects of marks. */
export function createOMediaCollector(session: Session, { files, position }: Devices) {
  const { data } = session
  const dropped = droppedFilesOf(session, files)
  const folder = () => `${session.account}/Data/Media`
  const callouts = new MediaCallouts(session, new SmallPictures(files), (layerName, id) => {
    infoOf(layerName, id).then(
      // Somebody may have deleted the object since its photo was drawn.
      (info) => info && session.events.emit(EventConst.MEDIA_CAPTURE_TAP_ACTION, info),
      (error) => console.warn(`A photo's object can't be read: ${error}`),
    )
  })

  /** A layer by its path, its name or that of its dataset; a tour may not be on the map yet. */
  const find = async (name: string): Promise<{ ref: DatasetRef; alias: string; layerPath?: string }> => {
    const vectors = allLayers(session.document?.layers ?? []).flatMap(({ layer, path }) =>
      layer.kind === 'vector' ? [{ layer, path }] : [],
    )
    const shown =
      vectors.find(({ layer, path }) => path === name || layer.name === name) ??
      vectors.find(({ layer }) => layer.dataset === name)
    if (shown) {
      const { alias, dataset } = shown.layer
      return { ref: await openedDataset(session, alias, dataset), alias, layerPath: shown.path }
    }
    const alias = [...session.datasources.keys()].find((each) => name.endsWith(`@${each}`))
    if (!alias) throw new Error(`The map has no layer "${name}"`)
    return { ref: await openedDataset(session, alias, name.slice(0, -alias.length - 1)), alias }
  }

  async function infoOf(layerName: string, id: number): Promise<MediaInfo | undefined> {
    const ref = lastingRef(session, (await find(layerName)).ref)
    const [object] = await data.features(ref, [id])
    if (!object) return undefined
    const { crs } = await data.dataset(ref)
    const place = object.geometry ? middleOf(object.geometry) : [0, 0]
    const [x, y] = transformer(crs, wgs84)?.(place) ?? place
    const text = (field: MediaField) => String(object.values[field] ?? '')
    return {
      layerName,
      geoID: id,
      mediaName: text('MediaName'),
      mediaFilePaths: fileNames(object.values.MediaFilePaths).map((name) => `${folder()}/${name}`),
      description: text('Description'),
      coordinate: { x: x!, y: y! },
      modifiedDate: text('ModifiedDate'),
      httpAddress: text('HttpAddress'),
    }
  }

  /** Of a file that is given by its path, or by its name among the account's photos and films. */
  const pathOf = (path: string) => (path.includes('/') ? cleanPath(path) : `${folder()}/${path}`)
  /** Puts a file where photos and films are kept, unless it is there, and answers its name. */
  const keep = async (path: string): Promise<string> => {
    const clean = pathOf(path)
    if (parentFolder(clean) !== folder()) {
      const name = uniqueName(lastName(clean))
      await files.copy(clean, `${folder()}/${name}`)
      return name
    }
    if (!(await files.exists(clean))) throw new Error(`There is no ${clean}`)
    return lastName(clean)
  }
  /** What pictures say about themselves, else what the marks in this datasource say. */
  const look = async (paths: readonly string[], marks: string): Promise<Picture[]> => {
    const pictures: Picture[] = []
    for (const path of paths) {
      const beginning = (await files.content(pathOf(path))).slice(0, tagsReach)
      pictures.push({ path, ...pictureTags(new Uint8Array(await beginning.arrayBuffer())) })
    }
    if (pictures.every((picture) => picture.place)) return pictures
    const known = await knownPictures(session, marks)
    return pictures.map((picture) => ({ ...known.get(lastName(picture.path)), ...picture }))
  }

  /** The way from longitude and latitude into a dataset. */
  const into = async (ref: DatasetRef) => {
    const { crs } = await data.dataset(ref)
    const way = transformer(wgs84, crs)
    return { isOnPlan: !isOnEarth(crs), crs, place: (at: Position) => way?.(at) ?? at }
  }
  const mapCenter = ({ crs }: Awaited<ReturnType<typeof into>>): Position => {
    const { view, document } = session
    if (!view || !document) throw new Error('No map is on the screen')
    return transformer(document.crs, crs)?.(view.center()) ?? view.center()
  }

  const stop = async (
    pictures: readonly Picture[],
    coordinates: Position,
    mediaName?: string,
  ): Promise<Omit<Feature, 'id'>> => {
    const names: string[] = []
    for (const { path } of pictures) names.push(await keep(path))
    const time = pictures.find((picture) => picture.time)?.time ?? localTime()
    const values: Record<MediaField, Value> = {
      MediaName: mediaName ?? time,
      MediaFilePaths: storedNames(names),
      Description: '',
      HttpAddress: '',
      ModifiedDate: time,
    }
    return { geometry: { type: 'Point', coordinates }, values }
  }

  /** What the open map shows is a step of it: undo takes it back, and a map without a file is asked about before it goes. */
  const store = async (alias: string, ref: DatasetRef, stops: Omit<Feature, 'id'>[]): Promise<void> => {
    const shown = allLayers(session.document?.layers ?? []).find(
      ({ layer }) => layer.kind === 'vector' && layer.alias === alias && layer.dataset === ref.dataset,
    )
    if (shown) await editorOf(session).addAll(shown.path, stops)
    else {
      await data.append(ref, stops)
      session.dataChanged(ref.path, ref.dataset)
    }
  }

  /** One object for each place that the pictures were taken at. Rejects when nobody knows a place for them. */
  async function addMedia(record: MediaRecord, addToMap = true): Promise<boolean> {
    const { datasourceName: alias, datasetName, mediaPaths, mediaName, place } = record
    const ref = await openedDataset(session, alias, datasetName)
    const { datasets } = await data.datasource(ref.path)
    if (!datasets.some(({ name }) => name === datasetName))
      await data.createDataset(ref.path, { name: datasetName, type: DatasetType.CAD, crs: wgs84 })
    const target = await into(ref)
    const pictures = await look(mediaPaths, ref.path)
    const groups = target.isOnPlan ? [pictures] : byPlace(pictures)

    const elsewhere = async (): Promise<Position> => {
      if (place === 'map' || target.isOnPlan) return mapCenter(target)
      if (place === 'own') throw new DataError('Unplaced', "These pictures don't say where they were taken")
      if (place) return target.place(place)
      const { longitude, latitude } = await position.current()
      return target.place([longitude, latitude])
    }
    const places: Position[] = []
    for (const group of groups) {
      const own = target.isOnPlan ? undefined : group.find((picture) => picture.place)?.place
      places.push(own ? target.place(own) : await elsewhere())
    }
    // Files are copied only now: whoever tries again without a position would get them twice.
    const stops: Omit<Feature, 'id'>[] = []
    for (const [turn, group] of groups.entries()) stops.push(await stop(group, places[turn]!, mediaName))
    await addMediaFields(session, ref)
    if (addToMap && session.document) showMarks(session, alias, ref.path, datasetName)
    await store(alias, ref, stops)
    return true
  }

  /** One line at a time, or a tour would get two. */
  const inTurn = createQueue()
  const joinStops = async (ref: DatasetRef): Promise<boolean> => {
    const { hasLine, isNew } = await inTurn(() => drawTourLine(session, ref))
    if (isNew) session.dataChanged(ref.path, ref.dataset)
    return hasLine
  }
  const isTourData = async (ref: DatasetRef) => (await data.dataset(ref)).description === 'tour'
  session.events.on('dataChanged', async (ref) => {
    // A dataset that was deleted has changed, too.
    if (await isTourData(ref).catch(() => false))
      await joinStops(ref).catch((error) => console.warn(`The line of a tour stays as it was: ${error}`))
  })
  const updateTour = async (layerName: string) => joinStops((await find(layerName)).ref)

  /** Takes the name of a layer or that of its dataset. Files are always kept in the account's own folder. */
  async function saveMedia(
    layerName: string,
    id: number,
    _folder: string,
    changes: readonly MediaChange[],
    _addToMap?: boolean,
  ): Promise<boolean> {
    const ref = lastingRef(session, (await find(layerName)).ref)
    const [object] = await data.features(ref, [id])
    if (!object) return false
    await addMediaFields(session, ref)
    const next: Record<string, Value> = {}
    for (const { name, value } of changes) {
      const names: string[] = []
      if (Array.isArray(value)) for (const path of value) names.push(await keep(path))
      next[name] = Array.isArray(value) ? storedNames(names) : value
    }
    const before = Object.fromEntries(Object.keys(next).map((name) => [name, object.values[name] ?? null]))
    const write = async (values: Record<string, Value>) => {
      if (isGone(ref)) return
      await data.setValues(ref, id, values)
      session.dataChanged(ref.path, ref.dataset)
    }
    await write(next)
    session.history.add({ undo: () => write(before), redo: () => write(next) })
    if ('MediaFilePaths' in next) await dropped.note(fileNames(before.MediaFilePaths))
    return true
  }

  return {
    async initMediaCollector(path: string): Promise<boolean> {
      await files.createFolder(cleanPath(path))
      return true
    },
    addMedia,
    /** `mediaName` is a file in the folder of photos and films. */
    addArMedia: ({ mediaName, ...record }: CapturedMedia, addToMap?: boolean) =>
      addMedia({ ...record, mediaPaths: [mediaName] }, addToMap),
    addAIClassifyMedia: ({ mediaName, ...record }: CapturedMedia, addToMap?: boolean) =>
      addMedia({ ...record, mediaPaths: [mediaName] }, addToMap),

    /** Joins pictures by their way, in order of time. Those that don't say where they were taken are `unplaced`. */
    async addTour(layerName: string, items: readonly { uri: string }[]) {
      const { ref, alias } = await find(layerName)
      const { place } = await into(ref)
      const pictures = await look(
        items.map(({ uri }) => uri),
        ref.path,
      )
      const placed = pictures.filter((picture) => picture.place)
      const unplaced = pictures.length - placed.length
      if (placed.length < 2) return { result: false, unplaced }
      await addMediaFields(session, ref)
      const stops: Omit<Feature, 'id'>[] = []
      for (const picture of placed) stops.push(await stop([picture], place(picture.place!)))
      if (session.document) showMarks(session, alias, ref.path, ref.dataset)
      await store(alias, ref, stops)
      const result = await joinStops(ref)
      return { result, unplaced }
    },
    updateTour,

    saveMediaByDataset: saveMedia,
    saveMediaByLayer: saveMedia,
    getMediaInfo: infoOf,

    async removeMedias(): Promise<boolean> {
      callouts.clear()
      return true
    },
    /** Of these objects, those with photos or films that are still there. Whoever deletes objects has mostly done so before. */
    async removeByIds(ids: number[], layerName: string): Promise<boolean> {
      const { ref, layerPath } = await find(layerName)
      const left = (await data.features(ref, ids)).filter(
        ({ values }) => fileNames(values.MediaFilePaths).length > 0,
      )
      if (left.length === 0) return true
      if (!layerPath) throw new Error(`The map has no layer "${layerName}"`)
      return editorOf(session).remove(
        layerPath,
        left.map(({ id }) => id),
      )
    },
    async updateMedia(_layerName: string, _ids: number[]): Promise<boolean> {
      await callouts.follow()
      return true
    },
    async showMedia(layerName: string): Promise<boolean> {
      await callouts.set(layerName, true)
      return true
    },
    async hideMedia(layerName: string): Promise<boolean> {
      await callouts.set(layerName, false)
      return true
    },

    async getVideoInfo(path: string): Promise<{ duration: number; width: number; height: number }> {
      const { video, duration, close } = await openFilm(await files.content(cleanPath(path)))
      const { videoWidth: width, videoHeight: height } = video
      close()
      return { duration, width, height }
    },
    async isMediaLayer(layerName: string): Promise<boolean> {
      const fields = await data.fields((await find(layerName)).ref)
      return fields.some(({ name }) => name === 'MediaFilePaths')
    },
    isTourLayer: async (layerName: string) => isTourData((await find(layerName)).ref),
  }
}

interface CapturedMedia extends Omit<MediaRecord, 'mediaPaths'> {
  mediaName: string
}

/** Pictures taken at one place belong together; those without a place go with the first ones. */
function byPlace(pictures: readonly Picture[]): Picture[][] {
  const groups: Picture[][] = []
  for (const picture of pictures.toSorted((a, b) => Number(!a.place) - Number(!b.place))) {
    const near = groups.find(
      ([{ place }]) => !picture.place || !place || lineLength([place, picture.place]) < sameSpot,
    )
    if (near) near.push(picture)
    else groups.push([picture])
  }
  return groups
}
