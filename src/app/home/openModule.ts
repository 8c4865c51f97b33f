import { ChunkType } from '@/constants/ChunkType'
import { setCurrentMapModule, setOldMapModule, store } from '@/store'
import { isCutOff } from '@/utils/isCutOff'
import type { Chunk } from '../mapModules/Chunk'
import type { Module } from '../mapModules/Module'
import { cachedSample, findOffer, giveSample, type SampleOffer } from '../samples/sampleData'
import { staysInBrowser } from './staysInBrowser'

/** Two taps, on whichever tiles, lie at least so many milliseconds apart. */
const pause = 2000
let lastTap = Number.NEGATIVE_INFINITY

/** Whoever has been on a page and is back means the next tap, however soon it comes. */
export function takeNextTap(): void {
  lastTap = Number.NEGATIVE_INFINITY
}

/** Opens the module behind a tile. Without its sample data it opens all the same, and `offer` may follow. */
export async function openModule(
  chunk: Chunk,
  modules: readonly Module[],
  offer: (sample: SampleOffer) => void,
): Promise<void> {
  if (performance.now() - lastTap < pause) return
  lastTap = performance.now()

  const { user, map, setting } = store.getState()
  const { currentUser } = user
  const latest = map.latestMap[currentUser.userName || 'Customer']?.[chunk.key]?.[0]
  if (chunk.key === ChunkType.APPLET_ADD) return chunk.action(currentUser, latest)
  if (!(await staysInBrowser())) return

  void store.dispatch(setOldMapModule(chunk.key))
  const place = modules.findIndex(({ key }) => key === chunk.key)
  const samples = modules[place]!.getExampleName(setting.language)
  const workspace = await cachedSample(samples)
  if (workspace) await giveSample(workspace, currentUser.userName)
  await store.dispatch(setCurrentMapModule(place))
  await chunk.action(currentUser, latest)
  if (workspace || (await isCutOff())) return
  const sample = await findOffer(modules[place]!, setting.language)
  if (sample) offer(sample)
}
