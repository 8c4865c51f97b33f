/** Kinds of workspace file, each named after its extension. */
export const WorkspaceType = { OXW: 4, OVW: 5, OXWU: 8, OVWU: 9 } as const
