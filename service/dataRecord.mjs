/**
 * One file that somebody has brought here. `userName` is the id of that account. Until something is shared, only its owner
 * may read it; the maps that are published of a file are shared apart from the file.
 * @typedef {{
 *   id: string, fileName: string, type: string, userName: string, nickname: string, size: number, MD5: string,
 *   createTime: number, isShared: boolean, maps: import('./maps/readMaps.mjs').BroughtMap[],
 *   service?: { isShared: boolean },
 * }} DataItem
 * @typedef {ReturnType<typeof dataRecord>} DataRecord
 * @typedef {ReturnType<typeof serviceRecord>} ServiceRecord
 */

/** What files can be, and whether that can be published. */
export const dataTypes = new Map([
  ['WORKSPACE', true],
  ['PQB', true],
  ['COLORSCHEME', false],
  ['MARKERSYMBOL', false],
  ['LINESYMBOL', false],
  ['FILLSYMBOL', false],
  ['FILE', false],
])

const web = '/online/web'
const guest = { entityType: 'USER', entityName: 'GUEST' }
export const titleOf = (/** @type {string} */ fileName) => fileName.replace(/\.[^.]*$/, '')
const addressOf = (/** @type {DataItem} */ { id }) => `${web}/services/${id}`
export const mapAddress = (/** @type {DataItem} */ item, /** @type {number} */ index) =>
  `${addressOf(item)}/maps/${index}`
const thumbnailOf = (/** @type {DataItem} */ { id }) => `${web}/datas/${id}/thumbnail`

/** Bytes that it takes on the disk. @param {DataItem} item */
export const roomOf = ({ size, maps }) => maps.reduce((sum, map) => sum + (map.size ?? 0), size)

/** A file as those who may read it know it. @param {DataItem} item */
export function dataRecord(item) {
  const { id, fileName, type, userName, nickname, size, MD5, createTime, isShared, service } = item
  const serviceName = titleOf(fileName)
  const notPublished = dataTypes.get(type) ? 'UNPUBLISHED' : 'DOES_NOT_INVOLVE'
  return {
    ...{ id, fileName, type, userName, nickname, size, MD5, createTime },
    lastModfiedTime: createTime,
    thumbnail: /** @type {string | null} */ (thumbnailOf(item)),
    serviceStatus: service ? 'PUBLISHED' : notPublished,
    dataItemServices: service
      ? [
          { serviceType: 'RESTMAP', serviceName, address: addressOf(item) },
          { serviceType: 'RESTDATA', serviceName, address: `${web}/datas/${id}` },
        ]
      : [],
    authorizeSetting: isShared ? [{ ...guest, dataPermissionType: 'DOWNLOAD' }] : [],
  }
}

/** What is published of a file. It has the file's id. @param {DataItem} item */
export const serviceRecord = (item) => ({
  id: item.id,
  resTitle: titleOf(item.fileName),
  address: addressOf(item),
  thumbnail: thumbnailOf(item),
  scenes: [],
  mapInfos: item.maps.map(({ name }, index) => ({
    mapTitle: name,
    mapUrl: mapAddress(item, index),
    mapThumbnail: `${mapAddress(item, index)}/entireImage.png`,
  })),
  authorizeSetting: item.service?.isShared ? [{ ...guest, permissionType: 'READ' }] : [],
})
