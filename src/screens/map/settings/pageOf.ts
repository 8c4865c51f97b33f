import { words } from '@/language'

/** The pages that are called by a text of the catalogue. */
const titles = [
  'BASIC_SETTING',
  'RANGE_SETTING',
  'CURRENT_VIEW_BOUNDS',
  'COORDINATE_SYSTEM_SETTING',
  'COPY_COORDINATE_SYSTEM',
  'FROM_DATASOURCE',
  'FROM_DATASET',
  'FROM_FILE',
  'TRANSFER_METHOD',
  'DETECT_TYPE',
  'DETECT_STYLE',
] as const

/** "method": the parameters of a way from one datum to another. */
export type SettingsPage = (typeof titles)[number] | 'method'

/** The page that a title stands for in the language in use. */
export function pageOf(title: string): SettingsPage | undefined {
  if (/^[\w\s-]+\(\d{1,2}-para\)$/.test(title)) return 'method'
  const { Map_Settings } = words()
  return titles.find((page) => Map_Settings[page] === title)
}
