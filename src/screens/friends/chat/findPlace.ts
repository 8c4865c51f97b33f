/*
 * Finds the device's position and an address for it, while a loading notice is up. Being offline,
 * having no position and failing on the way all end in a message to the user and undefined, so
 * callers needn't catch these.
 */
import { OMap, OOnlineService } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { network } from '@/platform/network'
import { tellNoPosition } from '@/screens/map/locate'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'

export interface Place {
  address: string
  /** Degrees. */
  longitude: number
  latitude: number
}

/** Nobody waits longer for an address, in ms. */
const timeLimit = 10_000

/** Where the device is, with the address of that place, or its coordinates where nobody knows one. */
export async function findPlace(): Promise<Place | undefined> {
  // Checked before the loading notice goes up, as this return doesn't pass the `finally` that
  // takes it down.
  if (!network.isReachable()) {
    Toast.show(words().Prompt.NO_NETWORK)
    return undefined
  }
  GLOBAL.Loading?.setLoading(true, words().Friends.LOADING)
  try {
    const { longitude, latitude } = await OMap.getCurrentLocation()
    // Exactly 0, 0 counts as no position and takes the way of any other error, through the catch
    // below.
    if (longitude === 0 && latitude === 0) throw new Error('This is where no device is')
    const address = await addressOf(longitude, latitude)
    return { address: address || `${latitude.toFixed(5)}, ${longitude.toFixed(5)}`, longitude, latitude }
  } catch (error) {
    tellNoPosition(error)
    return undefined
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
}

/**
 * Whichever comes first settles it: the answer, a rejected call or the time limit. The latter two
 * give '', for which findPlace puts the coordinates. The timer keeps running, but a second resolve
 * has no effect.
 */
const addressOf = (longitude: number, latitude: number) =>
  new Promise<string>((resolve) => {
    setTimeout(resolve, timeLimit, '')
    OOnlineService.reverseGeocoding!(longitude, latitude, { onResult: resolve }).catch(() => resolve(''))
  })
