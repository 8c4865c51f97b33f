/*
 * Turns a tree of template nodes into an XML file and back. Writing goes from the nodes through
 * `obj2Xml` to a plain document object, which `writeXML2` serialises and saves; reading parses the
 * text and maps its features to nodes again. `featureOf` and `nodeOf` are the two opposite
 * mappings, so an attribute added to one has to be added to the other or it is lost on the way.
 */
import { featuresOf, parseTemplate, type TemplateFeatureNode } from '@/store/templateTree'
import { FileTools } from '@/utils/FileTools'
import { type FieldRecord, presetOf, type TemplateNode, typeName } from './TemplateNode'

const xmlns = 'urn:quorvi:collection-template'

/** A template file as a tree: attributes in `$`, elements in lists by name. */
export interface TemplateDocument {
  featureSymbol: {
    $: { xmlns: string }
    template: [{ $: { name: string }; feature: TemplateFeatureNode[] }]
  }
}

export interface WrittenTemplate {
  result: boolean
  xmlObj: TemplateDocument
  xml: string
}

/** Reads and writes collection templates. */
export const XMLUtil = {
  /** False: there is no such file. What isn't a template is read without calling back. */
  async readXML(path: string, callback?: (nodes: TemplateNode[]) => void): Promise<boolean> {
    let text: string
    try {
      text = await FileTools.readFile(path)
    } catch {
      return false
    }
    // A failed parse and a template without features both end as an empty list, so neither reaches
    // the callback and the result is still true.
    const nodes = await parseTemplate(text)
      .then((file) => featuresOf(file).map(nodeOf))
      .catch(() => [])
    if (nodes.length > 0) callback?.(nodes)
    return true
  },

  /** Writes a template that is called like its file. */
  async writeXML(path: string, nodes: readonly TemplateNode[]): Promise<WrittenTemplate | false> {
    // The path needs an extension after its last slash: "/Template/Trees.xml" gives "Trees".
    const name = path.slice(path.lastIndexOf('/') + 1, path.lastIndexOf('.'))
    try {
      // The `await` keeps a rejection inside this `try`; a bare `return` would hand it to the
      // caller.
      return await XMLUtil.writeXML2(path, XMLUtil.obj2Xml(name, nodes))
    } catch (error) {
      console.warn(`The template ${name} can't be written: ${error}`)
      return false
    }
  },
  async writeXML2(path: string, xmlObj: TemplateDocument): Promise<WrittenTemplate | false> {
    if (!path) return false
    const { XMLBuilder } = await import('fast-xml-parser')
    // The group name has to be `$`, as in `TemplateDocument`. Boolean suppression is off so that
    // an attribute with the text "true" keeps its value.
    const builder = new XMLBuilder({
      ignoreAttributes: false,
      attributeNamePrefix: '',
      attributesGroupName: '$',
      suppressEmptyNode: true,
      suppressBooleanAttributes: false,
      format: true,
    })
    const xml = `<?xml version="1.0" encoding="UTF-8"?>\n${builder.build(xmlObj)}`
    // A write that reports failure comes back as false instead of an object.
    return (await FileTools.writeFile(path, xml)) && { result: true, xmlObj, xml }
  },

  obj2Xml: (name: string, nodes: readonly TemplateNode[]): TemplateDocument => ({
    featureSymbol: { $: { xmlns }, template: [{ $: { name }, feature: nodes.map(featureOf) }] },
  }),
}

/**
 * Descends through `childGroups`, and writes one `fields` element for each node, even for an empty
 * list.
 */
function featureOf(node: TemplateNode): TemplateFeatureNode {
  const { code, name, type, datasourceAlias, datasetName, fields, childGroups = [] } = node
  return {
    $: { code, name, type: typeName(type), datasourceAlias, datasetName },
    fields: [{ field: fields.map(fieldOf) }],
    feature: childGroups.map(featureOf),
  }
}

const fieldOf = (field: FieldRecord) => ({
  $: {
    name: field.name,
    caption: field.caption ?? '',
    value: presetOf(field),
    DataType: 'Default',
    KeyField: 'True',
  },
})

/**
 * Absent attributes become empty texts, and a node without children gets no `childGroups` key at
 * all.
 */
function nodeOf({ $, fields, feature = [] }: TemplateFeatureNode): TemplateNode {
  const { code = '', name = '', type = '', datasourceAlias = '', datasetName = '' } = $ ?? {}
  return {
    code,
    name,
    type,
    datasourceAlias,
    datasetName,
    // A group may have no list of fields. An element without anything in it is read as a text.
    fields: (fields?.[0]?.field ?? []).map((field) => ({ name: '', ...field.$ })),
    ...(feature.length > 0 && { childGroups: feature.map(nodeOf) }),
  }
}
