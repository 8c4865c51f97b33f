import { createAction, createReducer } from '@reduxjs/toolkit'
import { downloadTo } from '@/platform/files/downloadTo'
import type { Operation } from '../Operation'
import { setter } from '../setter'

export interface DownloadOptions {
  /** Names the download in the store. */
  key: string
  fromUrl: string
  toFile: string
  /** The map module that it is for. */
  module?: string
  /** For what only the account that is logged in may fetch. */
  withSession?: boolean
  [more: string]: unknown
}

export interface Download {
  id: string
  /** Whole percent. */
  progress: number
  /** The file is complete. */
  downloaded: boolean
  params: DownloadOptions
}

export interface DownState {
  downloads: Download[]
  /** Map modules that no longer ask whether to fetch their sample data. */
  ignoreDownloads: { id: string }[]
}

export const DOWNLOADING_FILE = createAction<Download>('DOWNLOADING_FILE')
export const DOWNLOADED_FILE_DELETE = createAction<{ id: string }>('DOWNLOADED_FILE_DELETE')
export const DOWNLOADED_SET_IGNORE = createAction<{ id: string }>('DOWNLOADED_SET_IGNORE')

const initial: DownState = { downloads: [], ignoreDownloads: [] }

/** Files on their way to the device, for every page to see. */
export const down = createReducer(initial, (on) => {
  on.addCase(DOWNLOADING_FILE, ({ downloads }, { payload }) => {
    if (!payload.id) return
    const place = downloads.findIndex(({ id }) => id === payload.id)
    if (place < 0) downloads.push(payload)
    else if (downloads[place]!.progress !== payload.progress) downloads[place] = payload
  })
    .addCase(DOWNLOADED_FILE_DELETE, (state, { payload }) => {
      state.downloads = state.downloads.filter(({ id }) => id !== payload.id)
    })
    .addCase(DOWNLOADED_SET_IGNORE, ({ ignoreDownloads }, { payload }) => {
      if (!ignoreDownloads.some(({ id }) => id === payload.id)) ignoreDownloads.push(payload)
    })
})

const pollEvery = 2000

/** Fetches a file and rejects when that fails. Its entry stays until the caller deletes it. */
export const downloadFile =
  (options: DownloadOptions): Operation =>
  async (dispatch, getState) => {
    const { key, fromUrl, toFile, withSession } = options
    let progress = 0
    const report = () =>
      dispatch(DOWNLOADING_FILE({ id: key, progress, downloaded: progress === 100, params: options }))
    report()
    const timer = setInterval(() => {
      const known = getState().down.downloads.find(({ id }) => id === key)
      if (!known || progress > known.progress) report()
    }, pollEvery)
    try {
      const onProgress = (percent: number) => {
        progress = percent
      }
      await downloadTo(toFile, fromUrl, onProgress, { withSession })
      report()
    } finally {
      clearInterval(timer)
    }
  }

export const deleteDownloadFile = setter(DOWNLOADED_FILE_DELETE)
export const setIgnoreDownload = setter(DOWNLOADED_SET_IGNORE)
