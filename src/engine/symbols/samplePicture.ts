import type { Style } from '../document/style'
import { drawSample, type Room, type SampleKind } from './drawSample'
import type { AnySymbol } from './types'

/**
 * The address of a PNG picture that shows how an object of a style looks, on a ground of its own where one is given. The symbol
 * is that of the style unless another is named.
 */
export function samplePicture(
  kind: SampleKind,
  style: Style,
  room: Room,
  { symbol, ground }: { symbol?: AnySymbol; ground?: string } = {},
): string {
  const canvas = document.createElement('canvas')
  canvas.width = room.width * room.ratio
  canvas.height = room.height * room.ratio
  const context = canvas.getContext('2d')!
  context.scale(room.ratio, room.ratio)
  if (ground) {
    context.fillStyle = ground
    context.fillRect(0, 0, room.width, room.height)
  }
  drawSample(context, kind, style, room, symbol)
  return canvas.toDataURL('image/png')
}
