/** What older pages and toolbars work with. */
export { BackHandlerUtil } from '@/utils/navigation/BackHandlerUtil'
export { StyleUtils as Utils } from '../../map/StyleUtils'
export { bufferAnalyst } from './bufferAnalyst'
export { facilityAnalyst } from './facilityAnalyst'
export { overlayAnalyst } from './overlayAnalyst'
export { transportationAnalyst } from './transportationAnalyst'
