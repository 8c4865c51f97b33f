import { platform } from '@/platform/platform'
import { fixedSize } from '@/utils/screen'

/** Width and height in design units: tablets, then phones. */
const sizes = {
  across: { pad: [160, 240], phone: [210, 200] },
  upright: { pad: [294, 150], phone: [256, 180] },
} as const

function sizeOf(orientation: string, isPad: boolean) {
  const isAcross = orientation.startsWith('LANDSCAPE')
  const [width, height] = sizes[isAcross ? 'across' : 'upright'][isPad ? 'pad' : 'phone']
  return { width: isPad && !isAcross && platform.os === 'ios' ? 360 : width, height }
}

/** How large the tiles of Home and what is on them are, on the screen of this moment. */
export const TileSizes = {
  getItemWidth: (orientation: string, isPad = false) => fixedSize(sizeOf(orientation, isPad).width),
  getItemHeight: (orientation: string, isPad = false) => fixedSize(sizeOf(orientation, isPad).height),
  getImageSize: (isSmall = false) => fixedSize(isSmall ? 68 : 88),
  getStarImageSize: (isSmall = false) => fixedSize(isSmall ? 28 : 36),
  getItemGap: () => fixedSize(20),
}
