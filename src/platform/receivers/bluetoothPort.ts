/*
 * Reaches receivers over the browser's Bluetooth and wraps each device as an `ExternalReceiver`.
 * Opening one connects it, subscribes to the characteristics that can notify, and hands their
 * bytes on as text until it is closed or the connection breaks. Where the browser has no
 * Bluetooth, `known` gives an empty list and `choose` gives nothing.
 */
import type { ExternalReceiver, ReceiverPort } from './externalReceiver'

/** What we use of the browser's Bluetooth; its types don't know it yet. */
interface Characteristic extends EventTarget {
  readonly value?: DataView<ArrayBuffer>
  readonly properties: { notify: boolean }
  startNotifications(): Promise<unknown>
}
interface Device extends EventTarget {
  readonly name?: string
  readonly gatt: {
    connect(): Promise<{
      getPrimaryServices(): Promise<{ getCharacteristics(): Promise<Characteristic[]> }[]>
    }>
    disconnect(): void
  }
}
interface Bluetooth {
  /** Only newer browsers remember what the user allowed. */
  getDevices?(): Promise<Device[]>
  requestDevice(options: { filters: { services: (string | number)[] }[] }): Promise<Device>
}

const bluetooth = () => (globalThis.navigator as { bluetooth?: Bluetooth } | undefined)?.bluetooth

/** Services under which receivers send their sentences like over a cable. */
const cableServices = [
  '6e400001-b5a3-f393-e0a9-e50e24dcca9e',
  '2456e1b9-26e2-8f83-e744-f34f01e9d701',
  0xffe0,
  0xfff0,
]

/** Receivers of the low-energy kind. */
export const bluetoothPort: ReceiverPort = {
  known: async () => ((await bluetooth()?.getDevices?.()) ?? []).map(receiverOf),
  choose: async () => {
    // One filter for each service, because a device has to offer all services of a filter but
    // needs to match just one of the filters.
    const filters = cableServices.map((service) => ({ services: [service] }))
    const device = await bluetooth()
      ?.requestDevice({ filters })
      .catch(() => undefined)
    return device && receiverOf(device)
  },
}

function receiverOf(device: Device): ExternalReceiver {
  return {
    name: device.name || 'Bluetooth',
    async open(hear, lose) {
      const lost = () => lose('The connection to the receiver broke off')
      // Kept for the whole connection: with `stream`, a character cut in two by the end of a block
      // is completed by the next one.
      const text = new TextDecoder()
      const listen = (event: Event) =>
        hear(text.decode((event.target as Characteristic).value, { stream: true }))
      // The listener goes first, so that hanging up on purpose isn't reported as a loss.
      const close = async () => {
        device.removeEventListener('gattserverdisconnected', lost)
        device.gatt.disconnect()
      }
      device.addEventListener('gattserverdisconnected', lost)
      try {
        for (const service of await (await device.gatt.connect()).getPrimaryServices())
          for (const characteristic of await service.getCharacteristics()) {
            if (!characteristic.properties.notify) continue
            // Listens before notifications start, or the first values could be missed.
            characteristic.addEventListener('characteristicvaluechanged', listen)
            await characteristic.startNotifications()
          }
      } catch (error) {
        // Services may already be subscribed when a later one fails. Hanging up here leaves no
        // half-open connection, since the caller gets no `close` to call.
        await close()
        throw error
      }
      return close
    },
  }
}
