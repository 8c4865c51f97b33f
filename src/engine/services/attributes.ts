import { files as deviceFiles, type FileService } from '@/platform/files/files'
import type { FieldKind } from '../codes/FieldType'
import { StatisticMode } from '../codes/StatisticMode'
import { DataError } from '../data/DataError'
import type { DatasetRef, Field, RecordPage, RecordQuery, Statistic, Value } from '../data/types'
import { findLayer } from '../document/layerTree'
import type { VectorLayer } from '../document/types'
import { fieldNameNow } from '../edit/fieldNames'
import { selectionOf } from '../selection'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import { removeField } from '../workspace/changeField'
import { type FieldUse, scenesBuiltBy, usesOfField } from '../workspace/usesOfData'
import { type FieldEntry, fieldEntry } from './ODatasource'

export interface AttributeCell {
  name: string
  value: string | number | boolean | null
  fieldInfo: FieldEntry
}
export interface AttributePage {
  /** The object's `OvID` comes first in each row. */
  data: AttributeCell[][]
  /** The fields, when there are no rows that would show them. */
  head: FieldEntry[]
  total: number
  currentPage: number
  startIndex: number
}

/** A new field as its form describes it. */
export interface NewField {
  name: string
  caption?: string
  type: FieldKind
  maxLength?: number | string
  required?: boolean
  defaultValue?: Value
}

/** Nobody shows so many rows: who asks for more wants the total alone. */
const countOnly = 1e9

const statistics: Record<number, Statistic> = {
  [StatisticMode.MAX]: 'max',
  [StatisticMode.MIN]: 'min',
  [StatisticMode.AVERAGE]: 'average',
  [StatisticMode.SUM]: 'sum',
  [StatisticMode.STDDEVIATION]: 'deviation',
  [StatisticMode.VARIANCE]: 'variance',
}

/** The operations of the map service on the attributes of its layers. */
export function createAttributeOperations(session: Session, files: FileService = deviceFiles) {
  const { data } = session

  const layerOf = (layerPath: string): VectorLayer => {
    if (!session.document) throw new DataError('NotFound', 'No map is open')
    const { layer } = findLayer(session.document, layerPath)
    if (layer.kind !== 'vector') throw new DataError('WrongKind', `"${layerPath}" has no attributes`)
    return layer
  }
  const datasetOf = async (layerPath: string): Promise<DatasetRef> => {
    const { alias, dataset } = layerOf(layerPath)
    return openedDataset(session, alias, dataset)
  }

  const page = async (layerPath: string, query: RecordQuery) =>
    attributePage(await data.records(await datasetOf(layerPath), query))
  /** Of the objects that the layer shows, which may be a part of its dataset. */
  const pageOfShown = (layerPath: string, query: RecordQuery) =>
    page(layerPath, { ...query, within: layerOf(layerPath).filter })

  const idsOf = async (ref: DatasetRef, filter: string): Promise<number[]> => {
    const ids: number[] = []
    for (let page = 0; ; page++) {
      const { rows, total } = await data.records(ref, { page, size: 10_000, filter })
      for (const [id] of rows) ids.push(Number(id))
      if (ids.length >= total || rows.length === 0) return ids
    }
  }
  const lastId = async (ref: DatasetRef): Promise<number[]> => {
    const { rows } = await data.records(ref, { page: 0, size: 1, filter: 'OvID DESC' })
    return rows.map(([id]) => Number(id))
  }

  /** False stands for a request that the data refuse; a failure of another kind reaches the caller. */
  const accepted = async (refusals: string[], work: () => Promise<void>): Promise<boolean> => {
    try {
      await work()
      return true
    } catch (error) {
      if (error instanceof Error && refusals.includes(error.name)) return false
      throw error
    }
  }

  return {
    /** `filter` is a condition ("OvID=5") or a sort clause ("POP DESC"); `pageWith` asks for the page with an object. */
    async getLayerAttribute(
      layerPath: string,
      currentPage: number,
      size: number,
      { filter, groupBy, pageWith }: { filter?: string; groupBy?: string; pageWith?: number } = {},
    ): Promise<AttributePage> {
      const wanted = groupBy && size >= countOnly ? 0 : size
      return pageOfShown(layerPath, { page: currentPage, size: wanted, filter, groupBy, pageWith })
    },

    async searchLayerAttribute(
      layerPath: string,
      { key }: { key: string },
      currentPage: number,
      size: number,
    ): Promise<AttributePage> {
      return pageOfShown(layerPath, { page: currentPage, size, search: key })
    },

    getSelectionAttributeByLayer(
      layerPath: string,
      currentPage: number,
      size: number,
    ): Promise<AttributePage> {
      const ids = [...selectionOf(session).ids(layerPath)]
      return page(layerPath, { page: currentPage, size, ids })
    },

    searchSelectionAttribute(
      layerPath: string,
      text: string,
      currentPage: number,
      size: number,
    ): Promise<AttributePage> {
      const ids = [...selectionOf(session).ids(layerPath)]
      return page(layerPath, { page: currentPage, size, ids, search: text })
    },

    /** Without a filter the values go to the object that was stored last. False: a value doesn't fit its field. */
    async setLayerFieldInfo(
      layerPath: string,
      fieldInfo: { name: string; value: Value }[],
      params?: { filter?: string } | null,
    ): Promise<boolean> {
      const ref = await datasetOf(layerPath)
      const filter = params?.filter
      const ids = filter ? await idsOf(ref, filter) : await lastId(ref)
      if (ids.length === 0) return false
      const fields = (await data.fields(ref)).map(({ name }) => name)
      const values = Object.fromEntries(
        fieldInfo.map(({ name, value }) => [fieldNameNow(session, ref, name, fields), value]),
      )
      const written = await accepted(['BadValue'], () => data.setValues(ref, ids, values))
      if (written) session.dataChanged(ref.path, ref.dataset)
      return written
    },

    async addAttributeFieldInfo(layerPath: string, _ofSelection: boolean, field: NewField): Promise<boolean> {
      const ref = await datasetOf(layerPath)
      const added = await accepted(['BadName', 'Exists', 'BadValue'], () =>
        data.addField(ref, newField(field)),
      )
      if (added) session.dataChanged(ref.path, ref.dataset)
      return added
    },

    async removeRecordsetFieldInfo(layerPath: string, _ofSelection: boolean, name: string): Promise<boolean> {
      const ref = await datasetOf(layerPath)
      return accepted(['BadName', 'NotFound'], () => removeField(session, files, ref, name))
    },

    /** What the maps of the account would miss without a field of the layer's dataset. */
    getFieldUses: async (layerPath: string, name: string): Promise<FieldUse[]> =>
      usesOfField(session, files, await datasetOf(layerPath), name),
    /** The scenes whose houses would lose their heights or roofs with it. */
    getScenesOfField: async (layerPath: string, name: string): Promise<string[]> =>
      scenesBuiltBy(files, session.account, await datasetOf(layerPath), name),

    async statistic(layerPath: string, _ofSelection: boolean, field: string, mode: number): Promise<number> {
      const kind = statistics[mode]
      if (!kind) throw new DataError('WrongKind', `There is no statistic ${mode}`)
      return data.statistic(await datasetOf(layerPath), field, kind, layerOf(layerPath).filter)
    },
  }
}

/** As the interface describes one that is to be made. */
export function newField({ name, caption, type, maxLength, required, defaultValue }: NewField): Field {
  return {
    name,
    caption: caption || name,
    type,
    length: Number(maxLength) || 0,
    required: required === true,
    defaultValue: defaultValue ?? null,
    system: false,
  }
}

function attributePage({ fields, rows, total, page, start }: RecordPage): AttributePage {
  const head = fields.map(fieldEntry)
  const data = rows.map((row) =>
    row.map((value, column) => ({
      name: head[column]!.name,
      value: shownValue(value),
      fieldInfo: head[column]!,
    })),
  )
  return { data, head: data.length > 0 ? [] : head, total, currentPage: page, startIndex: start }
}

/** Cells are copied as JSON text: long whole numbers travel as their digits, and bytes not at all. */
function shownValue(value: Value): AttributeCell['value'] {
  if (typeof value === 'bigint') return String(value)
  return value instanceof Uint8Array ? null : value
}
