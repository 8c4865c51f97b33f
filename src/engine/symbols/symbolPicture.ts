import type { Style } from '../document/style'
import { drawSample } from './drawSample'
import type { AnySymbol, SymbolKind } from './types'

/** Pixels for each unit of the picture, so that it stays sharp where it is shown. */
const ratio = 2

/** The address of a PNG picture that shows a symbol in a style, as pickers do. */
export function symbolPicture(
  kind: SymbolKind,
  symbol: AnySymbol,
  style: Style,
  [width, height]: readonly [number, number],
): string {
  const canvas = Object.assign(document.createElement('canvas'), {
    width: width * ratio,
    height: height * ratio,
  })
  const context = canvas.getContext('2d')!
  context.scale(ratio, ratio)
  drawSample(context, kind, style, { width, height, ratio }, symbol)
  return canvas.toDataURL('image/png')
}
