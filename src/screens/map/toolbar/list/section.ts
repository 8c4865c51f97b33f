import type { ReactNode } from 'react'
import type { ImageSourcePropType } from 'react-native'

/** A row of a toolbar list. What it holds decides how it looks. */
export interface ToolbarRow {
  key?: string
  /** `name` wins. */
  title?: string
  name?: string
  /** What the row is called where its name tells people nothing. */
  caption?: string
  subTitle?: string
  image?: ImageSourcePropType
  /** A code of the engine or its name in letters; draws the icon of that kind. */
  datasetType?: string | number
  datasetName?: string
  expression?: string
  colorSchemeName?: string
  colorScheme?: ImageSourcePropType
  fileName?: string
  colors?: readonly string[]
  info?: RowInfo
  isSelected?: boolean
  /** Hidden as long as the list hides the fields that the system made. */
  isSystemField?: boolean
  rightView?: ReactNode
  path?: string
  action?(): unknown
  /** Whatever else the tool wants to find again in its hook. */
  [more: string]: unknown
}

/** A second line that steps back. */
export type RowInfo =
  | { infoType: 'mtime'; lastModifiedDate?: string; [more: string]: unknown }
  | { infoType: 'fieldType'; fieldType: string }
  | { infoType: 'dataset'; geoCoordSysType: string; prjCoordSysType: string }

export interface ToolbarListSection {
  /** Also names the section in the list of what is chosen. */
  title: string
  /** What the header says where the title tells people nothing. */
  caption?: string
  data: readonly ToolbarRow[]
  /** In place of "No data"; empty where the header says all. */
  emptyText?: string
  image?: ImageSourcePropType
  datasetType?: string | number
  /** The header has a box that chooses every row. */
  allSelectType?: boolean
  /** Its rows are fields; those that the system made can be hidden. */
  expressionType?: boolean
  buttons?: readonly ReactNode[]
  extraData?: { title?: string; image?: ImageSourcePropType; action(): unknown }
  [more: string]: unknown
}
