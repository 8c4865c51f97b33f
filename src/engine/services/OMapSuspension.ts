import type { FileService } from '@/platform/files/files'
import { fileNameOf } from '@/platform/files/safeName'
import { createQueue } from '@/platform/queue'
import { EngineType } from '../codes/EngineType'
import type { MapDocument } from '../document/types'
import type { Session } from '../session'
import { createDrawnMap } from '../view/DrawnMap'
import { mapFile, readSavedMap } from '../workspace/savedMap'

/** The small map that floats over the open one. It shows the same, or another map of the account. */
export function createOMapSuspension(session: Session, files: FileService) {
  const views = new Map<number, ReturnType<typeof createDrawnMap>>()
  const inTurn = createQueue()
  let shown: number | undefined
  /** Files of the other map by alias, which the open map may use for other data. */
  let own: ReadonlyMap<string, string> | undefined
  let unfollow = () => {}

  const show = (document: MapDocument | null) => {
    if (shown !== undefined) views.get(shown)?.show(document)
  }
  const close = async () => {
    unfollow()
    unfollow = () => {}
    show(null)
    const last = own ?? new Map()
    own = undefined
    for (const path of last.values()) await session.data.closeDatasource(path)
  }

  return {
    /** Brings a small map into the element, and answers its id. */
    async place(host: HTMLElement): Promise<number> {
      const view = createDrawnMap(host, session.data, (alias) => (own ? own.get(alias) : session.path(alias)))
      views.set(view.id, view)
      return view.id
    },
    remove: (id: number) =>
      inTurn(async () => {
        if (shown === id) await close()
        views.get(id)?.end()
        views.delete(id)
      }),

    /** This small map shows the open map from now on, with all that changes in it. */
    openMap: (id: number) =>
      inTurn(async () => {
        await close()
        if (!views.has(id)) return false
        shown = id
        show(session.document)
        unfollow = session.onDocument(show)
        return true
      }),
    /** False when the account has no map of this name. */
    openMapByName: (name: string, _info: object) =>
      inTurn(async () => {
        const path = mapFile(session.account, fileNameOf(name))
        if (shown === undefined || !(await files.exists(path))) return false
        const document = await readSavedMap(files, path)
        await close()
        const open = new Map<string, string>()
        own = open
        for (const { alias, server, engineType } of document.datasources)
          if (engineType === EngineType.PQB)
            await session.data.openDatasource(server).then(
              () => open.set(alias, server),
              (error: Error) => console.warn(`${alias} isn't on the small map: ${error.message}`),
            )
        show(document)
        return true
      }),
    closeMap: () => inTurn(close),
  }
}
