import { askGisServer, type GisServer } from '@/platform/askGisServer'
import type { HttpErrorCode, HttpRequest } from '@/platform/http'
import type { LongWorkOptions } from '../worker/sideWork'
import { Refusal } from './contentServer'

/** What a GIS server has made of an analysis. */
export interface OnlineAnalysisResult {
  result: boolean
  /** Addresses of the maps that show it. */
  datasources: string[]
  /** The server's own words for what went wrong. */
  error: string
  /** Why nothing is known of it. */
  code?: HttpErrorCode
}

/** How far an analysis is that the server was asked for. */
interface Job {
  state: 'RUNNING' | 'SUCCEEDED' | 'FAILED'
  /** 0 to 1. */
  progress?: number
  /** A server never gives an address to a second result: the device keeps the pictures that it has seen. */
  datasources?: string[]
  error?: string
}

export type ServerAnalysis = 'density' | 'aggregatepoints'

/** Milliseconds between two questions, and without an answer until we give up. */
const pause = 700
const timeLimit = 20_000

async function ask<Answer>(
  server: GisServer,
  path: string,
  request: HttpRequest = {},
): Promise<{ said: Answer; address: string }> {
  const answer = await askGisServer(server, path, { timeLimit, ...request })
  if (!answer.ok) throw new Refusal(answer.status, `The server refuses ${path}`)
  return { said: await answer.json(), address: answer.address }
}

export interface ServerCatalogue {
  datasetCount: number
  datasetNames: string[]
}

export const serverCatalogue = async (server: GisServer): Promise<ServerCatalogue> =>
  (await ask<ServerCatalogue>(server, 'datacatalog/rest/datacatalog/sharefile.json')).said

/** Begins an analysis. The answer waits for its end, and rejects when it is stopped, here and there. */
export async function startOnServer(
  server: GisServer,
  analysis: ServerAnalysis,
  order: object,
  { signal, onProgress }: LongWorkOptions,
): Promise<() => Promise<OnlineAnalysisResult>> {
  const begun = await ask<{ id: string }>(server, `analyst/rest/${analysis}.json`, {
    ...{ method: 'POST', json: order, signal },
  })
  const job = `analyst/rest/jobs/${encodeURIComponent(begun.said.id)}.json`
  return async () => {
    try {
      while (true) {
        const { said, address } = await ask<Job>(server, job, { signal })
        const { state, progress = 0, datasources = [], error = '' } = said
        if (state === 'FAILED') return { result: false, datasources: [], error }
        if (state === 'SUCCEEDED')
          return { result: true, datasources: datasources.map((each) => onServer(each, address)), error }
        onProgress?.(Math.min(Math.max(progress, 0), 1))
        await new Promise((resolve) => setTimeout(resolve, pause))
      }
    } catch (failure) {
      void askGisServer(server, job, { method: 'DELETE' }).catch(() => {})
      throw failure
    }
  }
}

/** A server names maps of its own, as it likes also without its name, and no other addresses. */
function onServer(named: string, asked: string): string {
  const { protocol, host, href } = new URL(named, asked)
  if (!/^https?:$/.test(protocol) || host !== new URL(asked).host)
    throw new Error(`The server names a result on ${host}`)
  return href
}
