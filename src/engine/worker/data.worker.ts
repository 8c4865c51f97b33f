/** The one worker that owns the device's files, among them the open data files. */
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { opfsStore } from '@/platform/files/opfsStore'
import { Moved, serve } from '@/platform/worker/channel'
import { DataFiles } from '../data/DataFiles'
import { deviceStore } from '../data/storage/deviceStore'
import { keepSpareRoom } from '../data/storage/spareRoom'
import { sqlite } from '../data/storage/sqlite'
import { copyInWorker } from './copyInWorker'

const files = new DeviceFiles(opfsStore())

/** Blocks of numbers move to the page instead of being copied. */
class ServedDataFiles extends DataFiles {
  override async view(...args: Parameters<DataFiles['view']>) {
    const block = await super.view(...args)
    const { ids, objects, parts, coordinates, shapes, grains } = block
    return moved(block, [ids, objects, parts, coordinates, shapes, ...(grains ? [grains] : [])])
  }

  override async raster(...args: Parameters<DataFiles['raster']>) {
    const block = await super.raster(...args)
    return moved(block, block.opacity ? [...block.bands, block.opacity] : block.bands)
  }

  override async countPoints(...args: Parameters<DataFiles['countPoints']>) {
    const counts = await super.countPoints(...args)
    return moved(counts, [counts])
  }
}

/** The channel unwraps it: who calls gets the block itself. */
function moved<T>(block: T, arrays: ArrayBufferView[]): T {
  const buffers = arrays.map((array) => array.buffer as ArrayBuffer)
  return new Moved(block, buffers) as unknown as T
}

const store = deviceStore(files)
const data = new ServedDataFiles(store, copyInWorker(store))
files.guard((path) => data.guard(path))

serve(self as never, { data, files })

// Awake when the first map is opened, and after the files that the application begins with.
setTimeout(() => {
  void sqlite().catch(() => {})
  void keepSpareRoom(store).catch(() => {})
}, 1000)
