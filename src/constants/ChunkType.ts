/** Kinds of map module, in the order in which lists of modules begin. */
export const ChunkType = {
  MAP_AR: 'MAP_AR',
  MAP_AR_MAPPING: 'MAP_AR_MAPPING',
  MAP_AR_ANALYSIS: 'MAP_AR_ANALYSIS',
  MAP_EDIT: 'MAP_EDIT',
  MAP_3D: 'MAP_3D',
  MAP_COLLECTION: 'MAP_COLLECTION',
  MAP_NAVIGATION: 'MAP_NAVIGATION',
  MAP_THEME: 'MAP_THEME',
  MAP_PLOTTING: 'MAP_PLOTTING',
  MAP_ANALYST: 'MAP_ANALYST',
  APPLET_ADD: 'APPLET_ADD',
} as const

export type ChunkType = (typeof ChunkType)[keyof typeof ChunkType]
