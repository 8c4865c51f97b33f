/** Opens any .tflite model, built in or the user's own. Made for a module worker: a reading takes 20 to 300 ms. */
import { getGlobalLiteRt, type LiteRt, loadLiteRt } from '@litertjs/core'
// The build without relaxed SIMD is as fast and asks less of the browser.
import loader from '@litertjs/core/wasm/litert_wasm_compat_internal.js'
import runtime from '@litertjs/core/wasm/litert_wasm_compat_internal.wasm?url'
import { readTflite, type Tensor } from './readTflite'

type Numbers = Float32Array | Int32Array | Uint8Array | Int8Array

const kinds: Record<number, new (from: ArrayBuffer | number) => Numbers> = {
  0: Float32Array,
  2: Int32Array,
  3: Uint8Array,
  9: Int8Array,
}

export interface Model {
  /** What it answers, one by one, and the part of its input that a picture of this shape fills. */
  outputs: readonly Tensor[]
  filled(picture: Shape): Shape
  look(picture: ImageBitmap, range?: Range): Promise<Float32Array[]>
}

export interface Shape {
  width: number
  height: number
}

/** What black and white are to a model that takes broken numbers. */
export type Range = readonly [black: number, white: number]

/** Around the picture, where its shape isn't that of the model's input. */
const bars = '#777777'

let failure = ''
let started: Promise<LiteRt> | undefined

function start(): Promise<LiteRt> {
  // The package fetches its loader through importScripts, which module workers refuse: so it is bundled and handed over.
  Object.assign(globalThis, {
    importScripts() {},
    ModuleFactory: loader,
    // A run that fails only prints so, and answers left-over memory.
    Module: {
      locateFile: () => runtime,
      print() {},
      printErr(line: string) {
        if (!failure && line.includes('ERROR')) failure = line
      },
    },
  })
  return loadLiteRt('bundled.js')
}

/** Fails for a file that is no model, needs an unknown step, or takes anything but one colour picture. */
export async function openModel(bytes: Uint8Array): Promise<Model> {
  const { inputs, outputs } = readTflite(bytes)
  const [input] = inputs
  if (inputs.length !== 1 || input?.shape.length !== 4 || input.shape[3] !== 3 || !kinds[input.type])
    throw new Error('The model does not take one picture')
  started ??= start()
  const { liteRtWasm: wasm } = await started
  const room = getGlobalLiteRt().getDefaultEnvironment().liteRtEnvironment
  const place = wasm._malloc(bytes.length)
  wasm.HEAPU8.set(bytes, place)
  failure = ''
  const model = wasm.loadModel(room, place, bytes.length)
  const compiled = await wasm.compileModel(room, model, { accelerator: 'wasm' })
  if (failure) throw new Error(failure)
  const { READ, WRITE } = wasm.LiteRtTensorBufferLockMode
  const [, height, width] = input.shape as [number, number, number]
  const pen = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!

  const filled = (picture: Shape): Shape => {
    const scale = Math.min(width / picture.width, height / picture.height)
    return { width: (picture.width * scale) / width, height: (picture.height * scale) / height }
  }

  /** The picture keeps its shape: squeezed ones are recognised far worse. */
  function numbersOf(picture: ImageBitmap, [black, white]: Range): Numbers {
    const part = filled(picture)
    const [w, h] = [part.width * width, part.height * height]
    pen.fillStyle = bars
    pen.fillRect(0, 0, width, height)
    pen.drawImage(picture, (width - w) / 2, (height - h) / 2, w, h)
    const pixels = pen.getImageData(0, 0, width, height).data
    const numbers = new kinds[input!.type]!(width * height * 3)
    const step = input!.type === 0 ? (white - black) / 255 : 1
    const zero = input!.type === 0 ? black : input!.type === 9 ? -128 : 0
    for (let from = 0, to = 0; from < pixels.length; from += 4)
      for (let color = 0; color < 3; color++) numbers[to++] = zero + pixels[from + color]! * step
    return numbers
  }

  async function look(picture: ImageBitmap, range: Range = [0, 255]): Promise<Float32Array[]> {
    const numbers = numbersOf(picture, range)
    const type = model.getInputTensorType(0, 0)
    const tensor = wasm.LiteRtTensorBuffer.createManaged(
      room,
      wasm.LiteRtTensorBufferType.HOST_MEMORY,
      type,
      numbers.byteLength,
    )
    wasm.HEAPU8.set(new Uint8Array(numbers.buffer), tensor.lock(WRITE))
    tensor.unlock()
    failure = ''
    const results = await compiled.run(0, [tensor])
    const answers = outputs.map(({ type, scale, zero = 0 }, place) => {
      const result = results[place]!
      const from = result.lock(READ)
      const values = new kinds[type]!(wasm.HEAPU8.slice(from, from + result.packedSize()).buffer)
      result.unlock()
      result.delete()
      return Float32Array.from(values, (value) => (scale ? (value - zero) * scale : value))
    })
    tensor.delete()
    type.delete()
    if (failure) throw new Error(failure)
    return answers
  }
  return { outputs, filled, look }
}
