/*
 * Fills the rows of a table from the settings at the same places and keeps them as state, in which
 * `show` can later replace a single value.
 */
import { useMemo } from 'react'
import { useReadList } from '@/components/useRead'
import type { SettingRow } from '@/store/settingMenus'
import type { Setting, SettingsList } from './Setting'

/** Reads the values of a page once, one after another, and shows all at the same time. */
export function useSettings(table: () => SettingRow[], settings: readonly Setting[]): SettingsList {
  const [rows, , setRows] = useReadList(() => readAll(table(), settings), [table, settings])
  return useMemo(
    () => ({
      rows,
      // The changed row is a copy in a new array, so React notices it; before the first reading
      // there are no rows and nothing happens.
      show: (index, value) =>
        setRows((now) => now?.map((row, place) => (place === index ? { ...row, value } : row))),
    }),
    [rows],
  )
}

async function readAll(rows: SettingRow[], settings: readonly Setting[]): Promise<SettingRow[]> {
  for (const [index, row] of rows.entries()) {
    // A row without a setting or a `read` keeps the value it came with.
    const { read } = settings[index] ?? {}
    if (read) row.value = (await read()) as SettingRow['value']
  }
  return rows
}
