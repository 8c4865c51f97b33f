import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import type { News } from './GeometryNews'

/**
 * What this device knows of the objects of its last cowork. Whoever comes back has it still, and tells the others what they
 * couldn't hear: somebody may have come while this page was ending.
 */
const records = browserKeyValueStore('coworkNews')
/** When the last change of an object was done that this user has taken or left. */
const settled = browserKeyValueStore('coworkSettled')

const nameOf = (object: string, { user }: News) => `${user.groupID} ${object}`
const ofCowork = async (coworkId: string): Promise<string[]> =>
  (await records.keys()).filter((key) => key.startsWith(`${coworkId} `))

/** In place of what was known of the same object before. */
export const keepNews = (object: string, news: News): Promise<void> =>
  records
    .set(nameOf(object, news), news)
    .catch((error) => console.warn(`It is only known while this page lives: ${error}`))

export const keepSettled = (object: string, news: News): Promise<void> =>
  settled
    .set(nameOf(object, news), news.message.edited)
    .catch((error) => console.warn(`It may be offered once more: ${error}`))

/** What is known of this cowork. That of any other one goes. */
export async function keptNews(coworkId: string): Promise<News[]> {
  const isOther = (key: string) => !key.startsWith(`${coworkId} `)
  for (const store of [records, settled])
    await Promise.all((await store.keys()).filter(isOther).map(store.remove))
  const kept = await Promise.all((await ofCowork(coworkId)).map((key) => records.get<News>(key)))
  return kept.flatMap((news) => news ?? [])
}

/** What others did in this cowork, and this user has neither taken nor left. */
export async function openNews(coworkId: string, userId: string): Promise<News[]> {
  const kept = (await ofCowork(coworkId)).map(async (key) => {
    const news = await records.get<News>(key)
    const isOpen = news && news.user.id !== userId && (await settled.get(key)) !== news.message.edited
    return isOpen ? [news] : []
  })
  return (await Promise.all(kept)).flat()
}
