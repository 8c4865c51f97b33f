import type { FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { lastName, parentFolder, resolvePath } from '@/platform/files/path'
import { readableName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { EngineType } from '../codes/EngineType'
import { allLayers } from '../document/layerTree'
import { renameAliases } from '../document/renameAliases'
import type { DatasourceLink, MapDocument } from '../document/types'
import { type MediaNames, takeMedia } from '../media/takeMedia'
import { withLayers } from '../plot/animation/animationFile'
import { isNetwork } from '../roads/networkFiles'
import { copyDatasource } from './copyDatasource'
import { belowUsers, savedMapTexts } from './savedMap'
import { type PackedMap, symbolEndings, workspaceFromXml } from './workspaceFile'

/**
 * Takes the maps of a workspace file, with their data, into an account. What clashes with a name there gets another
 * one, and everything that refers to it follows: `followMedia` has the objects of a datasource name their photos and
 * films as these are called there. Of the account's own marks, which come back with a map, no copy is made where they
 * are `still` as they were. Answers the names that the maps have now. A failure leaves the account as it was.
 */
export async function importPackage(
  files: FileService,
  file: string,
  account: string,
  wanted?: string,
  followMedia: (datasource: string, names: MediaNames) => Promise<void> = async () => {},
  still: (came: string, present: string) => Promise<boolean> = async () => false,
): Promise<string[]> {
  const folder = parentFolder(file)
  const { maps } = workspaceFromXml(await files.readText(file), folder)
  const side = `${unfinishedFolder}/import-${crypto.randomUUID()}`
  const stems = async (...folders: string[]) => {
    const all = await Promise.all(folders.map((each) => namesIn(files, `${account}/Data/${each}`)))
    // A road network lies beside its datasource, and knows it by the name that both have.
    return new Set(all.flat().flatMap((name) => (isNetwork(name) ? [] : stem(name))))
  }
  // An alias names its file, and the file of the user's own marks lies in a folder of its own.
  const aliases = await stems('Datasource', 'Label')
  // The account's own marks get this one, if nobody has begun them yet.
  const marks = `Label_${lastName(account)}#`
  const ownMarks = `${account}/Data/Label/${marks}.pqb`
  aliases.add(marks)
  const names = await stems('Map', 'Symbol', 'Animation')
  const templates = await stems('Template')
  const sources = new Map<string, string>()
  /** Of the data in the package, those that are the account's own marks as they still are. */
  const ownAgain = new Set<string>()

  const take = (name: string, taken: Set<string>) => {
    const free = freeName(name, taken)
    taken.add(free)
    return free
  }
  /** Answers the alias that the data have here. */
  const copyData = async (link: DatasourceLink): Promise<string> => {
    const key = `${link.server}\n${link.alias}`
    const known = sources.get(key)
    if (known) return known
    const isOwn =
      ownAgain.has(key) ||
      (link.alias === marks && (await files.exists(ownMarks)) && (await still(link.server, ownMarks)))
    if (isOwn) {
      ownAgain.add(key)
      return marks
    }
    const alias = take(readableName(link.alias), aliases)
    const target = `${side}/Data/Datasource/${alias}.pqb`
    await copyDatasource(files, link.server, target)
    sources.set(key, alias)
    return alias
  }
  const importMap = async ({ document, template, symbols, animations }: PackedMap): Promise<string> => {
    const renames = new Map<string, string>()
    for (const link of document.datasources)
      if (link.engineType === EngineType.PQB) renames.set(link.alias, await copyData(link))
    const renamed = renameAliases(document, renames)
    const name = take(readableName(wanted?.trim() || document.name || stem(lastName(file))), names)
    const datasources = renamed.datasources.map((link) =>
      link.engineType === EngineType.PQB
        ? {
            ...link,
            server: link.alias === marks ? ownMarks : `${account}/Data/Datasource/${link.alias}.pqb`,
          }
        : link,
    )
    for (const ending of symbolEndings) {
      const library = symbols && resolvePath(folder, `${symbols}.${ending}`)
      if (library && (await files.exists(library)))
        await files.copy(library, `${side}/Data/Symbol/${name}.${ending}`)
    }
    if (animations) {
      const target = `${side}/Data/Animation/${name}`
      await copyAnimations(files, resolvePath(folder, animations), target, layerNames(document, renamed))
    }
    let Template = ''
    if (template) {
      const target = `Data/Template/${take(stem(lastName(template)), templates)}.xml`
      await files.copy(resolvePath(folder, template), `${side}/${target}`)
      Template = belowUsers(`${account}/${target}`)
    }
    const texts = savedMapTexts({ ...renamed, name, datasources }, account, {
      Template,
      ...(Template && { OwnTemplate: true }),
    })
    for (const [each, text] of Object.entries(texts)) await files.write(`${side}/Data/Map/${each}`, text)
    return name
  }

  try {
    const imported: string[] = []
    for (const map of maps) imported.push(await importMap(map))
    const media = await takeMedia(files, folder, account, side)
    const isOneRenamed = [...media].some(([name, own]) => name !== own)
    for (const alias of isOneRenamed ? sources.values() : [])
      await followMedia(`${side}/Data/Datasource/${alias}.pqb`, media)
    if (imported.length) await files.move(`${side}/Data`, `${account}/Data`)
    return imported
  } finally {
    await files.remove(side).catch(() => {})
  }
}

/** By its name in one map, what each layer is called in the other. */
function layerNames(from: MapDocument, to: MapDocument): Map<string, string> {
  const others = allLayers(to.layers)
  return new Map(allLayers(from.layers).map(({ layer }, place) => [layer.name, others[place].layer.name]))
}

async function copyAnimations(
  files: FileService,
  from: string,
  to: string,
  layers: ReadonlyMap<string, string>,
): Promise<void> {
  for (const { path, isDirectory } of await files.listDeep(from))
    if (!isDirectory)
      await files.write(to + path.slice(from.length), withLayers(await files.readText(path), layers))
}

async function namesIn(files: FileService, folder: string): Promise<string[]> {
  return (await files.exists(folder)) ? (await files.list(folder)).map(({ name }) => name) : []
}

function stem(name: string): string {
  return name.replace(/\.[^.]*$/, '')
}
