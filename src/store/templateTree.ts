/** Kinds of feature that users collect or plot, as a tree. Collection templates are XML files of this shape. */

export interface TemplateFeatureNode {
  /** The attributes: `code`, `name`, `type`, `datasetName` and others. */
  $: Record<string, string>
  feature?: TemplateFeatureNode[]
  fields?: { field?: TemplateField[] }[]
}

/** A template file describes a field by its attributes, a plot library names the symbol's picture. */
export interface TemplateField {
  $?: Record<string, string>
  name?: string
}

/** A node without its place in the tree. */
export interface FeatureKind {
  field: TemplateField[]
  /** The layer that takes such features. */
  layerPath?: string
  code?: string
  name?: string
  [attribute: string]: unknown
}

/** Elements are lists by name, except the root; their attributes are in `$`. */
export interface TemplateFile {
  featureSymbol?: { template?: { feature?: TemplateFeatureNode[] }[] }
}

export async function parseTemplate(text: string): Promise<TemplateFile> {
  const { XMLParser } = await import('fast-xml-parser')
  const parser = new XMLParser({
    ignoreAttributes: false,
    attributeNamePrefix: '',
    attributesGroupName: '$',
    parseTagValue: false,
    ignoreDeclaration: true,
    isArray: (name, _path, _isLeaf, isAttribute) => !isAttribute && name !== 'featureSymbol',
  })
  return parser.parse(text, true)
}

export function featuresOf(file: TemplateFile | undefined): TemplateFeatureNode[] {
  return file?.featureSymbol?.template?.[0]?.feature ?? []
}

/** The kinds of a group: its own, when it is one, and all below it, each before its children. */
export function kindsOf(node: TemplateFeatureNode | undefined): FeatureKind[] {
  if (!node) return []
  const { datasetName, type } = node.$ ?? {}
  const isKind = Boolean(datasetName) && type !== 'Unknown'
  return [...(isKind ? [kindOf(node)] : []), ...kindsBelow(node)]
}

function kindsBelow({ feature = [] }: TemplateFeatureNode): FeatureKind[] {
  return feature.flatMap((node) => [kindOf(node), ...kindsBelow(node)])
}

/** Only the kinds that have no others below them. */
export function leavesOf({ feature = [] }: TemplateFeatureNode): FeatureKind[] {
  return feature.flatMap((node) => (node.feature?.length ? leavesOf(node) : [kindOf(node)]))
}

function kindOf({ $, fields }: TemplateFeatureNode): FeatureKind {
  return { ...$, field: fields?.[0]?.field ?? [] }
}
