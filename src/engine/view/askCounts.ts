import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef, ViewQuery } from '../data/types'
import type { PaintedBlock } from './paint/picture'

/** Layout units of one cell: what is made of it is soft anyway. */
const cell = 2
/** Layout units around the picture in which points still count for it. */
const around = 50

/** How many points lie where within the bounds, and a little beyond. */
export async function askCounts(
  data: Remote<DataService>,
  ref: DatasetRef,
  { bounds, pixel, crs, filter }: ViewQuery,
): Promise<PaintedBlock> {
  const wide = around * pixel
  const part = {
    left: bounds.left - wide,
    bottom: bounds.bottom - wide,
    right: bounds.right + wide,
    top: bounds.top + wide,
  }
  const width = Math.round((part.right - part.left) / (cell * pixel))
  const height = Math.round((part.top - part.bottom) / (cell * pixel))
  const counts = await data.countPoints(ref, { bounds: part, crs, width, height, filter })
  return { kind: 'counts', points: { bounds: part, width, height, counts } }
}
