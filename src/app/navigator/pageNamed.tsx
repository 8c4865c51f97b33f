import { type ComponentType, lazy, Suspense } from 'react'
import { useStore } from '@/store'
import { type PageName, pages } from '../pages'
import { PageFault } from './PageFault'
import { UnbuiltPage } from './UnbuiltPage'

/**
 * The page of that name, fetched when it is first drawn. It is drawn anew in another language, and one that breaks down
 * can be closed like any other.
 */
export function pageNamed(name: PageName): ComponentType {
  const load = pages[name]
  const Page = load ? lazy(async () => ({ default: await load() })) : UnbuiltPage
  return () => {
    useStore(({ setting }) => setting.language)
    return (
      <PageFault>
        <Suspense fallback={null}>
          <Page />
        </Suspense>
      </PageFault>
    )
  }
}
