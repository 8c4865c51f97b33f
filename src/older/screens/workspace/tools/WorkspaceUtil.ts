/** What older pages and toolbars work with. */

export { StyleUtils as Utils } from '@/screens/map/StyleUtils'
export { BackHandlerUtil } from '@/utils/navigation/BackHandlerUtil'
export { bufferAnalyst } from './bufferAnalyst'
export { facilityAnalyst } from './facilityAnalyst'
export { overlayAnalyst } from './overlayAnalyst'
export { transportationAnalyst } from './transportationAnalyst'
