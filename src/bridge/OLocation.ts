import { EventConst } from '@/engine/codes/EventConst'
import { forward, guard, logFailure } from './operations'
import { native } from './registry'
import { type Subscription, subscribe } from './subscribe'

let searchSubscription: Subscription | undefined

function removeDeviceListener(): void {
  searchSubscription?.remove()
  searchSubscription = undefined
}

/** Which receiver tells the position: "local", or "external_" and the name of one that was found. */
export const OLocation = {
  ...forward('OLocation', {
    openGPS: [],
    closeGPS: [],
    setDeviceName: [],
    searchDevice: [],
    rectify: [true],
  }),
  async changeDevice(deviceName: string): Promise<void> {
    try {
      // Said first, so that the latest choice holds however long the receiver before it takes to end.
      await native('OLocation').setDeviceName(deviceName)
      await native('OLocation').closeGPS()
      await native('OLocation').openGPS()
    } catch (error) {
      logFailure('OLocation.changeDevice', error)
    }
  },
  ...guard('OLocation', {
    /** The listener gets the name of each external receiver that a search finds. */
    addDeviceListener(listener?: (deviceName: string) => void) {
      removeDeviceListener()
      if (typeof listener === 'function')
        searchSubscription = subscribe(EventConst.LOCATION_SEARCH_DEVICE, listener)
    },
    removeDeviceListener,
  }),
}
