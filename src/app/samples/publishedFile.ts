import { http } from '@/platform/http'
import { settings } from '../settings'

/** A file that somebody has published on the online service. */
export interface PublishedFile {
  id: string
  fileName: string
  /** Bytes. */
  size: number
  url: string
}

/**
 * The newest file of that name which the account has published. Nothing when there is none, or when this edition has no
 * online service. Rejects when the service can't be asked.
 */
export async function publishedFile(account: string, fileName: string): Promise<PublishedFile | undefined> {
  const address = `${settings.onlineService}/web/datas`
  const answer = await http.send(`${address}.json`, {
    timeLimit: 10_000,
    query: {
      currentPage: 1,
      keywords: `["${fileName.replace(/\.[^.]+$/, '')}"]`,
      filterFields: '["FILENAME"]',
      orderBy: 'LASTMODIFIEDTIME',
      orderType: 'DESC',
      t: Date.now(),
    },
  })
  if (answer.status === 404) return undefined
  if (!answer.ok) throw new Error(`${address} answers ${answer.status}`)
  const found = entriesOf(await answer.json()).find(
    (entry) => entry.userName === account && entry.fileName === fileName,
  )
  if (!found) return undefined
  const id = String(found.id)
  return { id, fileName, size: Number(found.size) || 0, url: `${address}/${encodeURIComponent(id)}/download` }
}

function entriesOf(answer: unknown): Record<string, unknown>[] {
  const content = (answer as { content?: unknown } | null)?.content
  return Array.isArray(content) ? content.filter((entry) => typeof entry === 'object' && entry !== null) : []
}
