import { FileTools } from '@/utils/FileTools'
import type { TemplateFeatureNode } from './templateTree'

/** The folder of the libraries that come with the application. */
export const ownPlotFolder = 'PlotLibData'

const byName = (one: { name: string }, other: { name: string }) => (one.name < other.name ? -1 : 1)

const foldersIn = async (folder: string) =>
  (await FileTools.getPathList(folder)).filter(({ isDirectory }) => isDirectory)

/** The symbols of a plot library by the folders of their pictures. `ids` are the engine's, by library name. */
export async function plotSymbolTree(
  folder: string,
  ids: ReadonlyMap<string, number | string>,
): Promise<TemplateFeatureNode[]> {
  const libraries = (await foldersIn(`${folder}/SymbolIcon`)).sort(byName)
  const nodes = libraries.map(async ({ name, path }, place) => {
    const id = ids.get(name)
    if (id === undefined) return []
    return [{ $: { name, code: String(place + 1), type: name }, feature: await symbolsIn(path, String(id)) }]
  })
  return (await Promise.all(nodes)).flat()
}

async function symbolsIn(folder: string, code: string): Promise<TemplateFeatureNode[]> {
  const entries = (await FileTools.getPathList(folder)).sort(byName)
  const nodes = entries.map(async ({ name, path, isDirectory }): Promise<TemplateFeatureNode[]> => {
    const fields = [{ field: [{ name }] }]
    if (isDirectory)
      return [{ $: { name, code, type: 'directory', path }, feature: await symbolsIn(path, code), fields }]
    if (!name.endsWith('.png')) return []
    return [{ $: { name: name.slice(0, -'.png'.length), code, type: 'file', path }, fields }]
  })
  return (await Promise.all(nodes)).flat()
}

/** The plot libraries that lie beside one. */
export async function plotLibrariesBeside(
  folder: string,
): Promise<{ name: string; title: string; path: string }[]> {
  const folders = await foldersIn(folder.slice(0, folder.lastIndexOf('/')))
  return folders.map((entry) => ({ ...entry, title: entry.name }))
}
