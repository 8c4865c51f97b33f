import { walkPositions } from './walkPositions'
import { wkbStart } from './wellKnown'

/** The same shape with 0 for heights that are no numbers, as other programs store them; itself where there are none. */
export function soundHeights(stored: Uint8Array): Uint8Array {
  const view = new DataView(stored.buffer, stored.byteOffset, stored.byteLength)
  let mended: DataView | undefined
  walkPositions(view, wkbStart(view), ({ at, count, kind, little }) => {
    if (!kind.height) return
    const step = kind.numbers * 8
    for (let height = at + 16; height < at + count * step; height += step) {
      if (Number.isFinite(view.getFloat64(height, little))) continue
      mended ??= new DataView(stored.slice().buffer)
      mended.setFloat64(height, 0, little)
    }
  })
  return mended ? new Uint8Array(mended.buffer) : stored
}
