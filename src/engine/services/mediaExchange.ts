import type { FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { cleanPath, lastName, parentFolder } from '@/platform/files/path'
import { DatasetType } from '../codes/DatasetType'
import { droppedFilesOf } from '../media/DroppedFiles'
import { filesOfDataset, filesOfDatasource } from '../media/filesOfData'
import { packMedia } from '../media/packMedia'
import { followMedia, type MediaNames, takeMedia } from '../media/takeMedia'
import type { Session } from '../session'
import { accountOf } from '../workspace/savedMap'
import type { Within } from './exchange'
import type { Connection } from './ODatasource'
import { isDefault } from './tagging'

/** What the datasource of an account's marks says of itself. */
const marks = 'Label'

/** Photos and films go with the data that name them, from one account to the next. */
export function createMediaExchange(session: Session, files: FileService, within: Within) {
  const { data } = session

  /** What came for nothing goes like the photos of deleted objects. */
  const orDrop = async <T>(names: MediaNames, work: Promise<T>): Promise<T> => {
    try {
      return await work
    } catch (error) {
      await droppedFilesOf(session, files).note([...names.values()])
      throw error
    }
  }

  /** Called like their file, the marks of somebody else aren't those that one's own go to. */
  const renamed = async (path: string, dataset: string, file: string): Promise<string> => {
    const { datasets } = await data.datasource(path)
    const taken = datasets.map(({ name }) => name)
    const name = freeName(file.replace(/\.[^.]*$/, ''), taken)
    // A file may have names that a dataset can't.
    return data.renameDataset({ path, dataset }, name).then(
      () => name,
      () => dataset,
    )
  }

  return {
    /**
     * Puts the photos and films of a datasource, or of one dataset, into the folder of a package. Answers the names of those
     * that this device no longer has.
     */
    packMedia: (from: Connection & { datasetName?: string }, folder: string): Promise<string[]> =>
      within(from, async (path) => {
        const { datasetName: dataset } = from
        const names = dataset ? filesOfDataset(data, { path, dataset }) : filesOfDatasource(data, path)
        return packMedia(files, session.account, await names, cleanPath(folder))
      }),

    /** Takes in the photos and films of a package that a datasource has come from, or a single dataset. */
    async takeMedia(folder: string, into: Connection & { datasetName?: string }): Promise<boolean> {
      const names = await takeMedia(files, cleanPath(folder), session.account)
      const only = into.datasetName ? [into.datasetName] : undefined
      const follow = (path: string) => followMedia(data, path, names, only)
      if (names.size > 0) await orDrop(names, within(into, follow))
      return true
    },

    /** Takes in marks beside those in the file `into`, with their photos and films. False: `from` holds something else. */
    async importMarks(from: string, into: string): Promise<boolean> {
      const [source, target] = [cleanPath(from), cleanPath(into)]
      const { description, datasets } = await data.openDatasource(source, true)
      try {
        const areMarks =
          description === marks &&
          datasets.length > 0 &&
          datasets.every(({ type }) => type === DatasetType.CAD)
        if (!areMarks) return false
        await data.createDatasource(target, marks).catch((error: Error) => {
          if (error.name !== 'Exists') throw error
        })
        const names = await takeMedia(files, parentFolder(source), accountOf(target))
        const wanted = datasets.map(({ name }) => name)
        const copy = async (path: string) => {
          const made = await data.copyDatasets(source, wanted, path)
          try {
            for (const [place, name] of made.entries())
              if (isDefault.test(name)) made[place] = await renamed(path, name, lastName(source))
            await followMedia(data, path, names, made)
          } catch (error) {
            for (const dataset of made) await data.deleteDataset(path, dataset)
            throw error
          }
          for (const dataset of made) session.dataChanged(path, dataset)
        }
        await orDrop(names, within({ server: target }, copy))
        return true
      } finally {
        await data.closeDatasource(source)
      }
    },
  }
}
