import type { ComponentType } from 'react'
import { AppTabs } from '@/constants/AppTabs'
import { Home } from '../home/Home'
import { pageNamed } from './pageNamed'
import { type TabPage, TabPages } from './TabPages'

/** A tab that the configuration brings along. */
interface OwnTab {
  key: string
  Screen: ComponentType
}

const isOwnTab = (entry: unknown): entry is OwnTab =>
  typeof entry === 'object' && entry !== null && 'key' in entry && 'Screen' in entry && Boolean(entry.Screen)

/** Home and the configured tabs. An entry that is no tab is passed over; one of a name already taken replaces its page. */
export function tabPages(tabModules: readonly unknown[]): TabPage[] {
  const pages = new Map<string, ComponentType>([['Home', Home]])
  for (const entry of tabModules) {
    const tab = Object.values(AppTabs).find((name) => name === entry)
    if (tab && tab !== 'Home') pages.set(tab, pageNamed(tab))
    if (isOwnTab(entry)) pages.set(entry.key, entry.Screen)
  }
  return [...pages].map(([name, component]) => ({ name, component }))
}

export function mainTabs(tabModules: readonly unknown[]): ComponentType {
  const pages = tabPages(tabModules)
  return () => <TabPages pages={pages} build="settled" />
}
