import { http } from '@/platform/http'
import { partedKeys } from '../document/tileSources'

/** What was seen of online maps stays on the device, so that streets are there without a network. */
const cache = 'tiles'
/** Some 200 MB. */
const most = 10_000
/** Below so many free bytes the user's own data need the room more. */
const spare = 500_000_000
const trimEvery = 100
/** A tile of that age, in milliseconds, is asked for again while there is a network. */
const old = 30 * 24 * 3_600_000
const keptAt = 'x-kept-at'

let added = 0

/** The picture of a tile, from the device or from its server. Rejects when neither gives it to this page. */
export async function keptTile(address: string): Promise<Blob> {
  // Browsers keep nothing for pages at an insecure address.
  const tiles = await globalThis.caches?.open(cache).catch(() => undefined)
  const key = partedKeys(address).open
  const kept = await tiles?.match(key)
  if (kept && Date.now() - Number(kept.headers.get(keptAt)) < old) return kept.blob()
  try {
    const answer = await fetch(await http.way(address))
    if (!answer.ok) throw new NoTile(`${key} answers ${answer.status}`)
    // Some map services tell their faults in a text that looks like a success.
    const type = answer.headers.get('Content-Type') ?? ''
    if (/^(text|application)\/.*(xml|html)/i.test(type)) throw new NoTile(`${key} answers with a text`)
    const picture = await answer.blob()
    const copy = new Response(picture, { headers: { [keptAt]: String(Date.now()) } })
    tiles
      ?.put(key, copy)
      .then(() => (++added % trimEvery === 0 ? trim(tiles) : undefined))
      .catch((error) => console.warn(`A tile can't be kept: ${error}`))
    return picture
  } catch (error) {
    if (kept) return kept.blob()
    throw error
  }
}

/** Whether the device has any tile of a map; its address holds "{z}" or another placeholder. */
export async function hasKeptTiles(address: string): Promise<boolean> {
  const start = partedKeys(address).open.replace(/\{.*/s, '')
  const tiles = await globalThis.caches?.open(cache).catch(() => undefined)
  return (await tiles?.keys())?.some(({ url }) => url.startsWith(start)) ?? false
}

/** The server has no such tile. */
export class NoTile extends Error {}

/** Those that were fetched first go first. */
async function trim(tiles: Cache): Promise<void> {
  const { quota = 0, usage = 0 } = (await navigator.storage?.estimate()) ?? {}
  const keys = await tiles.keys()
  const surplus = keys.length - (quota - usage < spare ? 0 : most)
  for (const key of keys.slice(0, Math.max(0, surplus))) await tiles.delete(key)
}
