import type { FileService } from '@/platform/files/files'
import { fileNameOf } from '@/platform/files/safeName'
import { createQueue } from '@/platform/queue'
import type { ArStage } from '../ar/ArStage'
import { Draft, storeDrafts } from '../ar/Draft'
import { type DrawnShape, inDataset, shapesOf, storeShapes } from '../ar/storePlaces'
import { Walk } from '../ar/Walk'
import { timeText, WalkRecords } from '../ar/WalkRecords'
import { ArEvent } from '../codes/ArEvent'
import { DataError } from '../data/DataError'
import { linesOf } from '../geometry/lines'
import type { Session } from '../session'
import { giveName } from '../workspace/newNames'

/**
 * Records walks with the camera's picture. Each position is on the device as soon as it is taken: a walk that nobody has
 * saved becomes a line when its session ends, or the next time when the page died.
 */
export function createOCollectSceneFormView(session: Session, stage: ArStage, files: FileService) {
  const { data, events } = session
  let records: WalkRecords | undefined
  let walk: Walk | undefined
  let draft: Draft | undefined
  /** As what the present walk is stored already. */
  let stored = new Set<DrawnShape>()

  /** One after the other: what is saved must not be cleared or closed meanwhile. */
  const inTurn = createQueue()
  const source = () => {
    if (!records) throw new DataError('NotFound', 'No datasource takes walks yet')
    return records
  }
  const openDraft = () => {
    if (!records || stored.size > 0) return undefined
    const head = { ...records.place(records.ways), shape: 'line', values: records.newValues('Line') } as const
    draft ??= new Draft(session, files, head)
    return draft
  }
  const way = () => {
    walk ??= new Walk(stage, {
      onLength: (metres) => events.emit(ArEvent.TOTAL_LENGTH, { totalLength: Number(metres.toFixed(2)) }),
      onPlace: (place) => openDraft()?.keep({ place }),
      onPlaces: (all) => openDraft()?.keep({ all: [...all] }),
      onEnd: () => void inTurn(keepRest).catch(tellDraft),
    })
    return walk
  }
  const clear = async () => {
    way().clear()
    stored = new Set()
    await drop()
  }
  const drop = async () => {
    const over = draft
    draft = undefined
    await over?.remove()
  }
  const saveAs = async (shape: 'line' | 'area'): Promise<boolean> => {
    if (stored.has(shape)) return true
    const ref = source().place(source().ways)
    const shapes = await inDataset(session, ref, shapesOf(shape, way().places))
    if (shapes.length === 0) return false
    await storeShapes(session, ref, shapes, source().newValues(shape === 'line' ? 'Line' : 'Region'))
    stored.add(shape)
    await drop()
    return true
  }
  /** Whoever saved too early walks on: nothing of the way is missing. */
  const saveOrGoOn = (shape: 'line' | 'area') =>
    inTurn(async () => {
      try {
        return await saveAs(shape)
      } finally {
        if (stored.size === 0) way().isRecording = true
      }
    })
  /** Stores a walk that nobody has saved. Whoever hasn't moved leaves nothing. */
  const keepRest = async (): Promise<boolean> => {
    const isKept = records !== undefined && stored.size === 0 && (await saveAs('line'))
    walk?.clear()
    stored = new Set()
    return isKept
  }
  const close = async (): Promise<boolean> => {
    const isKept = await keepRest().catch(tellDraft)
    const over = records
    records = undefined
    draft = undefined
    const isShown = session.document?.datasources.some(({ alias }) => alias === over?.alias)
    if (over && !isShown) await session.closeDatasource(over.alias)
    return isKept
  }

  return {
    async initSceneFormView(
      alias: string,
      ways: string,
      points: string,
      _language: string,
      folder: string,
    ): Promise<number> {
      const path = `${folder.replace(/\/$/, '')}/${fileNameOf(alias)}.pqb`
      return inTurn(async () => {
        records = await WalkRecords.open(session, alias, path, ways, points)
        way()
        return storeDrafts(session, files)
      })
    },
    /** Begins a new walk. One under way that nobody has saved is stored first. */
    startRecording: () =>
      inTurn(async () => {
        await keepRest()
        way().isRecording = true
      }),
    async stopRecording(): Promise<void> {
      way().isRecording = false
    },
    /** False when the walk is too short to be one. It goes on then. */
    saveData: (_kind: 'line') => saveOrGoOn('line'),
    saveRegionData: () => saveOrGoOn('area'),
    /** Stores the tapped point, or where the device stands. */
    saveGPSData: (_kind: 'point') =>
      inTurn(async () => {
        const { here } = way()
        if (!here) throw new DataError('Unplaced', 'Nobody knows yet where the device stands')
        const ref = source().place(source().points)
        const shapes = await inDataset(session, ref, shapesOf('points', [here]))
        await storeShapes(session, ref, shapes, source().newValues('Point'))
        way().show({ shape: 'points', places: [here] })
        return true
      }),
    /** Leaves a stored walk in the picture. */
    async routeAdd(): Promise<void> {
      const { places } = way()
      for (const shape of stored) way().show({ shape, places: [...places] })
    },
    clearData: () => inTurn(clear),
    /** Takes stored records out of the picture, too. They stay in their datasets. */
    clearAllData: () =>
      inTurn(async () => {
        await clear()
        way().clearRecords()
      }),

    async fixedPosition(_flag: boolean, lon: number, lat: number, _height: number): Promise<void> {
      way().fix(lon, lat)
    },
    async getFixedPosition(): Promise<{ x: number; y: number } | undefined> {
      const { datum } = way()
      return datum && { x: datum.lon, y: datum.lat }
    },
    /** Whether anything but the camera's picture is seen. False while there is none. */
    async setArSceneViewVisible(isVisible: boolean): Promise<boolean> {
      if (!stage.session) return false
      stage.session.room.style.visibility = isVisible ? '' : 'hidden'
      return true
    },
    async setViewMode(mode: 0 | 1): Promise<void> {
      way().takesTaps = mode === 1
    },
    async switchViewMode(): Promise<void> {
      way().takesTaps = !way().takesTaps
    },
    isShowTrace: async () => way().isRecording || way().places.length > 0,

    /** Further walks go there. One under way still gets where it began. */
    setDataSource: (name: string, path: string) =>
      inTurn(async () => {
        const { alias, ways, points } = source()
        if (alias === name) return
        await close()
        records = await WalkRecords.open(session, name, path, ways, points)
      }),
    closeCurrentDatasource: () => inTurn(close),
    /** False while it is in use under its old name elsewhere. */
    dataSourceReName: (name: string, newName: string, path: string) =>
      inTurn(async () => {
        const isOpen = records?.alias === name
        const { ways = '', points = '' } = records ?? {}
        if (isOpen) await close()
        const newPath = `${path.slice(0, path.lastIndexOf('/'))}/${fileNameOf(newName)}.pqb`
        const move = { from: { path }, to: { path: newPath } }
        await giveName(session, files, { move }, () => data.renameDatasource(path, newPath))
        if (isOpen) records = await WalkRecords.open(session, newName, newPath, ways, points)
        return true
      }),
    getSystemTime: async () => `Walks_${timeText()}`,

    getHistoryData: async () => ({ history: await source().list() }),
    isLineDataset: async (index: number) => source().at(index).type === 'LINE',
    async loadData(index: number, _isLine: boolean): Promise<void> {
      const record = source().at(index)
      const geometry = await source().placesOf(record)
      if (!geometry) return
      if (geometry.type === 'Point') return way().show({ shape: 'points', places: [geometry.coordinates] })
      const shape = record.type === 'REGION' ? 'area' : 'line'
      for (const places of linesOf(geometry)) way().show({ shape, places })
    },
    deleteData: (index: number) => inTurn(() => source().remove(index)),
    async reNameDataSource(name: string, newName: string): Promise<void> {
      const all = await source().list()
      if (name !== newName && all.some((record) => record.name === newName))
        throw new DataError('Exists', `There is a record "${newName}" already`)
      await source().set(source().named(name), { Name: newName })
    },
    getDescription: async (name: string) => source().named(name).remark,
    addDescription: (name: string, text: string) => source().set(source().named(name), { Remark: text }),

    /** The page has gone, whichever way. */
    onDestroy: () =>
      inTurn(async () => {
        await close()
        walk?.end()
        walk = undefined
      }),
  }
}

function tellDraft(error: Error): false {
  console.error(`A walk waits on the device to be stored: ${error.message}`)
  return false
}
