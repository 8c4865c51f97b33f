import { DatasetType } from '@/bridge/EngineBridge'

/** A field of a kind: its attributes in a template file, or the engine's description of a dataset's field. */
export interface FieldRecord {
  name: string
  caption?: string
  /** What new objects get. Without one, it is the field's own default. */
  value?: unknown
  defaultValue?: unknown
  [more: string]: unknown
}

/** One kind of object that a crew collects, with the kinds below it. */
export interface TemplateNode {
  code: string
  name: string
  /** "Point", "Line", "Region" or "CAD"; a dataset that was just picked gives its number. */
  type: string | number
  datasourceAlias: string
  datasetName: string
  fields: FieldRecord[]
  childGroups?: TemplateNode[]
}

const typeNames: Record<string | number, string> = {
  [DatasetType.POINT]: 'Point',
  [DatasetType.LINE]: 'Line',
  [DatasetType.REGION]: 'Region',
  [DatasetType.CAD]: 'CAD',
}

/** A type as template files spell it. */
export const typeName = (type: string | number = ''): string =>
  typeof type === 'number' ? (typeNames[type] ?? String(type)) : type

/** The text that stands in a field. */
export function presetOf({ value, defaultValue }: Pick<FieldRecord, 'value' | 'defaultValue'>): string {
  return String(value ?? defaultValue ?? '')
}
