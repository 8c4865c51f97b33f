/** The datasource for all that is collected on a map and has no other place to go. */
export const collectionName = (mapName: string): string => `${mapName}_collection`

/** Whether the application has given this datasource its name, and each dataset in it. */
export const isCollection = (alias: string): boolean => /_collection(_\d+)?$|^Collection(-\d+)?$/.test(alias)
