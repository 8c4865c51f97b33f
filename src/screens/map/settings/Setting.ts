import type { SettingRow } from '@/store/settingMenus'

/** The rows of an open settings page. */
export interface SettingsList {
  /** None until everything has been read. */
  rows: readonly SettingRow[] | undefined
  /** Gives a row another value to show. */
  show(index: number, value: SettingRow['value']): void
}

/** What stands behind one row. */
export interface Setting {
  /** What the row shows when the page opens. */
  read?(): unknown
  /** The switch was tapped. It moves once this is done. */
  turn?(on: boolean, list: SettingsList): unknown
  press?(list: SettingsList, title: string): unknown
  /** What stands before each field in which the value is typed. */
  fields?: readonly string[]
  /** Takes what was typed, and answers what the row shows from now on; nothing when it was refused. */
  enter?(texts: readonly string[], list: SettingsList, index: number): Promise<string | undefined>
}
