/** Several of these pack the tiles of one picture. */
import { Moved, serve } from '@/platform/worker/channel'
import { packTile } from '../data/formats/tiff/packTile'

serve(self as never, {
  tiles: {
    async pack(...order: Parameters<typeof packTile>) {
      const tile = await packTile(...order)
      return new Moved(tile, tile.mask ? [tile.cells.buffer, tile.mask.buffer] : [tile.cells.buffer])
    },
  },
})
