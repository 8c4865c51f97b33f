import type { PageFrame } from '@/utils/navigation/routes'
import { type PageName, type PageRecord, pages } from '../pages'
import type { CardPage } from './CardStack'
import { pageNamed } from './pageNamed'

const all = Object.entries<PageRecord>(pages) as [PageName, PageRecord][]
const framesOf = ({ frames = ['root'] }: PageRecord) => frames

/** The pages of a stack, as the table has them: it begins with the first one. */
export const pagesIn = (frame: 'root' | PageFrame): CardPage[] =>
  all
    .filter(([, page]) => framesOf(page).includes(frame))
    .map(([name, { swipe }]) => ({ name, component: pageNamed(name), swipe }))

/** Where to find the pages that don't lie in the root stack. */
export const innerPages = new Map<string, PageFrame>([
  ['Home', 'Tabs'],
  ['CoworkMapStack', 'CoworkTabs'],
  ...all.flatMap(([name, page]) => {
    const [frame] = framesOf(page)
    return frame && frame !== 'root' ? [[name, frame] as const] : []
  }),
])
