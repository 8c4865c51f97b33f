import { getSymbolPlots, setCurrentPlotInfo, setCurrentPlotList, store } from '@/store'
import type { TemplateFeatureNode } from '@/store/templateTree'

type Nodes = readonly TemplateFeatureNode[]

/** The groups among these, without their symbols. */
export const groupsOf = (nodes: Nodes = []): TemplateFeatureNode[] =>
  nodes.filter(({ feature }) => feature?.length).map((node) => ({ ...node, feature: groupsOf(node.feature) }))

function find(nodes: Nodes = [], wanted: TemplateFeatureNode): TemplateFeatureNode | undefined {
  for (const node of nodes) {
    const found = node.$ === wanted.$ ? node : find(node.feature, wanted)
    if (found) return found
  }
  return undefined
}

/** Lists the symbols in a group and below it. `nodes` are those of the whole library. */
export async function choosePlots(nodes: Nodes | undefined, group: TemplateFeatureNode): Promise<void> {
  await store.dispatch(setCurrentPlotList(find(nodes, group) ?? group))
  await store.dispatch(setCurrentPlotInfo({ $: group.$ }))
}

/** Loads the plot library of a folder in place of the last one, and lists its first group. Rejects when all is as before. */
export async function loadPlots(path: string): Promise<void> {
  await store.dispatch(getSymbolPlots({ path, isFirst: false }))
  const { template } = store.getState().template
  if (template.path !== path) throw new Error(`The plot library at ${path} can't be loaded`)
  const [first] = groupsOf(template.symbols)
  if (first) await choosePlots(template.symbols, first)
}
