/*
 * Opens the media editor for the object of a row, and writes a changed media name back through the
 * table.
 */
import { type LayerRecord, OMediaCollector } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { tellFailure } from '@/utils/whyFailed'
import { type AttributeRows, idOf, type Row } from '../table/AttributeRows'
import { writeEdit } from './writeEdit'

/** Opens the photos and videos of an object. A new name for them is written like any other edit. */
export async function openMedia(
  rows: AttributeRows,
  { name, path = '', isVisible }: Partial<LayerRecord>,
  row: Row,
): Promise<void> {
  const info = await OMediaCollector.getMediaInfo(name, Number(idOf(row))).catch((error) => {
    tellFailure(words().Prompt.EDIT_FAILED, error)
  })
  // The catch has told the failure already and leaves undefined, so no editor opens.
  if (!info) return
  NavigationService.navigate('MediaEdit', {
    info: { ...info, addToMap: isVisible },
    // Nothing is written when the name is unchanged, is no text, or the row has no MediaName
    // column.
    cb(changes) {
      const value = changes.find((change) => change.name === 'mediaName')?.value
      const cell = row.find((each) => each.name === 'MediaName')
      if (typeof value === 'string' && cell && cell.value !== value)
        void writeEdit(rows, path, { row, cell, value })
    },
  })
}
