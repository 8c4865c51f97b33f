/*
 * Gathers the platform services in one object and puts it on the window, where a script in the
 * page can call them directly. They are the imported objects themselves, so their state is shared
 * with other code of this page that imports them.
 */
import { alert } from '../../src/platform/alert'
import { appState } from '../../src/platform/appState'
import { backgroundTimer } from '../../src/platform/backgroundTimer'
import { backKey } from '../../src/platform/backKey'
import { clipboard } from '../../src/platform/clipboard'
import { http } from '../../src/platform/http'
import { network } from '../../src/platform/network'
import { orientation } from '../../src/platform/orientation'
import { platform } from '../../src/platform/platform'
import { position } from '../../src/platform/position'
import { browserKeyValueStore } from '../../src/platform/storage/keyValueStore'

const services = {
  alert,
  appState,
  backgroundTimer,
  backKey,
  browserKeyValueStore,
  clipboard,
  http,
  network,
  orientation,
  platform,
  position,
}
export type Services = typeof services
;(window as unknown as { services: Services }).services = services
