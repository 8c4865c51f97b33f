import { ConstPath } from '@/constants/ConstPath'
import { isInside, resolvePath } from '@/platform/files/path'
import { FileTools } from '@/utils/FileTools'

/** What stands beside a saved map. Paths start below the folder of all accounts. */
export interface MapSidecar {
  Datasources: { Server: string; [more: string]: unknown }[]
  /** The map's symbol libraries, without their endings. */
  Resources: string
  /** The collection template in use. */
  Template: string
  /** Names of the user's tagging layers. */
  filterLayers: string[]
}

export const sidecarPath = (mapPath: string) => mapPath.replace(/\.[^./]*$/, '.exp')

/**
 * Nothing is known beside a map whose sidecar is missing or damaged. Sidecars also come with imported maps, so only the
 * known keys count, and only paths into the map's own account or the guest's.
 */
export async function readMapSidecar(mapPath: string): Promise<Partial<MapSidecar>> {
  const path = sidecarPath(mapPath)
  if (!(await FileTools.fileIsExist(path))) return {}
  try {
    return knownKeys(JSON.parse(await FileTools.readFile(path)), mapPath)
  } catch (error) {
    console.warn(`${path} can't be read: ${error}`)
    return {}
  }
}

function knownKeys(read: unknown, mapPath: string): Partial<MapSidecar> {
  if (typeof read !== 'object' || read === null) return {}
  const { Datasources, Resources, Template, filterLayers } = read as Record<keyof MapSidecar, unknown>
  const isAllowed = (path: unknown): path is string => typeof path === 'string' && isOwnPath(path, mapPath)
  return {
    ...(Array.isArray(Datasources) && { Datasources: Datasources.filter((each) => isAllowed(each?.Server)) }),
    ...(isAllowed(Resources) && { Resources }),
    ...(isAllowed(Template) && { Template }),
    ...(Array.isArray(filterLayers) && {
      filterLayers: filterLayers.filter((name) => typeof name === 'string'),
    }),
  }
}

function isOwnPath(relative: string, mapPath: string): boolean {
  if (relative === '') return true
  const [account] = mapPath.slice(ConstPath.UserPath.length).split('/')
  try {
    const path = resolvePath(ConstPath.UserPath2, relative)
    return [`${ConstPath.UserPath}${account}`, ConstPath.CustomerPath.slice(0, -1)].some((folder) =>
      isInside(path, folder),
    )
  } catch {
    return false
  }
}
