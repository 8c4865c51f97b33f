import { type ComponentType, lazy, Suspense } from 'react'
import { type PageName, pages } from '../pages'
import { PageFault } from './PageFault'
import { UnbuiltPage } from './UnbuiltPage'

/** The page of that name, fetched when it is first drawn. A page that breaks down can be closed like any other. */
export function pageNamed(name: PageName): ComponentType {
  const load = pages[name]
  if (!load) return UnbuiltPage
  const Page = lazy(async () => ({ default: await load() }))
  return () => (
    <PageFault>
      <Suspense fallback={null}>
        <Page />
      </Suspense>
    </PageFault>
  )
}
