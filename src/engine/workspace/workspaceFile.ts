/** A workspace: one file that holds maps and names the data files beside it. All four of its extensions hold this. */
import { readDocument, readVersioned, versioned, writeDocument } from '../document/documentXml'
import { list, optional, readRecord, type Shape, text, writeRecord } from '../document/shape'
import type { MapDocument } from '../document/types'
import { damaged, writeXml, type XmlElement } from '../document/xml'

/** Endings of the files for points, lines and fills that make up a symbol library. */
export const symbolEndings = ['sym', 'lsl', 'bru']

export interface PackedMap {
  document: MapDocument
  /** Paths from the workspace's folder on: the collection template, and the map's symbol libraries without ending. */
  template?: string
  symbols?: string
  /** The folder of its animations. */
  animations?: string
}

export interface Workspace {
  maps: readonly PackedMap[]
  /** Names of the scenes that lie beside the file. */
  scenes: readonly string[]
}

export function workspaceToXml(workspace: Workspace, folder: string): string {
  return writeXml(versioned(writeRecord(workspace, workspaceShape(folder), 'workspace')))
}

export function workspaceFromXml(text: string, folder: string): Workspace {
  return readRecord(readVersioned(text, 'workspace'), workspaceShape(folder))
}

function workspaceShape(folder: string): Shape<Workspace> {
  const parts = { template: optional(text), symbols: optional(text), animations: optional(text) }
  const write = ({ document, ...others }: PackedMap): XmlElement => {
    const element = writeRecord(others, parts, 'entry')
    return { ...element, children: [writeDocument(document, folder)] }
  }
  const read = (element: XmlElement): PackedMap => {
    if (element.children.length !== 1) throw damaged('a workspace entry holds no single map')
    const others = readRecord<Omit<PackedMap, 'document'>>({ ...element, children: [] }, parts)
    return { ...others, document: readDocument(element.children[0], folder) }
  }
  return { maps: list(write, read), scenes: list(writeName, readName) }
}

const nameShape = { name: text }
const writeName = (name: string) => writeRecord({ name }, nameShape, 'scene')
const readName = (element: XmlElement) => readRecord<{ name: string }>(element, nameShape).name
