import { connect, createServer, type Server } from 'node:net'

/** Bytes that a connection sends before the next one has its turn. */
const turn = 8192

/** The network between a device and a host. All connections share its speed, as they do in the field. */
export interface Line {
  address: string
  /** Bytes a second. */
  speed: number
  /** Bytes that have come to the device. */
  received: number
  close(): void
}

/** Opens a line of so many bytes a second to a host on this machine; each question to it takes `delay` milliseconds. */
export async function openLine(port: number, speed: number, delay: number): Promise<Line> {
  let free = 0
  const server: Server = createServer(async (device) => {
    const host = connect(port, '127.0.0.1')
    device.on('data', (question) => setTimeout(() => host.write(question), delay))
    device.on('close', () => host.destroy())
    device.on('error', () => host.destroy())
    try {
      for await (const answer of host as AsyncIterable<Buffer>)
        for (let start = 0; start < answer.length; start += turn) {
          const part = answer.subarray(start, start + turn)
          free = Math.max(free, performance.now()) + (part.length / line.speed) * 1000
          await new Promise((sent) => setTimeout(sent, free - performance.now()))
          line.received += part.length
          device.write(part)
        }
    } catch {
      // The device has gone away.
    }
    device.end()
  })
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  const { port: own } = server.address() as { port: number }
  const line: Line = {
    ...{ address: `http://localhost:${own}`, speed, received: 0 },
    close: () => void server.close(),
  }
  return line
}
