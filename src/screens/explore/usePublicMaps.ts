import { useEffect, useRef, useState } from 'react'
import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { findPublicMaps, joinedMaps, type PublicMapShelf, rememberedMaps, rememberMaps } from './publicMaps'

/** Published workspaces: first what the device remembers, and more of them when asked. */
export function usePublicMaps(shelf: PublicMapShelf) {
  const [items, setItems] = useState<OnlineDataItem[]>([])
  const [isLoading, setLoading] = useState<'first' | 'further' | undefined>('first')
  const [hasFailed, setFailed] = useState(false)
  const place = useRef<{ items: OnlineDataItem[]; next?: number; isBusy: boolean }>({
    ...{ items: [], next: 1, isBusy: false },
  })

  async function show(next: OnlineDataItem[]) {
    place.current.items = next
    setItems(next)
    await rememberMaps(shelf, next)
  }
  async function find(page: number): Promise<void> {
    const { found, next } = await findPublicMaps(shelf, page)
    place.current.next = next
    await show(joinedMaps(place.current.items, found))
  }
  /** One at a time: whoever comes meanwhile changes nothing. */
  async function alone(kind: 'first' | 'further', work: () => Promise<void>): Promise<void> {
    if (place.current.isBusy) return
    place.current.isBusy = true
    setLoading(kind)
    setFailed(false)
    try {
      await work()
    } catch (error) {
      console.warn(`Published maps can't be listed: ${error}`)
      setFailed(true)
    } finally {
      place.current.isBusy = false
      setLoading(undefined)
    }
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: read when the page opens, and then when asked
  useEffect(() => {
    void alone('first', async () => {
      const known = await rememberedMaps(shelf)
      if (known.length > 0) await show(known)
      else await find(1)
    })
  }, [])

  return {
    ...{ items, isLoading, hasFailed, isWhole: place.current.next === undefined },
    reload: () => alone('first', () => find(1)),
    async loadMore() {
      const { next } = place.current
      if (next) await alone('further', () => find(next))
    },
  }
}
