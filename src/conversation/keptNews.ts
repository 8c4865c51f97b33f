import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import type { News } from './GeometryNews'

/**
 * What this device knows of the objects of its last cowork. Whoever comes back has it still, and tells the others what they
 * couldn't hear: somebody may have come while this page was ending.
 */
const records = browserKeyValueStore('coworkNews')

/** In place of what was known of the same object before. */
export const keepNews = (object: string, news: News): Promise<void> =>
  records
    .set(`${news.user.groupID} ${object}`, news)
    .catch((error) => console.warn(`It is only known while this page lives: ${error}`))

/** What is known of this cowork. That of any other one goes. */
export async function keptNews(coworkId: string): Promise<News[]> {
  const keys = await records.keys()
  const isOther = (key: string) => !key.startsWith(`${coworkId} `)
  await Promise.all(keys.filter(isOther).map(records.remove))
  const kept = await Promise.all(keys.filter((key) => !isOther(key)).map((key) => records.get<News>(key)))
  return kept.flatMap((news) => news ?? [])
}
