import type { ExternalReceiver, ReceiverPort } from './externalReceiver'

/** What we use of the browser's serial ports; its types don't know them yet. */
interface Port {
  readonly readable: ReadableStream<Uint8Array<ArrayBuffer>> | null
  getInfo(): { usbVendorId?: number; usbProductId?: number; bluetoothServiceClassId?: number | string }
  open(options: { baudRate: number }): Promise<void>
  close(): Promise<void>
}
interface Serial {
  getPorts(): Promise<Port[]>
  requestPort(): Promise<Port>
}

const serial = () => (globalThis.navigator as { serial?: Serial } | undefined)?.serial

/** Receivers on a USB cable, and paired Bluetooth receivers that behave like one. */
export const serialPort: ReceiverPort = {
  known: async () => ((await serial()?.getPorts()) ?? []).map(receiverAt),
  choose: async () => {
    const port = await serial()
      ?.requestPort()
      .catch(() => undefined)
    return port && receiverAt(port)
  },
}

function receiverAt(port: Port): ExternalReceiver {
  return {
    name: nameOf(port),
    async open(hear, lose) {
      // The usual speed of positioning receivers; those on USB or Bluetooth don't mind.
      await port.open({ baudRate: 9600 })
      const reader = port.readable!.getReader()
      const text = new TextDecoder()
      let isClosing = false
      const listen = async () => {
        for (;;) {
          const { value, done } = await reader.read()
          if (done) return isClosing || lose('The receiver sends nothing more')
          hear(text.decode(value, { stream: true }))
        }
      }
      const ended = listen().catch((error) => lose(String(error)))
      return async () => {
        isClosing = true
        await reader.cancel().catch(() => {})
        await ended
        reader.releaseLock()
        await port.close()
      }
    },
  }
}

/** Ports have no names of their own, but the same device has the same numbers. */
function nameOf(port: Port): string {
  const { usbVendorId, usbProductId } = port.getInfo()
  if (usbVendorId === undefined) return 'Bluetooth'
  return `USB ${[usbVendorId, usbProductId ?? 0].map((id) => id.toString(16).padStart(4, '0')).join(':')}`
}
