import { downloadTo } from '@/platform/files/downloadTo'
import { files } from '@/platform/files/files'
import { type HttpRequest, http } from '@/platform/http'

export type DataType =
  'WORKSPACE' | 'PQB' | 'COLORSCHEME' | 'MARKERSYMBOL' | 'LINESYMBOL' | 'FILLSYMBOL' | 'FILE'

/** A file that an account keeps on a server. */
export interface OnlineDataItem {
  id: string
  fileName: string
  type: string
  /** The id of the account that brought it. */
  userName: string
  nickname: string
  /** Bytes. */
  size: number
  MD5: string
  /** Milliseconds since 1970. */
  createTime: number
  lastModfiedTime: number
  /** Address of a picture. */
  thumbnail?: string | null
  serviceStatus: 'PUBLISHED' | 'UNPUBLISHED' | string
  dataItemServices: { serviceType: string; serviceName: string; address?: string }[]
  /** Everybody may fetch it when one entry says "DOWNLOAD". */
  authorizeSetting: { dataPermissionType?: string }[]
}

/** A map that others can look at in a browser. */
export interface OnlineMapInfo {
  mapTitle?: string
  mapUrl?: string
  mapThumbnail?: string
}

/** A map or data service that was published from a data item. */
export interface OnlineService {
  id: string
  resTitle: string
  /** Address of a picture. */
  thumbnail?: string
  scenes: OnlineMapInfo[]
  mapInfos: OnlineMapInfo[]
  address?: string
  /** Everybody may see it when one entry says "READ". */
  authorizeSetting: { permissionType?: string }[]
}

/** One page of a list, whose pages are counted from 1. */
export interface OnlinePage<Entry> {
  total: number
  content: Entry[]
  totalPage?: number
  pageSize?: number
}

/** The server has taken the name of a file: its content is on the way. */
export interface BegunUpload {
  id: string
  /** Bytes. */
  size: number
}

/** Some servers say that all of a file has come, others only what it is called now. */
type UploadAnswer = { succeed?: boolean; childID?: string | number } | null

/** The server has answered, but not with what was asked for. */
export class Refusal extends Error {
  override name = 'Refusal'
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(`${message}: ${status}`)
  }
}

/**
 * Files that nobody is to find any more, though they may still be there: where the network falls, nobody can take them
 * back at once. Among them are uploads that have failed for those who sent them.
 */
const unwanted = new Set<string>()

/** Whom a share is for. */
const everybody = { entityType: 'USER', entityName: 'GUEST' }

/**
 * What the logged-in account keeps on the online service or on a portal: both speak the same way. Changes answer whether the
 * server agreed; without its answer they reject.
 */
export function contentServer(root: string) {
  const send = (path: string, request?: HttpRequest) =>
    http.send(`${root}${path}`, { ...request, withSession: true })
  const agrees = async (path: string, request: HttpRequest): Promise<boolean> => {
    const answer = await send(path, request)
    return answer.ok && ((await answer.json()) as { succeed?: unknown } | null)?.succeed === true
  }
  const ask = async (path: string, query?: HttpRequest['query']): Promise<string> => {
    const answer = await send(path, { query })
    if (!answer.ok) throw new Refusal(answer.status, `${root}${path} isn't answered`)
    return answer.text()
  }
  const removeData = (id: string) =>
    agrees(`/mycontent/datas/${encodeURIComponent(id)}`, { method: 'DELETE' })
  /** Removes what nobody is to find, now or as soon as it is seen again. */
  const takeBack = async (id: string): Promise<void> => {
    unwanted.add(`${root} ${id}`)
    await removeData(id).catch(() => {})
  }
  /** What the account keeps under a name, the newest first. */
  const named = async (fileName: string): Promise<OnlineDataItem[]> => {
    const query = { fileName, orderBy: 'LASTMODIFIEDTIME', orderType: 'DESC', pageSize: 100 }
    const found: OnlinePage<OnlineDataItem> = JSON.parse(await ask('/mycontent/datas.rjson', query))
    const isUnwanted = ({ id }: OnlineDataItem) => unwanted.has(`${root} ${id}`)
    for (const { id } of found.content.filter(isUnwanted)) await takeBack(id)
    return found.content.filter((item) => !isUnwanted(item))
  }
  /** The only one of this name. */
  const idOf = async (fileName: string): Promise<string | undefined> => {
    const found = await named(fileName)
    return found.length === 1 ? found[0]?.id : undefined
  }

  const services = (currentPage: number, pageSize: number) =>
    ask('/mycontent/services.rjson', { currentPage, pageSize })
  /** What the account has published under a title, the newest first. */
  const titled = async (title: string): Promise<OnlineService[]> => {
    const [found, pageSize]: [OnlineService[], number] = [[], 100]
    for (let page = 1, total = 1; (page - 1) * pageSize < total; page++) {
      const answer: OnlinePage<OnlineService> = JSON.parse(await services(page, pageSize))
      total = answer.total
      found.push(...answer.content.filter(({ resTitle }) => resTitle === title))
    }
    return found
  }

  /** Names a file, and answers the id under which its content can follow. */
  const begin = async (fileName: string, type: DataType, size?: number): Promise<string> => {
    // A team's server refuses what it has no room for before anything is sent.
    const answer = await send('/mycontent/datas.rjson', {
      ...{ method: 'POST', json: { fileName, type }, query: { size } },
    })
    const id = answer.ok && ((await answer.json()) as { childID?: string } | null)?.childID
    if (!id) throw new Refusal(answer.status, `${root} doesn't take ${fileName}`)
    return String(id)
  }

  const download = (
    id: string,
    path: string,
    onProgress: (percent: number) => void = () => {},
    signal?: AbortSignal,
  ) =>
    downloadTo(path, `${root}/datas/${encodeURIComponent(id)}/download`, onProgress, {
      withSession: true,
      signal,
    })
  return {
    /** As JSON text. */
    datas: (currentPage: number, pageSize: number) =>
      ask('/mycontent/datas.rjson', { currentPage, pageSize }),
    services,
    /** What everybody may fetch, the newest first, as JSON text. */
    shared: (currentPage: number, types: readonly DataType[] = []) =>
      ask('/datas.rjson', {
        types: types.length ? `[${types}]` : undefined,
        ...{ isPublic: true, orderBy: 'LASTMODIFIEDTIME', orderType: 'DESC', currentPage },
      }),
    named,
    idOf,
    titled,
    async service(id: string): Promise<OnlineService | undefined> {
      const found: OnlinePage<OnlineService> = JSON.parse(await ask('/services.rjson', { ids: `[${id}]` }))
      return found.total === 1 ? found.content[0] : undefined
    },

    removeData,
    takeBack,
    removeService: (id: string) =>
      agrees(`/mycontent/services/${encodeURIComponent(id)}`, { method: 'DELETE' }),
    /** Makes map and data services out of a data item, or takes them back. */
    publish: (id: string, isPublished = true) =>
      agrees(`/mycontent/datas/${encodeURIComponent(id)}/publishstatus.rjson`, {
        method: 'PUT',
        query: { serviceType: 'RESTMAP,RESTDATA' },
        json: isPublished,
      }),
    shareData: (id: string, isShared: boolean) =>
      agrees('/mycontent/datas/sharesetting.rjson', {
        method: 'PUT',
        json: { ids: [id], entities: isShared ? [{ ...everybody, dataPermissionType: 'DOWNLOAD' }] : [] },
      }),
    shareService: (id: string, isShared: boolean) =>
      agrees('/services/sharesetting.rjson', {
        method: 'PUT',
        json: { ids: [id], entities: isShared ? [{ ...everybody, permissionType: 'READ' }] : [] },
      }),

    begin,
    /** Sends a file of the device and answers its id there. One that doesn't arrive leaves nothing on the server. */
    async upload(
      path: string,
      fileName: string,
      type: DataType,
      onProgress?: (percent: number) => void,
      signal?: AbortSignal,
      onBegin?: (begun: BegunUpload) => void,
    ): Promise<string> {
      const { content, loan } = await files.lend(path)
      try {
        const id = await begin(fileName, type, content.size)
        onBegin?.({ id, size: content.size })
        const parts = new FormData()
        parts.append(fileName, content, fileName)
        try {
          const answer = await send(`/mycontent/datas/${encodeURIComponent(id)}/upload.rjson`, {
            method: 'POST',
            parts,
            signal,
            onSent: (sent, total) => onProgress?.((100 * sent) / total),
          })
          const said = answer.ok ? ((await answer.json()) as UploadAnswer) : undefined
          const isThere = said?.succeed ?? Boolean(said?.childID)
          if (!isThere) throw new Refusal(answer.status, `${root} didn't get all of ${fileName}`)
          return String(said?.childID ?? id)
        } catch (error) {
          await takeBack(id)
          throw error
        }
      } finally {
        await files.giveBack(loan)
      }
    },

    download,
    /** The newest of this name: whoever has sent a file twice means the later one. */
    async downloadNamed(
      fileName: string,
      path: string,
      onProgress?: (percent: number) => void,
      signal?: AbortSignal,
    ) {
      const [newest] = await named(fileName)
      if (!newest) throw new Error('The account has no file of this name')
      return download(newest.id, path, onProgress, signal)
    },
  }
}
