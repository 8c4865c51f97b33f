import { http } from '@/platform/http'

/** A file that somebody has published on the online service. */
export interface PublishedFile {
  id: string
  fileName: string
  /** Bytes. */
  size: number
  url: string
  /** Address of a picture. */
  thumbnail?: string
}

/** Asks for all that has one of these words in its name, the newest first. */
export const searchFor = (words: readonly string[]) => ({
  currentPage: '1',
  pageSize: '100',
  keywords: JSON.stringify(words),
  filterFields: '["FILENAME"]',
  orderBy: 'LASTMODIFIEDTIME',
  orderType: 'DESC',
  t: String(Date.now()),
})

/**
 * What an account of an online service, known by its id or nickname, has published under these names: the newest of each, in
 * their order. Nothing where there is no such service. Rejects when it can't be asked.
 */
export async function publishedFiles(
  service: string,
  account: string,
  fileNames: readonly string[],
): Promise<PublishedFile[]> {
  const address = `${service}/web/datas`
  const answer = await http.send(`${address}.json`, {
    timeLimit: 10_000,
    query: searchFor(fileNames.map((name) => name.replace(/\.[^.]+$/, ''))),
  })
  if (answer.status === 404) return []
  if (!answer.ok) throw new Error(`${address} answers ${answer.status}`)
  const own = entriesOf(await answer.json()).filter(({ userName, nickname }) =>
    [userName, nickname].includes(account),
  )
  return fileNames.flatMap((fileName) => {
    const found = own.find((entry) => entry.fileName === fileName)
    if (!found) return []
    const id = String(found.id)
    return {
      ...{ id, fileName, size: Number(found.size) || 0 },
      url: `${address}/${encodeURIComponent(id)}/download`,
      ...(typeof found.thumbnail === 'string' && { thumbnail: found.thumbnail }),
    }
  })
}

function entriesOf(answer: unknown): Record<string, unknown>[] {
  const content = (answer as { content?: unknown } | null)?.content
  return Array.isArray(content) ? content.filter((entry) => typeof entry === 'object' && entry !== null) : []
}
