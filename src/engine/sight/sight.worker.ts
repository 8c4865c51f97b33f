/** Looks at pictures beside the application's thread: what is there, what it is most likely, how a person stands. */

import body from './models/body.tflite?url'
import things from './models/things.tflite?url'
import { openModel } from './openModel'
import { readBody, readGesture, readThings } from './readings'

const opened = new Map<string, ReturnType<typeof openModel>>()
const open = (address: string) => {
  if (!opened.has(address))
    opened.set(
      address,
      fetch(address).then(async (file) => openModel(new Uint8Array(await file.arrayBuffer()))),
    )
  return opened.get(address)!
}
const tasks = {
  /** Boxes in parts of the picture; the model saw it in the middle of a square. */
  things: async (picture: ImageBitmap) => {
    const [x, y] = [picture.width, picture.height].map(
      (side) => Math.max(picture.width, picture.height) / side,
    ) as [number, number]
    const found = readThings(await (await open(things)).look(picture))
    const back = (at: number, by: number) => Math.min(1, Math.max(0, (at - 0.5) * by + 0.5))
    return found.map((box) => ({
      ...box,
      left: back(box.left, x),
      right: back(box.right, x),
      top: back(box.top, y),
      bottom: back(box.bottom, y),
    }))
  },
  /** Three labels: each class counts with its surest spot. */
  likely: async (picture: ImageBitmap) => {
    const best = new Map<number, number>()
    for (const { label, score } of readThings(await (await open(things)).look(picture), {
      least: 0.05,
      overlap: 1,
    }))
      best.set(label, Math.max(score, best.get(label) ?? 0))
    return [...best].sort((a, b) => b[1] - a[1]).slice(0, 3)
  },
  gesture: async (picture: ImageBitmap) => readGesture(readBody(await (await open(body)).look(picture))),
}
addEventListener(
  'message',
  async ({
    data: { id, task, picture },
  }: MessageEvent<{ id: number; task: keyof typeof tasks; picture: ImageBitmap }>) => {
    try {
      postMessage({ id, answer: await tasks[task](picture) })
    } catch (error) {
      postMessage({ id, error: String(error) })
    } finally {
      picture.close()
    }
  },
)
