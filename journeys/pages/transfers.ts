import './device'
import { createOOnlineService } from '../../src/engine/services/OOnlineService'
import { createEvents } from '../../src/engine/session/events'
import { downloadTo } from '../../src/platform/files/downloadTo'

/** The client of the team's service, with the files of the device and no application around it. */
const online = { ...createOOnlineService({ events: createEvents() }), downloadTo }
export type Online = typeof online
;(window as unknown as { online: Online }).online = online
