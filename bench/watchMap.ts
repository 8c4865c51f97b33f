export interface Watch {
  /** Milliseconds from the next touch until the map shows something. */
  firstPicture(): Promise<number>
  /** `tap`: from the next touch until the tool's filled panel moves; `longest`: of the frames until it stands. */
  slide(): Promise<{ tap: number; longest: number }>
  /** Milliseconds of a frame while a finger moves the map. */
  pan(): Promise<number>
}

/** Runs in the page before the application does. It must not use anything from outside itself. */
export function watchMap(): void {
  const frame = () => new Promise<number>((next) => requestAnimationFrame(next))
  const touched = () =>
    new Promise<number>((next) =>
      addEventListener('pointerup', () => next(performance.now()), { once: true, capture: true }),
    )
  const small = new OffscreenCanvas(64, 40).getContext('2d', { willReadFrequently: true })!

  function hasColour(): boolean {
    small.clearRect(0, 0, 64, 40)
    for (const canvas of document.querySelectorAll('canvas'))
      if (canvas.width && canvas.height) small.drawImage(canvas, 0, 0, 64, 40)
    const { data } = small.getImageData(0, 0, 64, 40)
    return data.some((value, place) => place % 4 < 3 && data[place - (place % 4) + 3]! > 100 && value < 200)
  }
  function touch(type: string, clientX: number, clientY: number): void {
    const event = { pointerId: 1, pointerType: 'touch', clientX, clientY, bubbles: true }
    document.querySelector('.ol-viewport')!.dispatchEvent(new PointerEvent(type, event))
  }

  const watch: Watch = {
    async firstPicture() {
      const start = await touched()
      while (!hasColour()) await frame()
      return performance.now() - start
    },
    async slide() {
      const panels = () => [...document.querySelectorAll('[role="toolbar"]')].map((bar) => bar.parentElement!)
      const start = await touched()
      const moving = () =>
        panels().find((panel) => !panel.inert && panel.querySelectorAll('[role="button"]').length > 4)
      const standing = panels().length
      let last = await frame()
      while (panels().length === standing || !moving()) last = await frame()
      const tap = performance.now() - start
      let longest = 0
      for (const end = last + 300; last < end; ) {
        const next = await frame()
        longest = Math.max(longest, next - last)
        last = next
      }
      return { tap, longest }
    },
    async pan() {
      const [x, y] = [innerWidth / 2, innerHeight / 2]
      touch('pointerdown', x, y)
      const start = performance.now()
      let frames = 0
      for (; performance.now() - start < 2000; frames++) {
        const turn = (performance.now() - start) / 500
        touch('pointermove', x + 400 * Math.sin(turn), y + 250 * Math.sin(turn * 0.7))
        await frame()
      }
      touch('pointercancel', x, y)
      return (performance.now() - start) / frames
    },
  }
  Object.assign(globalThis, { watch })
}
