import { useRef, useState } from 'react'

export interface Page<Entry> {
  content: Entry[]
  totalPage?: number
}

/** A list that a server gives page by page. When it is read anew, what was asked before counts no more. */
export function usePages<Entry extends { id: string }>(ask: (page: number) => Promise<Page<Entry>>) {
  const [items, setItems] = useState<Entry[]>([])
  const [isLoading, setLoading] = useState<'first' | 'further'>()
  const [hasFailed, setFailed] = useState(false)
  const place = useRef({ page: 0, pages: 0, turn: 0, isBusy: false })

  async function load(page: number): Promise<void> {
    const turn = ++place.current.turn
    place.current.isBusy = true
    setFailed(false)
    setLoading(page === 1 ? 'first' : 'further')
    const found = await ask(page).catch((error) => {
      console.warn(`What others have published can't be listed: ${error}`)
    })
    if (turn !== place.current.turn) return
    if (found) {
      const isNew = ({ id }: Entry) => !found.content.some((each) => each.id === id)
      setItems((before) => [...(page === 1 ? [] : before.filter(isNew)), ...found.content])
      Object.assign(place.current, { page, pages: found.totalPage ?? 0 })
    } else if (page === 1) setItems([])
    setFailed(!found)
    place.current.isBusy = false
    setLoading(undefined)
  }

  return {
    ...{ items, isLoading, hasFailed },
    isWhole: place.current.page >= place.current.pages,
    reload: () => load(1),
    async loadMore() {
      const { isBusy, page, pages } = place.current
      if (!isBusy && page > 0 && page < pages) await load(page + 1)
    },
  }
}
