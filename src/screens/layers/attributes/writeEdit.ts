import { words } from '@/language'
import { setLayerAttributes, store } from '@/store'
import { showOutcome, whyFailed } from '@/utils/whyFailed'
import { type AttributeRows, idOf } from '../table/AttributeRows'
import type { CellEdit } from '../table/LayerAttributeTable'

let writing: Promise<unknown> = Promise.resolve()

/** Resolves when every edit that was begun is written, or refused. Who reads before that finds old values. */
export const editsWritten = () => writing

/**
 * Writes an edited cell, so that it can be undone. The table shows the new value, pale until it can't be lost any more, or
 * the old one when it is refused.
 */
export function writeEdit(rows: AttributeRows, layerPath: string, edit: CellEdit): Promise<boolean> {
  const written = write(rows, layerPath, edit)
  writing = Promise.allSettled([writing, written])
  return written
}

async function write(
  rows: AttributeRows,
  layerPath: string,
  { row, cell, value }: CellEdit,
): Promise<boolean> {
  const ovID = idOf(row)
  const isSingle = rows.state.total === 1
  const field = row.findIndex(({ name }) => name === cell.name)
  const cellWith = (content: typeof value) => ({
    name: cell.name,
    value: content,
    index: isSingle ? field : rows.state.rows.findIndex((each) => idOf(each) === ovID),
    columnIndex: isSingle ? 1 : field + 1,
    ovID,
  })
  const [now, before] = [cellWith(value), cellWith(cell.value)]
  let isRefused = false
  let reason = ''
  const edit = {
    mapName: store.getState().map.currentMap.name ?? '',
    layerPath,
    fieldInfo: [now],
    prevData: [before],
    params: { filter: `OvID=${ovID}`, cursorType: 2 },
  }
  rows.patch([{ ...now, edit }])
  const isWritten = await store.dispatch(
    // Asked for a value that doesn't fit, the engine says no; where the device fails it says nothing.
    setLayerAttributes(
      [edit],
      (isDone) => {
        isRefused = !isDone
      },
      (error) => {
        reason = whyFailed(error)
      },
    ),
  )
  rows.patch([isWritten ? now : before], edit)
  if (!isWritten) {
    showOutcome(isRefused ? words().Application.VALUE_UNFIT : words().Prompt.SAVE_FAILED, reason)
  }
  return isWritten
}
