import { settings } from '@/constants/settings'
import { http } from '@/platform/http'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { OnlineServicesUtils } from '@/utils/OnlineServicesUtils'

interface ArticleRecord {
  id: string
  title: string
  time: string
  /** Address of a picture. */
  cover: string
}

/** The lists of articles: their file, the kind of web page that shows one, and where the last time of reading is kept. */
export const articleLists = {
  OrvaneGroup: { fileName: 'OrvaneGroup.geojson', page: 'OrvaneGroup', key: 'ORVANEGROUP_UPDATE_TIME' },
  OrvaneKnow: { fileName: 'zhidao.geojson', page: 'orvaneKnown', key: 'ORVANEKNOWN_UPDATE_TIME' },
} as const

export type ArticleListType = keyof typeof articleLists

const records = browserKeyValueStore('state')
const service = new OnlineServicesUtils('online')

const fileOf = (type: ArticleListType) =>
  service.getPublicDataByName(settings.articlePublisher, articleLists[type].fileName)

/** When a list was changed last, and whether that was after the user has read it. Nothing: there is no such list. */
export async function articleNews(
  type: ArticleListType,
): Promise<{ time: string; isNew: boolean } | undefined> {
  const file = await fileOf(type)
  if (!file) return undefined
  const time = String(file.lastModfiedTime)
  return { time, isNew: (await records.get(articleLists[type].key)) !== time }
}

export const noteRead = (type: ArticleListType, time: string): Promise<void> =>
  records.set(articleLists[type].key, time)

export async function readArticles(type: ArticleListType): Promise<ArticleRecord[]> {
  const file = await fileOf(type)
  if (!file) throw new Error(`Nobody publishes ${articleLists[type].fileName}`)
  const answer = await http.send(`${service.serverUrl}/datas/${encodeURIComponent(file.id)}/download`)
  const articles: unknown = await answer.json()
  if (!Array.isArray(articles)) throw new Error(`${articleLists[type].fileName} holds no list`)
  return articles
}
