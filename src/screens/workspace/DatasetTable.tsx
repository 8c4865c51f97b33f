/*
 * Shows the records of a dataset as an editable table and reads them page by page. The row source
 * made by rowsOf feeds an AttributeRows store, the component subscribes to that store, and the
 * table draws its state. An edit goes the other way: it is written to the dataset first and then
 * patched into the store, so no page has to be read again.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { CursorType, type Dataset, type DatasetVector } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, EmptyView } from '@/components'
import { type TableCell, withPage } from '../layers/attributePages'
import { tellFault } from '../layers/attributes/tellFault'
import { AttributeRows, idOf, type RowSource } from '../layers/table/AttributeRows'
import { type CellEdit, LayerAttributeTable } from '../layers/table/LayerAttributeTable'
import { vectorOf } from './datasources'
import { texts } from './texts'
import { whileLoading } from './whileLoading'
import { shownValue, writeObject } from './writeObject'

/** The attributes of all objects of a dataset, whether a map shows it or not. */
export function DatasetTable({ dataset }: { dataset?: Dataset | DatasetVector }) {
  // The initializer runs once, so one store lasts as long as the component and the subscription
  // stays on the same object.
  const [rows] = useState(() => new AttributeRows(rowsOf(dataset), tellFault))
  const state = useSyncExternalStore(rows.subscribe, rows.getState)
  const [name, setName] = useState('')
  const frame = useRef<ContainerHandle>(null)
  useEffect(() => {
    void whileLoading(frame, async () => {
      setName((await dataset?.getName()) ?? '')
      await rows.open()
    })
  }, [dataset, rows])

  async function change({ row, cell, value }: CellEdit) {
    // The position in the whole dataset, not in the loaded part: with start 40, the third loaded
    // row has index 42.
    const index = state.start + state.rows.indexOf(row)
    const id = Number(idOf(row))
    // The store changes only after the write succeeded, so the table doesn't show a value that the
    // dataset refused.
    if (await writeObject({ dataset, index }, id, { [cell.name]: value }))
      rows.patch([{ ovID: id, name: cell.name, value }])
  }
  return (
    <Container ref={frame} headerProps={{ title: texts.table, subTitle: name }} showFullInMap>
      {state.isLoaded && state.total === 0 && <EmptyView title={texts.noData} />}
      {state.total > 0 && (
        <LayerAttributeTable
          aria-label={name}
          rows={rows}
          state={state}
          changeAction={(edit) => void change(edit)}
        />
      )}
    </Container>
  )
}

/** Record sets don't say how many records they have: until the last one has come, there is one more than is known. */
function rowsOf(dataset?: Dataset | DatasetVector): RowSource {
  // Kept between calls, so that going back to an earlier page doesn't shrink a total already
  // found.
  let total = 0
  return {
    async page(table, page, size, mode) {
      const vector = await vectorOf(dataset)
      const infos = await vector?.getFieldInfos()
      const records = await vector?.getRecordset(false, CursorType.DYNAMIC)
      if (!infos || !records) throw new Error('The dataset has no records')
      const fields = new Map(infos.map(({ fieldInfo }) => [fieldInfo.name, fieldInfo]))
      await records.moveFirst()
      // The record set is walked from its first record: page 2 with size 20 skips 40 records, so
      // later pages take longer to reach.
      for (let place = 0; place < page * size; place++) await records.moveNext()
      const data: TableCell[][] = []
      // Ends with a full page, or as soon as isEOF answers anything but false.
      for (; data.length < size && (await records.isEOF()) === false; await records.moveNext())
        data.push(
          ((await records.getFieldInfo()) ?? []).map(({ name, value }) => ({
            ...{ name, value: shownValue(value) },
            fieldInfo: fields.get(name)!,
          })),
        )
      const known = page * size + data.length
      // With size 20, a full page 1 makes 40 known records. If more follow, the total is at least
      // 41, which leaves room for a next page; at the end it is exactly 40.
      total = (await records.isEOF()) === false ? Math.max(total, known + 1) : known
      await records.dispose()
      return withPage(table, { data, total, currentPage: page, startIndex: page * size }, page, mode)
    },
  }
}
