/*
 * Puts the exports of the store module on the page's global object as `app`.
 */
import * as store from '../../src/store'

export type Store = typeof store
Object.assign(globalThis, { app: store })
