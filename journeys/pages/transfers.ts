import './device'
import { createOOnlineService } from '../../src/engine/services/OOnlineService'

/** The client of the team's service, with the files of the device and no application around it. */
const online = createOOnlineService()
export type Online = typeof online
;(window as unknown as { online: Online }).online = online
