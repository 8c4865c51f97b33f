/*
 * Writes one row through `writeMif` and compares the line of its table byte by byte. The moment
 * goes into the database as plain text, so that forms which other programs keep reach the writer
 * unchanged.
 */
import { expect, test } from 'vitest'
import { DatasetType } from '../../../codes/DatasetType'
import { FieldType } from '../../../codes/FieldType'
import { wgs84 } from '../../../geometry/crs'
import { createDataset } from '../../defineDataset'
import { plainField } from '../../plainField'
import { MemoryHandle } from '../../storage/MemoryHandle'
import { holdsOnlyDays } from '../onlyDays'
import { TextFile } from '../TextFile'
import { withDatasource } from '../withDatasource'
import { writeMif } from './writeMif'

test.each([
  ['2026-03-01T09:05:07.500Z', '20260301090507500', false],
  // As other programs keep them.
  ['1950-01-01T10:00:00+02:00', '19500101100000000', false],
  ['1890-02-03', '18900203000000000', true],
])('the moment %s goes out as %s', async (kept, written, isDay) => {
  const handle = new MemoryHandle()
  await withDatasource(
    new MemoryHandle(),
    (file) => {
      const fields = [plainField('SINCE', FieldType.DATETIME)]
      createDataset(file, { name: 'wells', type: DatasetType.POINT, crs: wgs84, fields })
      // The row gets no shape, yet its line in the table must still come.
      file.db.run('INSERT INTO wells (SINCE) VALUES (?)', [kept])
      const table = file.table('wells')
      expect(holdsOnlyDays(file, table, table.fields[0]!)).toBe(isDay)
      const parts = { mif: new TextFile(new MemoryHandle()), mid: new TextFile(handle) }
      // The kind of the column comes from this head, not from the field: "DateTime" has the digits
      // filled up with zeros to 17, so 1890-02-03 ends in nine of them. A zone is cut off without
      // moving the hour.
      writeMif(file, table, 'Columns 1\n  SINCE DateTime\nData\n\n', parts)
      parts.mid.close()
    },
    true,
  )
  const bytes = new Uint8Array(handle.getSize())
  handle.read(bytes, { at: 0 })
  expect(new TextDecoder().decode(bytes)).toBe(`${written}\n`)
})
