/** Which measuring points speak for a cell. */
export const SearchMode = { KDTREE_FIXED_COUNT: 1, KDTREE_FIXED_RADIUS: 2, QUADTREE: 3 } as const
