import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { unpackNetwork } from './Network'
import { RoadNetwork } from './RoadNetwork'

/** Opens a road network by the path of its file. */
export async function openNetwork(path: string, files: FileService = deviceFiles): Promise<RoadNetwork> {
  return new RoadNetwork(unpackNetwork(await files.read(path)))
}
