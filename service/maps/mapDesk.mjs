import { jsonOf, Refusal } from '../answers.mjs'
import { mapAddress, serviceRecord } from '../dataRecord.mjs'
import { itemRights } from '../itemRights.mjs'
import { listed, pageOf } from '../pageOf.mjs'
import { mapPage } from './mapPage.mjs'

/**
 * @typedef {import('../accounts.mjs').Account} Account
 * @typedef {import('../dataRecord.mjs').DataItem} DataItem
 * @typedef {import('../service.mjs').Call} Call
 */

const isForAll = (/** @type {DataItem} */ { service }) => service?.isShared

/**
 * The maps that accounts publish of their files.
 * @param {import('../itemRights.mjs').DataItems} items
 * @param {Pick<Awaited<ReturnType<typeof import('../datas.mjs').dataDesk>>, 'picture' | 'pictureAsAddress'>} pictures
 */
export function mapDesk(items, pictures) {
  const { own, readable, share } = itemRights(items)
  const published = () => items.all().filter(({ service }) => service)

  /** @param {Account | undefined} me @param {Call} call */
  function oneMap(me, { id, part }) {
    const item = readable(me, id, isForAll)
    const map = item.service && item.maps[Number(part)]
    if (!map) throw new Refusal(404, 'not found')
    return { item, map }
  }

  return {
    /** @param {Account | undefined} me @param {Call} call */
    named(me, { query }) {
      const ids = listed(query.get('ids'))
      const found = published().filter((item) => ids.includes(item.id))
      return pageOf(
        found.filter((item) => item.userName === me?.id || isForAll(item)).map(serviceRecord),
        query,
      )
    },

    /** The newest first. @param {Account} me @param {Call} call */
    listOwn(me, { query }) {
      const own = published().filter(({ userName }) => userName === me.id)
      return pageOf(own.reverse().map(serviceRecord), query)
    },

    /** Its owner alone sees it until it is shared. @param {Account} me @param {Call} call */
    async publish(me, { id, request }) {
      const isWanted = (await jsonOf(request)) === true
      const item = own(me, id)
      if (isWanted && item.maps.length === 0) throw new Refusal(409, 'There is no map in this file')
      await items.put({ ...item, service: isWanted ? (item.service ?? { isShared: false }) : undefined })
      return { succeed: true }
    },

    /** The file stays. @param {Account} me @param {Call} call */
    async remove(me, { id }) {
      const item = own(me, id)
      if (!item.service) throw new Refusal(404, 'not found')
      await items.put({ ...item, service: undefined })
      return { succeed: true }
    },

    /** @param {Account} me @param {Call} call */
    share: (me, { request }) =>
      share(me, request, ['permissionType', 'READ'], (item, isShared) => {
        if (!item.service) throw new Refusal(404, 'not found')
        return { ...item, service: { isShared } }
      }),

    /** @param {Account | undefined} me @param {Call} call */
    ofFile(me, { id }) {
      const item = readable(me, id, isForAll)
      if (!item.service) throw new Refusal(404, 'not found')
      return item.maps.map(({ name }, index) => ({ name, path: mapAddress(item, index) }))
    },

    /** @param {Account | undefined} me @param {Call} call */
    picture: (me, call) => pictures.picture(call, oneMap(me, call).item, Number(call.part)),

    /** @param {Account | undefined} me @param {Call} call */
    async page(me, call) {
      const { item, map } = oneMap(me, call)
      mapPage(call, map, await pictures.pictureAsAddress(item, Number(call.part)))
    },
  }
}
