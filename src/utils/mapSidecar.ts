import { ConstPath } from '@/constants/ConstPath'
import { isInside, parentFolder, resolvePath } from '@/platform/files/path'
import { accountFolder } from './accountFolder'
import { FileTools } from './FileTools'

/** What stands beside a saved map. Paths start below the folder of all accounts. */
export interface MapSidecar {
  Datasources: { Server: string; [more: string]: unknown }[]
  /** The map's symbol libraries, without their endings. */
  Resources: string
  /** The collection template in use. */
  Template: string
  /** That template is a copy which came with the map and belongs to it. */
  OwnTemplate: boolean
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

/** What stands beside each saved map of an account, by the file's path. A map that was half deleted is none any more. */
export async function mapSidecars(userName?: string): Promise<Map<string, Partial<MapSidecar>>> {
  const folder = accountFolder(userName) + ConstPath.RelativePath.Map
  const maps = await FileTools.getPathListByFilter(folder, { extension: 'xml', type: 'file' })
  // All at once: a device may have hundreds.
  return new Map(
    await Promise.all(maps.map(async ({ path }) => [sidecarPath(path), await readMapSidecar(path)] as const)),
  )
}

/** The file of the template that a map collects with. */
export const templateOf = ({ Template }: Partial<MapSidecar>): string | undefined =>
  Template && ConstPath.UserPath + Template

/** The same, if it belongs to the map. */
export function ownTemplate(map: Partial<MapSidecar>): string | undefined {
  const path = templateOf(map) ?? ''
  const isTemplate = `${parentFolder(path)}/`.endsWith(`/${ConstPath.RelativePath.Template}`)
  return map.OwnTemplate && isTemplate ? path : undefined
}

function knownKeys(read: unknown, mapPath: string): Partial<MapSidecar> {
  if (typeof read !== 'object' || read === null) return {}
  const { Datasources, Resources, Template, OwnTemplate, filterLayers } = read as Record<
    keyof MapSidecar,
    unknown
  >
  const isAllowed = (path: unknown): path is string => typeof path === 'string' && isOwnPath(path, mapPath)
  return {
    ...(Array.isArray(Datasources) && { Datasources: Datasources.filter((each) => isAllowed(each?.Server)) }),
    ...(isAllowed(Resources) && { Resources }),
    ...(isAllowed(Template) && { Template }),
    ...(OwnTemplate === true && { OwnTemplate }),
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
