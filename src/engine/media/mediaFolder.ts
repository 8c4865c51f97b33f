/** The import pages don't offer what lies in a folder of such a name as something of its own. */
export const partsFolder = '~[map]'
/** Where a package has photos and films. */
export const mediaFolder = `${partsFolder}/media`
