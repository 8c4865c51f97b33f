import { useRoute } from '@react-navigation/native'
import { type ComponentType, useEffect, useState } from 'react'
import { useStore } from '@/store'
import { type PageName, type PageRecord, pages } from '../pages'
import { PageFault } from './PageFault'

/**
 * The page of that name, fetched when it is first drawn. It is drawn anew in another language, and one that breaks down
 * can be closed like any other.
 */
export function pageNamed(name: PageName): ComponentType {
  const { load, shows = name }: PageRecord = pages[name]
  const Page = fetched(async () => ((await load()) as Record<string, ComponentType<object>>)[shows]!)
  return () => {
    const { params } = useRoute()
    useStore(({ setting }) => setting.language)
    return (
      <PageFault>
        <Page {...params} />
      </PageFault>
    )
  }
}

/** Shows the page at once when it is there. The toolkit's `lazy` holds each new page back for another 300 ms. */
function fetched(load: () => Promise<ComponentType<object>>): ComponentType<object> {
  let Page: ComponentType<object> | undefined
  return (given) => {
    const [state, setState] = useState<{ fault?: unknown }>({})
    useEffect(() => {
      if (Page) return
      load().then(
        (page) => {
          Page = page
          setState({})
        },
        (fault) => setState({ fault }),
      )
    }, [])
    if (state.fault) throw state.fault
    return Page ? <Page {...given} /> : null
  }
}
