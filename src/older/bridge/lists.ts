/** A list as callers of the older interface go through it. */
export interface LegacyList<Item> {
  getCount(): Promise<number>
  /** Counted from 0. */
  get(index: number): Promise<Item | undefined>
}

export const listOf = <Item>(items: readonly Item[]): LegacyList<Item> => ({
  getCount: async () => items.length,
  get: async (index) => items[index],
})
