import { randomInt } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, readdir, rename, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { giveFile, jsonOf, Refusal } from './answers.mjs'
import { dataRecord, dataTypes, titleOf } from './dataRecord.mjs'
import { isPlainName } from './isPlainName.mjs'
import { itemRights } from './itemRights.mjs'
import { givePicture, pictureAsAddress } from './maps/givePicture.mjs'
import { readMaps } from './maps/readMaps.mjs'
import { searchDatas } from './searchDatas.mjs'
import { takeFile } from './takeFile.mjs'

/**
 * @typedef {import('./accounts.mjs').Account} Account
 * @typedef {import('./dataRecord.mjs').DataItem} DataItem
 * @typedef {import('./dataRecord.mjs').DataRecord} DataRecord
 * @typedef {import('./service.mjs').Call} Call
 */

/** Of one account: what is known of each stays in memory, however small it is. */
const mostFiles = 5000

const isForAll = (/** @type {DataItem} */ { isShared }) => isShared

/**
 * The files that accounts keep here and share.
 * @param {import('./itemRights.mjs').DataItems} items
 * @param {string} folder
 * @param {(query: URLSearchParams) => Promise<DataRecord[]>} others what everybody may read without anybody having brought it
 * @param {ReturnType<typeof import('./keepRoom.mjs').keepRoom>} room
 * @param {number} limit bytes of one file
 */
export async function dataDesk(items, folder, others, room, limit) {
  const { own, readable, share } = itemRights(items)
  const fileOf = (/** @type {string} */ id) => join(folder, id)
  /** As long as no record names it. */
  const comingOf = (/** @type {string} */ id) => `${fileOf(id)}.new`
  const picturesOf = (/** @type {string} */ id) => `${fileOf(id)}.maps`
  /** Where the search lays what it needs of a file. */
  const unpackedOf = (/** @type {string} */ id) => `${fileOf(id)}.data`
  async function removeFiles(/** @type {string} */ id) {
    for (const path of [fileOf(id), comingOf(id), picturesOf(id), unpackedOf(id)])
      await rm(path, { recursive: true, force: true })
  }
  function expectOneMore(/** @type {Account} */ me) {
    const kept = items.all().filter(({ userName }) => userName === me.id)
    if (kept.length >= mostFiles) throw new Refusal(507, 'This account has too many files')
  }
  /** Files that are about to come, by their id. @type {Map<string, { fileName: string, type: string, owner: string }>} */
  const announced = new Map()

  await mkdir(folder, { recursive: true, mode: 0o700 })
  await tidy()
  /**
   * A crash leaves pieces of uploads and of the search, or a file that was about to get its name. Whole files that no record
   * names are put aside: the records may come from an older copy than the files.
   */
  async function tidy() {
    for (const { id } of items.all()) if (existsSync(comingOf(id))) await rename(comingOf(id), fileOf(id))
    const unnamed = (await readdir(folder)).filter((name) => !items.get(name.replace(/\.(maps|data)$/, '')))
    const isPiece = (/** @type {string} */ name) =>
      /\.(new|data)$/.test(name) || !unnamed.includes(name.replace(/\.maps$/, ''))
    const pieces = unnamed.filter(isPiece)
    for (const name of pieces) await rm(join(folder, name), { recursive: true })
    const whole = unnamed.filter((name) => !pieces.includes(name))
    // Where no records are at all, they are only missing themselves.
    if (whole.length === 0 || items.all().length === 0) return
    const aside = `${folder}-put-aside-${new Date().toISOString().slice(0, 19).replaceAll(':', '.')}`
    await mkdir(aside, { recursive: true, mode: 0o700 })
    for (const name of whole) await rename(join(folder, name), join(aside, name))
    console.warn(
      `Files that the list of data doesn't name lie in “${aside}” now. Nobody can fetch them there.`,
    )
  }

  return {
    /** @param {Account | undefined} _ @param {Call} call */
    listShared: async (_, { query }) =>
      searchDatas([...items.all().filter(isForAll).map(dataRecord), ...(await others(query))], query),

    /** @param {Account} me @param {Call} call */
    listOwn(me, { query }) {
      const own = items.all().filter(({ userName }) => userName === me.id)
      return searchDatas(own.map(dataRecord), query)
    },

    /** All data that everybody may look through. */
    sharedArchives: () =>
      items
        .all()
        .filter((item) => isForAll(item) && dataTypes.get(item.type))
        .map((item) => ({
          item,
          name: item.fileName,
          archive: fileOf(item.id),
          folder: unpackedOf(item.id),
        })),

    /** @param {Account | undefined} me @param {Call} call */
    record: (me, { id }) => dataRecord(readable(me, id, isForAll)),

    /** @param {Account | undefined} me @param {Call} call */
    async download(me, { id, response }) {
      readable(me, id, isForAll)
      await giveFile(response, fileOf(id), { 'Content-Disposition': 'attachment' })
    },

    /** The picture of a map, by its place. @param {Call} call @param {DataItem} item @param {number} index */
    picture: ({ response }, { id, maps }, index) =>
      givePicture(response, join(picturesOf(id), String(index)), maps[index]),

    /** @param {DataItem} item @param {number} index */
    pictureAsAddress: ({ id, maps }, index) =>
      pictureAsAddress(
        join(picturesOf(id), String(index)),
        /** @type {import('./maps/readMaps.mjs').BroughtMap} */ (maps[index]),
      ),

    /** @param {Account | undefined} me @param {Call} call */
    async thumbnail(me, { id, response }) {
      const { maps } = readable(me, id, ({ isShared, service }) => isShared || service?.isShared)
      await givePicture(response, join(picturesOf(id), '0'), maps[0])
    },

    /** Answers the id under which a file may come now. @param {Account} me @param {Call} call */
    async announce(me, { request, query }) {
      const { fileName, type } = /** @type {any} */ (await jsonOf(request)) ?? {}
      if (!isPlainName(fileName)) throw new Refusal(400, 'This is no name for a file')
      if (!dataTypes.has(type)) throw new Refusal(400, 'This kind of data is unknown')
      const size = Number(query.get('size')) || 0
      if (size > limit) throw new Refusal(413, 'The file is too large')
      expectOneMore(me)
      await room.expect(me.id, size)
      let id = ''
      do id = String(randomInt(1e8, 1e9))
      while (items.get(id) || announced.has(id))
      announced.set(id, { fileName, type, owner: me.id })
      if (announced.size > 10_000) announced.delete([...announced.keys()][0] ?? '')
      return { childID: id, succeed: true }
    },

    /** Nobody hears of a file before all of it is here. @param {Account} me @param {Call} call */
    async receive(me, { id, request }) {
      const data = announced.get(id)
      if (data?.owner !== me.id) throw new Refusal(404, 'Nobody has announced this file')
      announced.delete(id)
      expectOneMore(me)
      const { fileName, type } = data
      await room.takeIn(me.id, request, async () => {
        const coming = comingOf(id)
        const MD5 = await takeFile(request, coming, limit)
        const { size } = await stat(coming)
        const maps = dataTypes.get(type) ? await readMaps(coming, picturesOf(id), titleOf(fileName)) : []
        const kept = items.put({
          ...{ id, fileName, type, size, MD5, maps },
          ...{ userName: me.id, nickname: me.nickname, createTime: Date.now(), isShared: false },
        })
        await kept.catch(async (error) => {
          await removeFiles(id)
          throw error
        })
        await rename(coming, fileOf(id))
      })
      return { childID: id, succeed: true }
    },

    /** @param {Account} me @param {Call} call */
    share: (me, { request }) =>
      share(me, request, ['dataPermissionType', 'DOWNLOAD'], (item, isShared) => ({ ...item, isShared })),

    /** What is published of it goes with it. @param {Pick<Account, 'id'>} me @param {Pick<Call, 'id'>} call */
    async remove(me, { id }) {
      own(me, id)
      await items.remove(id)
      await removeFiles(id)
      return { succeed: true }
    },
  }
}
