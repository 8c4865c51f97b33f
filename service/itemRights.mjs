import { jsonOf, Refusal, wordOf } from './answers.mjs'

/**
 * Who may read and change what lies here.
 * @typedef {import('./accounts.mjs').Account} Account
 * @typedef {import('./dataRecord.mjs').DataItem} DataItem
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<DataItem>>>} DataItems
 * @param {DataItems} items
 */
export function itemRights(items) {
  /** Others learn nothing of it, not even that it is there. @param {Pick<Account, 'id'>} me @param {unknown} id */
  function own(me, id) {
    const item = items.get(wordOf(id))
    if (item?.userName !== me.id) throw new Refusal(404, 'not found')
    return item
  }

  return {
    own,

    /**
     * @param {Account | undefined} me
     * @param {string} id
     * @param {(item: DataItem) => boolean | undefined} isForAll
     */
    readable(me, id, isForAll) {
      const item = items.get(id)
      if (!item || !(item.userName === me?.id || isForAll(item))) throw new Refusal(404, 'not found')
      return item
    },

    /**
     * Gives everybody a right to some of one's own, or keeps it to oneself.
     * @param {Account} me
     * @param {import('./answers.mjs').Request} request
     * @param {[field: string, right: string]} right
     * @param {(item: DataItem, isForAll: boolean) => DataItem} change
     */
    async share(me, request, [field, right], change) {
      const { ids, entities } = /** @type {any} */ (await jsonOf(request)) ?? {}
      if (!Array.isArray(ids) || !Array.isArray(entities) || ids.length === 0)
        throw new Refusal(400, 'ids and entities are missing')
      const isForAll = entities.some((entity) => entity?.entityName === 'GUEST' && entity[field] === right)
      // All of them are looked up before the first one changes.
      const changed = ids.map((id) => change(own(me, id), isForAll))
      await Promise.all(changed.map(items.put))
      return { succeed: true }
    },
  }
}
