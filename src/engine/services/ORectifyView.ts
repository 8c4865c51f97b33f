import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { fileNameOf } from '@/platform/files/safeName'
import type { TransformationKind } from '../codes/TransformationMode'
import { DataError } from '../data/DataError'
import { unknownSystem } from '../geometry/crs'
import { controlPointsOf, isWhole, type LoosePair, type Side } from '../registration/ControlPoints'
import { fitPairs } from '../registration/fitPairs'
import { type ChosenDatasets, halfMap } from '../registration/halfMap'
import { errorText } from '../registration/placeText'
import {
  type Registration,
  readRegistration,
  registrationEnding,
  registrationText,
} from '../registration/Registration'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import { createSideWork, type LongWorkOptions } from '../worker/sideWork'
import { followData } from '../workspace/systemSince'

export interface ControlPointSet {
  /** Null where a point is still missing before others. */
  originalPoints: ({ x: number; y: number } | null)[]
  targetPoints: ({ x: number; y: number } | null)[]
}

/** One dataset and what becomes of it. */
export interface RectifyDatasetParams {
  datasourceName: string
  datasetName: string
  /** 1: the result becomes a new dataset, 0: it takes the place of the old one. */
  saveAs: number
  outputDatasourceName?: string
  outputDatasetName?: string
  /** Of a picture or grid: its cells are made anew in this way, and of this size. */
  isResmaple?: boolean
  resmapleMode?: number
  cellSize?: number | string
}

const resamplingOf = ({ isResmaple, resmapleMode, cellSize }: RectifyDatasetParams) =>
  isResmaple ? { mode: resmapleMode, cellSize: Number(cellSize) || undefined } : undefined

/** Brings data to where control points say they belong. */
export function createORectifyView(
  session: Session,
  files: FileService = deviceFiles,
  sideWork = createSideWork(session.data, files),
) {
  const { data } = session
  const points = controlPointsOf(session)
  /** What this registration has moved in its place: its control points no longer lie on it. */
  const moved = new Map<string, string>()

  const show = (side: Side) => async (chosen: ChosenDatasets[]) => {
    const half = await halfMap(session, chosen)
    points.set({ halves: { ...points.now.halves, [side]: half } })
    return true
  }
  const pointsOf = (side: Side) => {
    const placed = points.now.pairs.map((pair) => pair[side])
    return placed
      .slice(0, placed.findLastIndex(Boolean) + 1)
      .map((position) => position && { x: position[0], y: position[1] })
  }
  const registration = (mode = points.now.mode): Registration => {
    const { pairs, halves } = points.now
    if (!pairs.every(isWhole))
      throw new DataError('BadValue', 'A control point is missing', { code: 'too-few' })
    const [from, to] = [halves.original, halves.target].map((half) => half?.system ?? unknownSystem)
    const made = { mode, pairs: [...pairs], from, to }
    fitPairs(mode, made.pairs)
    return made
  }

  /**
   * All of a dataset goes there, or nothing. A name that is taken stays with its dataset: answered is the one that the
   * result has got.
   */
  const register = async (
    row: RectifyDatasetParams,
    registration: Registration,
    options: LongWorkOptions,
  ): Promise<string> => {
    const { datasourceName, datasetName, outputDatasourceName, outputDatasetName } = row
    const from = await openedDataset(session, datasourceName, datasetName)
    const by = JSON.stringify([registration.mode, registration.pairs])
    if (!row.saveAs && (await data.movedBy(from)) === by) return datasetName
    const wanted = row.saveAs
      ? await openedDataset(session, outputDatasourceName || datasourceName, outputDatasetName || datasetName)
      : from
    const revision = await data.revision(from)
    const made = await sideWork({
      ...{ ...options, job: 'register', inputs: [from] },
      order: { registration, name: wanted.dataset, resampling: resamplingOf(row) },
      async takeHome(path, datasets) {
        await data.openDatasource(path)
        try {
          if (row.saveAs) return (await data.copyDatasets(path, datasets, wanted.path))[0]
          await data.takeShapes(from, { path, dataset: datasets[0] }, revision, by)
          return datasetName
        } finally {
          await data.closeDatasource(path)
        }
      },
    })
    // Steps that were taken before would write objects back to where they lay.
    if (!row.saveAs) {
      session.history.clear()
      await followData(session)
    }
    session.dataChanged(wanted.path, made)
    return made
  }

  return {
    setRectifyDataset(chosen: ChosenDatasets[]): Promise<boolean> {
      moved.clear()
      return show('original')(chosen)
    },
    setReferDataset: show('target'),
    setTransformationMode: (mode: TransformationKind): void => points.set({ mode }),
    setSplit: (split: number): void => points.set({ split }),
    setIsAssociatedView: (isLinked: boolean): void => points.set({ isLinked }),
    setCurrentIndex: (current: number): void => points.set({ current }),
    setOriginalControlPoint: (index: number, x: number, y: number): void =>
      points.place(index, 'original', [x, y]),
    setTargetControlPoint: (index: number, x: number, y: number): void =>
      points.place(index, 'target', [x, y]),
    removeControlPoint: (index: number): void => points.remove(index),
    getControlPoints: (): ControlPointSet => ({
      originalPoints: pointsOf('original'),
      targetPoints: pointsOf('target'),
    }),
    /** How far each pair is off, with its unit; empty where nothing can be said yet. Pairs may be given for a trial. */
    getControlPointErrors: (pairs?: LoosePair[]): string[] =>
      points.errors(pairs).map((error) => errorText(error, points.now.halves.target?.system)),
    isAllPointEffect: (): boolean => points.now.pairs.every(isWhole),
    /** Rejects pairs that leave it open where data belong. */
    checkControlPoints(): boolean {
      registration()
      return true
    },

    /** Under a name that is taken, the file gets a number. */
    async rectifyInfoSaveAs(name: string): Promise<boolean> {
      const text = registrationText(registration())
      const folder = `${session.account}/Data/Rectify`
      const taken = (await files.isDirectory(folder)) ? await files.list(folder) : []
      const wanted = `${fileNameOf(name.trim())}.${registrationEnding}`
      await files.write(
        `${folder}/${freeName(
          wanted,
          taken.map((entry) => entry.name),
        )}`,
        text,
      )
      return true
    },

    async rectifyRasterDirectByDataset(
      row: RectifyDatasetParams & { transformationMode: TransformationKind },
      options: LongWorkOptions = {},
    ): Promise<string> {
      const by = registration(row.transformationMode)
      const key = JSON.stringify([row.datasourceName, row.datasetName])
      const text = JSON.stringify([by.mode, by.pairs])
      const last = moved.get(key)
      if (last && (last !== text || row.saveAs))
        throw new DataError('Exists', `${row.datasetName} has been moved already`, { code: 'moved' })
      const made = await register(row, by, options)
      if (!row.saveAs) moved.set(key, text)
      return made
    },
    async rectifyFast(
      row: RectifyDatasetParams & { rectifyFilePath: string },
      options: LongWorkOptions = {},
    ): Promise<string> {
      return register(row, readRegistration(await files.readText(row.rectifyFilePath)), options)
    },

    dispose(): void {
      moved.clear()
      points.clear()
    },
    clearData: (): void => points.set({ pairs: [], current: -1 }),
  }
}
