import { CursorType, type Dataset, type DatasetVector } from '@/bridge/EngineBridge'
import { type TableCell, withPage } from '@/screens/layers/attributePages'
import type { RowSource } from '@/screens/layers/table/AttributeRows'
import { vectorOf } from './datasources'
import { shownValue } from './writeObject'

/**
 * The objects of a dataset for its attribute table. Record sets don't say how many records they have: until the last one has
 * come, there is one more than is known.
 */
export function datasetRows(dataset?: Dataset | DatasetVector): RowSource {
  let total = 0
  return {
    async page(table, page, size, mode) {
      const vector = await vectorOf(dataset)
      const infos = await vector?.getFieldInfos()
      const records = await vector?.getRecordset(false, CursorType.DYNAMIC)
      if (!infos || !records) throw new Error('The dataset has no records')
      const fields = new Map(infos.map(({ fieldInfo }) => [fieldInfo.name, fieldInfo]))
      await records.moveFirst()
      for (let place = 0; place < page * size; place++) await records.moveNext()
      const data: TableCell[][] = []
      for (; data.length < size && (await records.isEOF()) === false; await records.moveNext())
        data.push(
          ((await records.getFieldInfo()) ?? []).map(({ name, value }) => ({
            ...{ name, value: shownValue(value) },
            fieldInfo: fields.get(name)!,
          })),
        )
      const known = page * size + data.length
      total = (await records.isEOF()) === false ? Math.max(total, known + 1) : known
      await records.dispose()
      return withPage(table, { data, total, currentPage: page, startIndex: page * size }, page, mode)
    },
  }
}
