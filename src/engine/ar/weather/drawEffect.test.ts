import { afterEach, expect, test, vi } from 'vitest'
import { drawEffect } from './drawEffect'
import { effects } from './effects'

afterEach(() => vi.unstubAllGlobals())

test('what is blurred is blurred once, not for each picture: that can take seconds', () => {
  let blurred = 0
  const pen = () =>
    new Proxy<Record<string, unknown>>(
      { canvas: { width: 390, height: 844 } },
      {
        // Names it doesn't know answer with an empty function, so drawing calls do nothing.
        get: (known, name: string) => known[name] ?? (() => {}),
        set(known, name: string, value) {
          if (name === 'filter') blurred++
          known[name] = value
          return true
        },
      },
    ) as unknown as CanvasRenderingContext2D
  vi.stubGlobal(
    'OffscreenCanvas',
    class {
      getContext = pen
    },
  )
  const drawAll = (time: number) => {
    for (const effect of Object.values(effects)) drawEffect(pen(), effect, time)
  }
  drawAll(0)
  blurred = 0
  drawAll(1)
  expect(blurred).toBe(0)
})
