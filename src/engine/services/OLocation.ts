import { type Position, PositionError, switchReceiver } from '@/platform/position'
import { bluetoothPort } from '@/platform/receivers/bluetoothPort'
import type { ExternalReceiver } from '@/platform/receivers/externalReceiver'
import { createHeardPosition } from '@/platform/receivers/heardPosition'
import { type Connection, keepConnected } from '@/platform/receivers/keepConnected'
import { serialPort } from '@/platform/receivers/serialPort'
import { EventConst } from '../codes/EventConst'
import type { DeviceSession } from '../session'

const ownReceiver = 'local'
const externalMark = 'external_'
const allPorts = [bluetoothPort, serialPort]

/** Browsers let a page ask for a device only for a few seconds after a tap. */
const mayAsk = () => globalThis.navigator?.userActivation?.isActive ?? true

/** Chooses the receiver that tells the position, and switches it on and off. */
export function createOLocation({ events }: Pick<DeviceSession, 'events'>, ports = allPorts) {
  const found = new Map<string, ExternalReceiver>()
  /** Those that weren't asked yet come first. */
  const waiting = [...ports]
  let deviceName = ownReceiver
  let searching = false
  let looking: ReturnType<typeof setInterval> | undefined
  let connection: Connection | undefined

  const keep = (receiver: ExternalReceiver) => {
    found.set(externalMark + receiver.name, receiver)
    if (searching) events.emit(EventConst.LOCATION_SEARCH_DEVICE, receiver.name)
  }
  const findKnown = async () => {
    for (const port of ports) for (const receiver of await port.known()) keep(receiver)
  }

  /** Another one may be connected while this one still ends. */
  const hangUp = async () => {
    const last = connection
    connection = undefined
    await last?.end()
  }

  return {
    async setDeviceName(name: string): Promise<void> {
      deviceName = name
    },
    /**
     * Without the chosen receiver there is no position: the device's own one may be metres off. It is connected as soon as
     * it is there, also after this has failed.
     */
    async openGPS(): Promise<void> {
      while (connection) await hangUp()
      const name = deviceName
      if (name === ownReceiver) return switchReceiver()
      const position = createHeardPosition()
      const find = async () => {
        // One that was unplugged comes back as another one of the same name.
        await findKnown()
        return found.get(name)
      }
      connection = keepConnected(find, position)
      switchReceiver(position)
      await connection.first
    },
    async closeGPS(): Promise<void> {
      switchReceiver(closed)
      await hangUp()
    },
    /** Positions are told as the receiver measures them: true only for whoever wants no correction. */
    rectify: async (isCorrected: boolean): Promise<boolean> => !isCorrected,
    /**
     * Tells those that the user allowed before, then lets the user choose another one. Whoever looks long at the list of
     * one kind of receiver gets that of the next kind with the next search.
     */
    async searchDevice(search: boolean): Promise<void> {
      searching = search
      clearInterval(looking)
      if (!search) return
      await findKnown()
      // Whoever plugs one in while the search runs sees it, too.
      if (searching) looking = setInterval(() => void findKnown().catch(() => {}), 2000)
      for (const port of [...waiting]) {
        if (!searching || !mayAsk()) return
        const receiver = await port.choose()
        if (receiver) return keep(receiver)
        waiting.push(waiting.shift()!)
      }
    },
  }
}

const off = () => new PositionError('unavailable', 'Positioning is switched off')
const closed: Position = {
  current: () => Promise.reject(off()),
  watch(_, onError) {
    onError(off())
    return () => {}
  },
}
