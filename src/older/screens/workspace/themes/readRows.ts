import { words } from '@/language'
import { Toast } from '@/utils/toast'
import type { ThemeRow } from './ThemeTable'

const most = 3000

/** The classes of a theme for its table. Of too many, none. */
export async function readRows<Item>(
  theme: { getCount(): Promise<number | undefined>; getItem(index: number): Promise<Item | undefined> },
  rowOf: (item: Item) => Promise<ThemeRow<Item>>,
): Promise<ThemeRow<Item>[]> {
  const count = (await theme.getCount()) ?? 0
  if (count > most) {
    Toast.show(words().Workspace_Pages.TOO_MANY_VALUES)
    return []
  }
  const read = async (_: unknown, index: number) => {
    const item = await theme.getItem(index)
    if (!item) throw new Error('A class of the theme is gone')
    return rowOf(item)
  }
  return Promise.all(Array.from({ length: count }, read))
}
