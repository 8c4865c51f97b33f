import type { PageFrame } from './routes'

/** What each page can be opened with, by its name. `app/pages.ts` fills it in. */
// biome-ignore lint/suspicious/noEmptyInterface: filled in from above
export interface Pages {}

export type PageName = keyof Pages

/** Whatever can be open: a page, or what holds several. */
export type RouteName = PageName | PageFrame

/** Where the name may be one of several, what suits them all. */
type Params<Name extends PageName> = {
  [Each in Name]: (given: Pages[Each]) => void
}[Name] extends (given: infer All extends object) => void
  ? All
  : never

/** The parameters of a page: one that needs something can't be opened without it. */
export type Given<Name extends PageName> =
  Record<never, never> extends Params<Name> ? [params?: Params<Name>] : [params: Params<Name>]

/** A page with what it was opened with, or what holds several. */
export type OpenRoute =
  | { name: PageFrame }
  | {
      [Name in PageName]: Given<Name> extends [params: infer Needed]
        ? { name: Name; params: Needed }
        : { name: Name; params?: Given<Name>[0] }
    }[PageName]
