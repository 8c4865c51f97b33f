import { createAction, createReducer } from '@reduxjs/toolkit'
import { OOnlineService } from '@/bridge/EngineBridge'
import { words } from '@/language'
import type { HttpError } from '@/platform/http'
import { FileTools } from '@/utils/FileTools'
import { Toast } from '@/utils/toast'
import type { Operation } from '../Operation'
import { setter } from '../setter'
import { askTolvik, type TolvikServer, tolvikPassword } from '../tolvikServer'

export interface Share {
  /** The map module that it was started in. */
  module: string
  name: string
  /** 0 to 1; none: it has ended. */
  progress?: number
}

export interface Upload {
  archivePaths: string[]
  /** The archive that is made of them and sent. */
  targetPath: string
  /** What the data is called online. */
  name: string
  progress?: unknown
}

export interface OnlineDownload {
  id: string | number
  /** Whole percent. */
  progress: number
  downed: boolean
}

export interface OnlineState {
  share: Share[]
  upload: Upload[]
  down: OnlineDownload[]
  /** The GIS server that somebody wanted to log in to last. */
  tolvikData: TolvikServer
}

export const SHARING = createAction<Share>('SHARING')
export const UPLOADING = createAction<Upload>('UPLOADING')
export const UPDATEDOWNLIST = createAction<OnlineDownload>('UPDATEDOWNLIST')
export const REMOVEITEMPFDOWNLIST = createAction<{ id: string | number }>('REMOVEITEMPFDOWNLIST')
export const TOLVIK_LOGIN = createAction<TolvikServer>('TOLVIK_LOGIN')

export const noGisServer: TolvikServer = { ip: '', port: '', userName: '' }

const initial: OnlineState = { share: [], upload: [], down: [], tolvikData: noGisServer }

/** What goes to the online service and comes from there, and the GIS server in use. */
export const online = createReducer(initial, (on) => {
  on.addCase(SHARING, (state, { payload }) => {
    const isSame = ({ module, name }: Share) => module === payload.module && name === payload.name
    state.share = reported(state.share, payload, isSame)
  })
    .addCase(UPLOADING, (state, { payload }) => {
      const idOf = ({ archivePaths, name }: Upload) => JSON.stringify([archivePaths, name])
      state.upload = reported(state.upload, payload, (other) => idOf(other) === idOf(payload))
    })
    .addCase(UPDATEDOWNLIST, ({ down }, { payload }) => {
      if (!payload.id) return
      const place = down.findIndex(({ id }) => id === payload.id)
      const known = down[place]
      if (!known) down.push(payload)
      else if (payload.downed || payload.progress > known.progress) down[place] = payload
    })
    .addCase(REMOVEITEMPFDOWNLIST, (state, { payload }) => {
      state.down = state.down.filter(({ id }) => id !== payload.id)
    })
    .addCase(TOLVIK_LOGIN, (state, { payload }) => {
      state.tolvikData = payload
    })
})

/** A report without progress ends the entry that it is about. */
function reported<Entry extends { progress?: unknown }>(
  list: Entry[],
  report: Entry,
  isSame: (entry: Entry) => boolean,
): Entry[] {
  const place = list.findIndex(isSame)
  if (place < 0) return [report, ...list]
  return report.progress === undefined ? list.toSpliced(place, 1) : list.with(place, report)
}

export const setSharing = setter(SHARING)
export const updateDownList = setter(UPDATEDOWNLIST)
export const removeItemOfDownList = setter(REMOVEITEMPFDOWNLIST)

export interface UploadRequest extends Omit<Upload, 'progress'> {
  onProgress?: (progress: unknown) => void
  onResult?: (result: unknown, name: string) => void
}

/** Packs local data and sends it to the online service. False: nothing was sent. */
export const uploading =
  (request: UploadRequest, done?: (answer: unknown) => void): Operation<unknown> =>
  async (dispatch) => {
    const { archivePaths, targetPath, name, onProgress, onResult } = request
    if (!Array.isArray(archivePaths) || !targetPath || !name) return false
    const upload = { archivePaths, targetPath, name }
    let isRunning = await FileTools.zipFiles(archivePaths, targetPath)
    if (isRunning) dispatch(UPLOADING({ ...upload, progress: 0 }))
    const end = async () => {
      if (!isRunning) return
      isRunning = false
      dispatch(UPLOADING(upload))
      await FileTools.deleteFile(targetPath)
    }
    const send = () =>
      OOnlineService.uploadFilebyType(targetPath, name, 'PQB', {
        onProgress(progress: unknown) {
          if (isRunning) dispatch(UPLOADING({ ...upload, progress }))
          onProgress?.(progress)
        },
        async onResult(result: unknown) {
          await end()
          onResult?.(result, name)
        },
      })
    const answer =
      isRunning &&
      (await send().catch((error) => {
        console.warn(`The upload failed: ${error}`)
        return false
      }))
    if (answer === false) {
      await end()
      Toast.show(words().Prompt.SHARE_FAILED)
    }
    done?.(answer)
    return answer
  }

interface LoginAnswer {
  succeed?: boolean
  /** "unlisted": only the host of the application could call the server, and doesn't know it. */
  code?: string
  [more: string]: unknown
}

/** Logs in to a GIS server. The answer's `succeed` says whether it agreed; nothing: it can't be reached. */
export const loginTolvik =
  (
    { password, ...server }: TolvikServer & { password: string },
    done?: (answer?: LoginAnswer) => void,
  ): Operation<LoginAnswer | undefined> =>
  async (dispatch) => {
    const json = { userName: server.userName, password, rememberme: true }
    const answer = await askTolvik<LoginAnswer>(server, 'security/login.json', {
      method: 'POST',
      json,
    }).catch(({ code }: HttpError): LoginAnswer => ({ succeed: false, code }))
    if (answer?.succeed === true) await tolvikPassword.keep(server, password)
    dispatch(TOLVIK_LOGIN({ ...server, isConnected: answer?.succeed === true }))
    done?.(answer)
    return answer
  }

/** The fields of a dataset on the server that was logged in to. */
export const getDatasetInfoFromTolvik =
  ({ ip, port, dataset }: Pick<TolvikServer, 'ip' | 'port'> & { dataset: string }): Operation<unknown> =>
  async () =>
    askTolvik(
      { ip, port },
      `datacatalog/rest/datacatalog/sharefile/${encodeURIComponent(dataset)}/fields.json`,
    ).catch(() => undefined)
