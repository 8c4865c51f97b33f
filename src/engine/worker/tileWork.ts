import { packTile } from '../data/formats/tiff/packTile'
import { visiblePart } from '../data/formats/tiff/visiblePart'
import { encodePng } from '../data/raster/png'
import { shrinkPicture } from '../data/raster/shrinkPicture'

/** What is done to the tiles of pictures, one by one. */
export const tileWork = { encodePng, packTile, shrinkPicture, visiblePart }
export type TileWork = typeof tileWork
