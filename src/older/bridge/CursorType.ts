/** How records are read: as they were, or as they become. */
export const CursorType = { STATIC: 3, DYNAMIC: 2 } as const
