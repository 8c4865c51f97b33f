/*
 * Shows a dataset as a table whose rows are loaded by an AttributeRows store. The page subscribes
 * to that store, starts the first load once it is mounted, and hands both the store and its
 * present state to LayerAttributeTable. An edited cell comes back through change, which writes to
 * the dataset first and then patches the store, so the table is redrawn from the store.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import type { Dataset, DatasetVector } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, EmptyView } from '@/components'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { tellFault } from '@/screens/layers/attributes/tellFault'
import { AttributeRows, idOf } from '@/screens/layers/table/AttributeRows'
import { type CellEdit, LayerAttributeTable } from '@/screens/layers/table/LayerAttributeTable'
import { datasetRows } from './datasetRows'
import { writeObject } from './writeObject'

/** The attributes of all objects of a dataset, whether a map shows it or not. */
export function DatasetTable({ dataset }: { dataset?: Dataset | DatasetVector }) {
  const { Workspace_Pages, Application } = words()
  // The initialiser runs once for each mount, so another dataset needs a new mount;
  // LayerAttributeObj ensures that with its key.
  const [rows] = useState(() => new AttributeRows(datasetRows(dataset), tellFault))
  const state = useSyncExternalStore(rows.subscribe, rows.getState)
  const frame = useRef<ContainerHandle>(null)
  const [name = ''] = useRead(async () => dataset?.getName(), [dataset])
  // The void keeps the promise from being returned, since React takes an effect's result for its
  // cleanup function.
  useEffect(() => void whileLoading(frame, () => rows.open()), [rows])

  async function change({ row, cell, value }: CellEdit) {
    // state.rows begins at place state.start of the dataset: with start 40, the row at 2 is the
    // object at 42.
    const index = state.start + state.rows.indexOf(row)
    const id = Number(idOf(row))
    if (await writeObject({ dataset, index }, id, { [cell.name]: value }))
      rows.patch([{ ovID: id, name: cell.name, value }])
  }
  return (
    <Container
      ref={frame}
      headerProps={{ title: Workspace_Pages.ATTRIBUTE_TABLE, subTitle: name }}
      showFullInMap
    >
      {state.isLoaded && state.total === 0 && <EmptyView title={Application.NO_DATA} />}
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
