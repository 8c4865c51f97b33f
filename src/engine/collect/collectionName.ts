/** The datasource for all that is collected on a map and has no other place to go. */
export const collectionName = (mapName: string): string => `${mapName}_collection`
