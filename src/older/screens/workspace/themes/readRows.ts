/*
 * Reads the classes of a theme side by side and returns them as table rows in index order, with
 * `rowOf` supplying what differs between kinds of theme.
 */
import { type GeoStyle, readStyle } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import type { ThemeRow } from './ThemeTable'

const most = 3000

interface ThemeClass {
  isVisible(): Promise<boolean | undefined>
  getStyle(): Promise<GeoStyle | undefined>
}

/** The classes of a theme for its table. Of too many, none. */
export async function readRows<Item extends ThemeClass>(
  theme: { getCount(): Promise<number | undefined>; getItem(index: number): Promise<Item | undefined> },
  rowOf: (item: Item, style?: GeoStyle) => Promise<Omit<ThemeRow<Item>, 'item' | 'visible'>>,
): Promise<ThemeRow<Item>[]> {
  const count = (await theme.getCount()) ?? 0
  // Exactly 3000 classes are still read. From 3001 on, the user gets a message and the table stays
  // empty.
  if (count > most) {
    Toast.show(words().Workspace_Pages.TOO_MANY_VALUES)
    return []
  }
  const read = async (_: unknown, index: number) => {
    const item = await theme.getItem(index)
    // One missing class fails the whole read, so that row indexes keep matching those in the
    // theme.
    if (!item) throw new Error('A class of the theme is gone')
    const style = await item.getStyle()
    const row = await rowOf(item, style && (await readStyle(style)))
    return { ...row, item, visible: (await item.isVisible()) === true }
  }
  return Promise.all(Array.from({ length: count }, read))
}
