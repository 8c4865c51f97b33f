import { randomInt } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { jsonOf, say } from './answers.mjs'
import { takeFile } from './takeFile.mjs'

/**
 * One file that somebody has brought here. While it hasn't arrived, its size is -1 and nobody sees it.
 * @typedef {{ entityType: string, entityName: string, dataPermissionType?: string, permissionType?: string }} Entity
 * @typedef {{
 *   id: string, fileName: string, type: string, userName: string, nickname: string, size: number, MD5: string,
 *   createTime: number, lastModfiedTime: number, serviceStatus: 'PUBLISHED' | 'UNPUBLISHED',
 *   dataItemServices: { serviceType: string, serviceName: string, address: string }[], authorizeSetting: Entity[],
 * }} DataItem
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<DataItem>>>} DataItems
 */

const types = ['WORKSPACE', 'PQB', 'COLORSCHEME', 'MARKERSYMBOL', 'LINESYMBOL', 'FILLSYMBOL', 'FILE']
const isPublic = (/** @type {DataItem} */ { authorizeSetting, size }) =>
  size >= 0 && authorizeSetting.some(({ entityName }) => entityName === 'GUEST')

/** Names become paths on other devices, so only plain ones come in. */
const isPlainName = (/** @type {unknown} */ name) =>
  typeof name === 'string' &&
  /^[^\\/:*?"<>|\p{Cc}]{1,200}$/u.test(name) &&
  !/^[\s.]*(\.zip)?$/i.test(name) &&
  Buffer.byteLength(name) <= 240

/** What a list in square brackets holds: `[A,B]` as well as `["A","B"]`. */
const listed = (/** @type {string | null} */ text) =>
  (text ?? '')
    .replace(/^\[|\]$/g, '')
    .split(',')
    .map((word) => word.trim().replace(/^"|"$/g, ''))
    .filter(Boolean)

/**
 * @param {DataItem[]} items
 * @param {URLSearchParams} query
 */
function pageOf(items, query) {
  const order = query.get('orderBy')
  const field =
    order === 'CREATETIME' ? 'createTime' : /^filename$/i.test(order ?? '') ? 'fileName' : 'lastModfiedTime'
  const way = query.get('orderType') === 'ASC' ? 1 : -1
  const size = Math.min(100, Math.max(1, Number(query.get('pageSize')) || 9))
  const current = Math.max(1, Number(query.get('currentPage')) || 1)
  const wanted = listed(query.get('types') ?? query.get('type'))
  const words = listed(query.get('keywords')).map((word) => word.toLowerCase())
  const [userName, fileName] = [query.get('userName'), query.get('fileName')]
  const found = items
    .filter((item) => wanted.length === 0 || wanted.includes(item.type))
    .filter((item) => !userName || item.userName === userName)
    .filter((item) => !fileName || item.fileName === fileName)
    .filter((item) => words.length === 0 || words.some((word) => item.fileName.toLowerCase().includes(word)))
    .sort((a, b) => way * (a[field] < b[field] ? -1 : a[field] > b[field] ? 1 : 0))
  return {
    total: found.length,
    totalPage: Math.ceil(found.length / size),
    pageSize: size,
    currentPage: current,
    content: found.slice((current - 1) * size, current * size),
  }
}

/**
 * The files that accounts keep here and share.
 * @param {DataItems} items
 * @param {string} folder
 * @param {() => Promise<DataItem[]>} samples
 */
export function dataDesk(items, folder, samples, limit = 2 ** 31) {
  const fileOf = (/** @type {string} */ id) => join(folder, id)

  /**
   * @param {import('node:http').IncomingMessage} request
   * @param {import('node:http').ServerResponse} response
   * @param {import('./accounts.mjs').Account | undefined} me
   */
  return async (request, response, me) => {
    const { pathname, searchParams } = new URL(request.url ?? '', 'http://localhost')
    const path = pathname.replace(/^\/online\/web/, '')
    const [, id = ''] = /^(?:\/mycontent)?\/datas\/(\d+)/.exec(path) ?? []
    const item = items.get(id)
    const isMine = Boolean(item && me && item.userName === me.id)

    if (request.method === 'GET') {
      if (/^\/datas\.r?json$/.test(path))
        return say(response, pageOf([...items.all().filter(isPublic), ...(await samples())], searchParams))
      if (path === '/mycontent/datas.rjson') {
        const own = items.all().filter(({ userName, size }) => userName === me?.id && size >= 0)
        return me ? say(response, pageOf(own, searchParams)) : say(response, { succeed: false }, 401)
      }
      if (!item || !(isMine || isPublic(item))) return say(response, { errorMsg: 'not found' }, 404)
      if (path.endsWith('.json')) return say(response, item)
      response.writeHead(200, {
        'Content-Type': 'application/octet-stream',
        'Content-Length': item.size,
        'Content-Disposition': 'attachment',
        'Content-Security-Policy': 'sandbox',
        'X-Content-Type-Options': 'nosniff',
      })
      return pipeline(createReadStream(fileOf(id)), response).catch(() => {})
    }

    if (!me) return say(response, { succeed: false }, 401)
    if (request.method === 'POST' && path === '/mycontent/datas.rjson') {
      const { fileName, type } = await jsonOf(request)
      if (!isPlainName(fileName) || !types.includes(type)) return say(response, { succeed: false }, 400)
      let newId = ''
      do newId = String(randomInt(1e8, 1e9))
      while (items.get(newId))
      const now = Date.now()
      await items.put({
        ...{ id: newId, fileName, type, userName: me.id, nickname: me.nickname, size: -1, MD5: '' },
        ...{ createTime: now, lastModfiedTime: now },
        ...{ serviceStatus: 'UNPUBLISHED', dataItemServices: [], authorizeSetting: [] },
      })
      return say(response, { childID: newId, succeed: true })
    }
    if (request.method === 'POST' && item && isMine && path.endsWith('/upload.rjson')) {
      await mkdir(folder, { recursive: true })
      const MD5 = await takeFile(request, fileOf(id), limit)
      const { size } = await stat(fileOf(id))
      await items.put({ ...(items.get(id) ?? item), MD5, size, lastModfiedTime: Date.now() })
      return say(response, { childID: id, succeed: true })
    }
    if (request.method === 'PUT' && path === '/mycontent/datas/sharesetting.rjson') {
      const { ids, entities } = await jsonOf(request)
      const mine = ids
        .map((/** @type {unknown} */ one) => items.get(String(one)))
        .filter((/** @type {DataItem | undefined} */ one) => one?.userName === me.id)
      for (const one of mine) await items.put({ ...one, authorizeSetting: entities })
      return say(response, { succeed: mine.length > 0 && mine.length === ids.length })
    }
    if (request.method === 'DELETE' && isMine) {
      await items.remove(id)
      await rm(fileOf(id), { force: true })
      return say(response, { succeed: true })
    }
    return say(response, { succeed: false }, 404)
  }
}
