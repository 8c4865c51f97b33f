/** What a module opens; an empty text stands for no map. */
export const MapType = { MAP: 'MAP', SCENE: 'SCENE' } as const

export type MapType = (typeof MapType)[keyof typeof MapType] | ''
