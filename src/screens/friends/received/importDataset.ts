import { DatasetType, EngineType, OMap } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { wholeSecond } from '@/conversation'
import { files } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { extension } from '@/platform/files/path'
import { accountFolder } from '@/utils/accountFolder'
import { unpacked } from './unpacked'

export interface ImportedData {
  server: string
  alias: string
  dataset: string
}

/**
 * Takes the datasets of an archive into the datasource of that alias, each under a name that is free, and answers where the
 * first one lies now. Where there is no such datasource it is made; the user's own marks are nobody else's to fill.
 */
export const importDataset = (
  archive: string,
  wanted: string,
  userName: string,
): Promise<ImportedData | undefined> =>
  unpacked(archive, async (folder) => {
    const found = (await files.listDeep(folder)).filter(({ path }) => extension(path) === 'json')
    if (found.length === 0) return undefined
    const { server, alias } = await datasourceFor(wanted, userName)
    let first: ImportedData | undefined
    for (const { name, path } of found) {
      const { type, properties } = kindOfLines(await files.readText(path))
      const free = await OMap.getAvailableDatasetName(alias, name.replace(/\.[^.]*$/, ''))
      if (!free || !(await OMap.importDatasetFromGeoJson(alias, free, path, type, properties))) continue
      await OMap.takeMedia(folder, { server, datasetName: free })
      first ??= { server, alias, dataset: free }
    }
    return first
  })

async function datasourceFor(
  wanted: string,
  userName: string,
): Promise<Pick<ImportedData, 'server' | 'alias'>> {
  const marks = `Label_${userName}#`
  const known = await OMap.getDatasources()
  const named = known.find(({ alias, engineType }) => alias === wanted && engineType === EngineType.PQB)
  const linked = wanted === marks ? undefined : named
  if (linked && (await files.exists(linked.server))) return linked
  // A layer may have come before its data. The map looks for them where it says.
  const alias = linked?.alias ?? freeName(wanted || 'import', [marks, ...known.map((each) => each.alias)])
  const server = linked?.server ?? (await newFile(userName))
  await OMap.createDatasource({ server, engineType: EngineType.PQB, alias })
  await OMap.openDatasource2({ server, engineType: EngineType.PQB, alias })
  return { server, alias }
}

async function newFile(userName: string): Promise<string> {
  const folder = accountFolder(userName) + ConstPath.RelativePath.Datasource
  const taken = (await files.list(folder)).map(({ name }) => name)
  return folder + freeName(`import_${wholeSecond()}.pqb`, taken)
}

type DatasetKind = (typeof DatasetType)[keyof typeof DatasetType]

/** Multi-part shapes aren't among them. */
const kinds: Record<string, DatasetKind> = {
  Point: DatasetType.POINT,
  LineString: DatasetType.LINE,
  Polygon: DatasetType.REGION,
}

interface Feature {
  geometry?: { type?: string } | null
  properties?: object
}

/** What lines of GeoJSON hold: one plain kind of shapes, else a drawing. The first line that is no feature ends them. */
export function kindOfLines(text: string): { type: DatasetKind; properties: object } {
  const found = new Set<string>()
  let properties: object | undefined
  for (const line of text.split('\n')) {
    if (line.trim() === '') continue
    const feature = featureOf(line)
    if (!feature) break
    // An object without a shape says nothing of the others.
    const type = feature.geometry?.type ?? ''
    if (Object.hasOwn(kinds, type)) found.add(type)
    properties ??= feature.properties
  }
  const [only = ''] = found
  return { type: found.size === 1 ? kinds[only]! : DatasetType.CAD, properties: properties ?? {} }
}

function featureOf(line: string): Feature | undefined {
  try {
    return JSON.parse(line)
  } catch {
    return undefined
  }
}
