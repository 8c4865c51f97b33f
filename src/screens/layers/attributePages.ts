import { type AttributeCell, type FieldEntry, OMap } from '@/bridge/EngineBridge'

export interface TableColumn {
  /** The caption. */
  value: string
  isSystemField: boolean
  fieldInfo: FieldEntry
}

export interface TableCell extends AttributeCell {
  selected?: boolean
  /** The edit that has this value and isn't written yet. */
  edit?: object
}

/** What an attribute table shows. */
export interface TableContent {
  head: TableColumn[]
  data: TableCell[][]
}

/** Where a page goes: before the rows that the table has, in their place, or after them. */
export type MergeMode = 'refresh' | 'reset' | 'loadMore'

interface EnginePage {
  data?: TableCell[][]
  head?: FieldEntry[]
  total: number
  currentPage: number
  startIndex: number
}

export interface TablePage {
  /** The table with the page in it. */
  attributes: TableContent
  /** Rows in all. */
  total: number
  currentPage: number
  startIndex: number
  /** Rows of this page. */
  resLength: number
}

/** The table with one more page. `page` is the one that was asked for. */
export function withPage(
  table: Partial<TableContent>,
  { data = [], head = [], total, currentPage, startIndex }: EnginePage,
  page: number,
  mode: MergeMode,
): TablePage {
  const rows = { refresh: [data, table.data], reset: [data], loadMore: [table.data, data] }[mode]
  const columns = columnsOf(data[0]?.map(({ fieldInfo }) => fieldInfo) ?? head)
  return {
    attributes: {
      head: columns.length > 0 || page === 0 ? columns : (table.head ?? []),
      data: rows.flatMap((part) => part ?? []),
    },
    total,
    currentPage,
    startIndex,
    resLength: data.length,
  }
}

/** The object's id comes first. */
function columnsOf(fields: FieldEntry[]): TableColumn[] {
  const isId = ({ caption }: FieldEntry) => caption.toLowerCase() === 'ovid'
  return [...fields.filter(isId), ...fields.filter((field) => !isId(field))].map((fieldInfo) => ({
    value: fieldInfo.caption,
    isSystemField: fieldInfo.isSystemField,
    fieldInfo,
  }))
}

type Table = Partial<TableContent>

/** Each loads one page of a layer's attributes and answers the table with it. */
export const attributePages = {
  getLayerAttribute: async (
    table: Table,
    layerPath: string,
    page: number,
    size: number,
    params: { filter?: string; groupBy?: string } = {},
    mode: MergeMode = 'loadMore',
  ) => withPage(table, await OMap.getLayerAttribute(layerPath, page, size, params), page, mode),

  searchLayerAttribute: async (
    table: Table,
    layerPath: string,
    params: { key?: string } = {},
    page: number,
    size: number,
    mode: MergeMode = 'loadMore',
  ) => {
    const found = await OMap.searchLayerAttribute(layerPath, { key: '', ...params }, page, size)
    return withPage(table, found, page, mode)
  },

  searchSelectionAttribute: async (
    table: Table,
    layerPath: string,
    text = '',
    page: number,
    size: number,
    mode: MergeMode = 'loadMore',
  ) => withPage(table, await OMap.searchSelectionAttribute(layerPath, text, page, size), page, mode),

  getSelectionAttributeByLayer: async (
    table: Table,
    layerPath: string,
    page: number,
    size: number,
    mode: MergeMode = 'loadMore',
  ) => withPage(table, await OMap.getSelectionAttributeByLayer(layerPath, page, size), page, mode),
}
