import type { TemplateNode } from './TemplateNode'

/** Where a node stands in the tree: its index on each level, from the top. */
export type Place = readonly number[]

type Nodes = readonly TemplateNode[]

const emptyNode = (code: string, name: string): TemplateNode => ({
  code,
  name,
  type: '',
  datasourceAlias: '',
  datasetName: '',
  fields: [],
  childGroups: [],
})

/** What a template begins with. */
export const defaultTree = (): TemplateNode[] => [emptyNode('0100', 'NewFeature')]

const codesIn = (nodes: Nodes): string[] =>
  nodes.flatMap(({ code, childGroups = [] }) => [code, ...codesIn(childGroups)])

/** Numbered on from `from`, until no other node has the code: crews tell kinds by it. */
function freeNode(nodes: Nodes, from: number, codeOf: (n: number) => string, nameOf: (n: number) => string) {
  const taken = new Set(codesIn(nodes))
  let number = from
  while (taken.has(codeOf(number))) number++
  return emptyNode(codeOf(number), nameOf(number))
}

export function nodeAt(nodes: Nodes, [index = -1, ...below]: Place): TemplateNode | undefined {
  const node = nodes[index]
  return below.length === 0 ? node : node && nodeAt(node.childGroups ?? [], below)
}

/** The tree with other siblings around a place. */
function withSiblings(
  nodes: Nodes,
  [index = 0, ...below]: Place,
  change: (siblings: Nodes, index: number) => TemplateNode[],
): TemplateNode[] {
  if (below.length === 0) return change(nodes, index)
  return nodes.map((node, each) =>
    each === index ? { ...node, childGroups: withSiblings(node.childGroups ?? [], below, change) } : node,
  )
}

export const replaceNode = (nodes: Nodes, place: Place, node: TemplateNode): TemplateNode[] =>
  withSiblings(nodes, place, (siblings, index) => siblings.with(index, node))

export function addRoot(nodes: Nodes): TemplateNode[] {
  const codeOf = (n: number) => String(100 + n).padStart(4, '0')
  return [...nodes, freeNode(nodes, nodes.length, codeOf, (n) => `NewFeature${n}`)]
}

export function addChild(nodes: Nodes, place: Place): TemplateNode[] {
  const parent = nodeAt(nodes, place)
  if (!parent) return [...nodes]
  const { childGroups = [] } = parent
  const child = freeNode(
    nodes,
    childGroups.length,
    (n) => `0100_${n}`,
    (n) => `NewFeature_${n}`,
  )
  return replaceNode(nodes, place, { ...parent, childGroups: [...childGroups, child] })
}

/** Puts a node right after the one at that place. */
export function insertAfter(nodes: Nodes, place: Place): TemplateNode[] {
  const joint = place.length > 1 ? '_' : ''
  return withSiblings(nodes, place, (siblings, index) => {
    const code = siblings[index]?.code ?? ''
    const node = freeNode(
      nodes,
      siblings.length,
      (n) => `${code}${joint}${n}`,
      (n) => `NewFeature${joint}${n}`,
    )
    return siblings.toSpliced(index + 1, 0, node)
  })
}

/** A tree that loses its last node begins anew. */
export function removeNode(nodes: Nodes, place: Place): TemplateNode[] {
  const left = withSiblings(nodes, place, (siblings, index) => siblings.toSpliced(index, 1))
  return left.length > 0 ? left : defaultTree()
}
