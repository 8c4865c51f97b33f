/** Opens any .tflite model, built in or the user's own. Made for a module worker: a reading takes 20 to 300 ms. */
import { getGlobalLiteRt, type LiteRt, loadLiteRt } from '@litertjs/core'
// The build without relaxed SIMD is as fast and asks less of the browser.
import loader from '@litertjs/core/wasm/litert_wasm_compat_internal.js'
import runtime from '@litertjs/core/wasm/litert_wasm_compat_internal.wasm?url'
import { readTflite } from './readTflite'

type Values = Float32Array | Int32Array | Uint8Array | Int8Array
const kinds = { 0: Float32Array, 2: Int32Array, 3: Uint8Array, 9: Int8Array } as Record<
  number,
  new (
    from: ArrayBuffer | number,
  ) => Values
>

let failure = ''
let started: Promise<LiteRt> | undefined
function start() {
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
export async function openModel(bytes: Uint8Array) {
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

  /** The picture keeps its shape, between grey bars: squeezed ones are recognised far worse. `range`: what black and white are to a model of broken numbers. */
  async function look(picture: ImageBitmap, range: [number, number] = [0, 255]) {
    const [w, h] = [picture.width, picture.height].map(
      (side) => side * Math.min(width / picture.width, height / picture.height),
    ) as [number, number]
    pen.fillStyle = '#777'
    pen.fillRect(0, 0, width, height)
    pen.drawImage(picture, (width - w) / 2, (height - h) / 2, w, h)
    const pixels = pen.getImageData(0, 0, width, height).data
    const data = new kinds[input!.type]!(width * height * 3)
    const [black, white] = range
    for (let from = 0, to = 0; from < pixels.length; from += 4)
      for (let color = 0; color < 3; color++) {
        const value = pixels[from + color]!
        data[to++] =
          input!.type === 0
            ? black + (value / 255) * (white - black)
            : input!.type === 9
              ? value - 128
              : value
      }
    const type = model.getInputTensorType(0, 0)
    const tensor = wasm.LiteRtTensorBuffer.createManaged(
      room,
      wasm.LiteRtTensorBufferType.HOST_MEMORY,
      type,
      data.byteLength,
    )
    wasm.HEAPU8.set(new Uint8Array(data.buffer), tensor.lock(WRITE))
    tensor.unlock()
    failure = ''
    const results = await compiled.run(0, [tensor])
    const answer = outputs.map(({ type, scale, zero = 0 }, i) => {
      const from = results[i].lock(READ)
      const values = new kinds[type]!(wasm.HEAPU8.slice(from, from + results[i].packedSize()).buffer)
      results[i].unlock()
      results[i].delete()
      return scale ? Float32Array.from(values, (value) => (value - zero) * scale) : Float32Array.from(values)
    })
    tensor.delete()
    type.delete()
    if (failure) throw new Error(failure)
    return answer
  }
  const close = () => {
    compiled.delete()
    model.delete()
    wasm._free(place)
  }
  return { look, close, outputs }
}
