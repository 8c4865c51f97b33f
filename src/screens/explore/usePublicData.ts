import { useEffect, useRef } from 'react'
import { useStore } from '@/store'
import { publicServer } from './publicItem'
import { usePages } from './usePages'

export interface PublicSearch {
  keywords?: string
  types: readonly string[]
  orderBy: 'fileName' | 'LASTMODIFIEDTIME'
  orderType: 'ASC' | 'DESC'
}

/** Milliseconds after the last change of a search until the service is asked. */
const pause = 1000

/** What everybody may fetch. Of several searches only the last one counts. */
export function usePublicData(search: PublicSearch) {
  const server = publicServer(useStore((state) => state.user.currentUser))
  const isFirst = useRef(true)
  const pages = usePages(async (currentPage) => {
    const { types, ...options } = search
    if (types.length === 0) return { content: [] }
    const found = await server.getPublicDataByTypes(types, { ...options, currentPage })
    return { ...found, content: found.content.map((item) => ({ ...item, id: String(item.id) })) }
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: what is loaded depends on the search alone
  useEffect(() => {
    const timer = setTimeout(() => void pages.reload(), isFirst.current ? 0 : pause)
    isFirst.current = false
    return () => clearTimeout(timer)
  }, [search])

  return { ...pages, server: server.serverUrl }
}
