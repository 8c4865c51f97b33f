import type { OnlineDataItem, OnlinePage } from '@/bridge/EngineBridge'
import { files } from '@/platform/files/files'
import { http } from '@/platform/http'
import { onlineWeb } from '@/platform/onlineService'
import { mapsOfData, NoMaps } from '../cloud/mapsOfData'

/** Which workspaces are wanted, and where the device keeps what it has seen of them. */
export interface PublicMapShelf {
  cache: string
  /** What they must be marked with. */
  tags?: string
}

/** How many new ones are enough for once. */
const enough = 6

const newestFirst = (a: OnlineDataItem, b: OnlineDataItem) => b.createTime - a.createTime

/** The workspace with the picture of its first map; nothing when there is none that everybody may see. */
async function withPicture(item: OnlineDataItem): Promise<OnlineDataItem | undefined> {
  try {
    const [first] = await mapsOfData(`${onlineWeb}/datas/${encodeURIComponent(item.id)}.json`)
    return first && { ...item, thumbnail: first.mapThumbnail }
  } catch (error) {
    if (error instanceof NoMaps) return undefined
    throw error
  }
}

const seen = async (items: OnlineDataItem[]) =>
  (await Promise.all(items.map(withPicture))).filter((item) => item !== undefined)

/** What the device remembers and can still be seen. */
export async function rememberedMaps({ cache }: PublicMapShelf): Promise<OnlineDataItem[]> {
  if (!(await files.exists(cache))) return []
  const known: unknown = await files
    .readText(cache)
    .then(JSON.parse)
    .catch(() => [])
  return seen(Array.isArray(known) ? known : [])
}

export const rememberMaps = ({ cache }: PublicMapShelf, items: readonly OnlineDataItem[]) =>
  files.write(cache, JSON.stringify(items))

/** Goes on from a page of what is published until there is enough to show. Answers the next page; nothing after the last. */
export async function findPublicMaps(
  { tags }: PublicMapShelf,
  page: number,
): Promise<{ found: OnlineDataItem[]; next?: number }> {
  const found: OnlineDataItem[] = []
  for (let current = page; ; current++) {
    const answer = await http.send(`${onlineWeb}/datas.json`, {
      query: {
        ...{ currentPage: current, tags, orderBy: 'LASTMODIFIEDTIME', orderType: 'DESC', t: Date.now() },
      },
      withSession: true,
    })
    if (!answer.ok) throw new Error(`The service answers ${answer.status}`)
    const { content, totalPage = 0 }: OnlinePage<OnlineDataItem> = await answer.json()
    const published = content.filter(
      ({ type, serviceStatus }) => type === 'WORKSPACE' && serviceStatus === 'PUBLISHED',
    )
    found.push(...(await seen(published.map((item) => ({ ...item, id: String(item.id) })))))
    if (current >= totalPage) return { found }
    if (found.length >= enough) return { found, next: current + 1 }
  }
}

/** All of both, each once as it was found last. */
export const joinedMaps = (before: readonly OnlineDataItem[], found: readonly OnlineDataItem[]) =>
  [...before.filter(({ id }) => !found.some((item) => item.id === id)), ...found].sort(newestFirst)
