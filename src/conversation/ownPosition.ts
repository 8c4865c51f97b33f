import { lineLength, OMap } from '@/bridge/EngineBridge'
import { CoworkSession, type Place } from './CoworkSession'
import { me } from './currentUser'
import { MsgConstant } from './MsgConstant'
import { sendToCowork } from './sendToCowork'

/** Milliseconds between two looks at where the device is. */
const pause = 3000
/** Metres that nobody needs to hear of. */
const standing = 5

let locationTimer: ReturnType<typeof setInterval> | undefined
/** The last one that the others have got, and the last one on this device's own map. */
let lastLocation: Place | undefined
let lastShown: Place | undefined

/** From now on the other members see where this one is. */
export function startSendLocation(): void {
  stopSendLocation()
  void sendCurrentLocation()
  locationTimer = setInterval(sendCurrentLocation, pause)
}

export function stopSendLocation(): void {
  clearInterval(locationTimer)
  lastLocation = undefined
  lastShown = undefined
}

/** Somebody has come who doesn't know where this member stands. */
export function sendLocationAgain(): void {
  lastLocation = undefined
}

export async function sendCurrentLocation(): Promise<void> {
  const { coworkId } = CoworkSession
  if (!coworkId) return
  try {
    const place = await OMap.getCurrentLocation()
    // Receivers without a signal say that they are in the Gulf of Guinea.
    const hasFix = place.longitude !== 0 || place.latitude !== 0
    const isNear = (last?: Place) => last !== undefined && getDistance(last, place) < standing
    if (!hasFix || isNear(lastLocation) || CoworkSession.coworkId !== coworkId) return
    const { longitude, latitude } = place
    const { userId } = me()
    await CoworkSession.setPlace(userId, { longitude, latitude })
    if (!isNear(lastShown)) await OMap.addUserTrack(longitude, latitude, userId)
    lastShown = place
    const isSent = await sendToCowork({ type: MsgConstant.MSG_COWORK_GPS, longitude, latitude })
    if (isSent) lastLocation = place
  } catch (error) {
    console.debug(`No position for the others: ${error}`)
  }
}

/** Metres, in any direction. */
const getDistance = (from: Place, to: Place): number =>
  lineLength([from, to].map(({ longitude, latitude }) => [longitude, latitude]))
