import { type ComponentType, useEffect, useState } from 'react'
import { useStore } from '@/store'
import { type PageName, pages } from '../pages'
import { PageFault } from './PageFault'

/**
 * The page of that name, fetched when it is first drawn. It is drawn anew in another language, and one that breaks down
 * can be closed like any other.
 */
export function pageNamed(name: PageName): ComponentType {
  const Page = fetched(pages[name])
  return () => {
    useStore(({ setting }) => setting.language)
    return (
      <PageFault>
        <Page />
      </PageFault>
    )
  }
}

/** Shows the page at once when it is there. The toolkit's `lazy` holds each new page back for another 300 ms. */
function fetched(load: () => Promise<ComponentType>): ComponentType {
  let Page: ComponentType | undefined
  return () => {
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
    return Page ? <Page /> : null
  }
}
