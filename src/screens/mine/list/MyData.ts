import type { ReactNode } from 'react'
import type { ImageSourcePropType } from 'react-native'
import { ownRoads } from '@/bridge/EngineBridge'
import type { PopMenuItem } from '@/components'
import { datasetTitle } from '@/screens/map/datasetTitle'
import { marksTitle } from '@/screens/map/marksTitle'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import type { Colour } from '@/utils/DataImportUtils/localData'

/** The kinds of data that an account keeps, as texts and services call them. */
export const types = {
  data: 'DATA',
  map: 'MAP',
  scene: 'SCENE',
  mark: 'MARK',
  symbol: 'SYMBOL',
  template: 'TEMPLATE',
  dataset: 'DATASET',
  color: 'COLOR_SCHEME',
  aimodel: 'AIMODEL',
} as const

export type MyDataType = (typeof types)[keyof typeof types]

/** The pages that list them. */
export type MyDataListPage =
  'MyDatasource' | 'MyMap' | 'MyScene' | 'MyLabel' | 'MySymbol' | 'MyTemplate' | 'MyColor' | 'MyAIModel'

export interface MyDataItem {
  /** With its ending; datasets have `datasetName`. */
  name?: string
  /** Relative to the home directory. */
  path?: string
  isDirectory?: boolean
  datasetName?: string
  datasetType?: number
  /** Of a dataset: the alias of its datasource, and what its layers are called on maps. */
  datasourceName?: string
  namesOnMaps?: readonly string[]
  img?: ImageSourcePropType
  colors?: Colour[]
}

export interface MyDataSection {
  title: string
  data: MyDataItem[]
  /** The section is unfolded. */
  isShowItem: boolean
  /** Said while there is nothing in it. */
  emptyText?: string
}

export interface MyDataRow {
  item: MyDataItem
  index: number
  section: MyDataSection
}

/** Where a list lets its data go. */
export type ShareFlag = 'shareToLocal' | 'shareToOnline' | 'shareToZandor' | 'shareToWechat' | 'shareToFriend'

/** What a list says of its kind of data; the page does the rest. */
export interface MyDataList extends Partial<Record<ShareFlag, boolean>> {
  type: MyDataType
  getData(): Promise<MyDataSection[]>
  /** False, or a failure: the data are still there. */
  deleteData(row: MyDataRow): Promise<boolean>
  /** By name, for kinds that what stands beside saved maps doesn't tell of. */
  mapsThatUse?(items: readonly MyDataItem[]): Promise<string[]>
  /** By name, for kinds that scenes show. */
  scenesThatUse?(items: readonly MyDataItem[]): Promise<string[]>
  /** Writes the rows into one new file, and tells what has no place there. Only marks come in several. */
  exportData(
    rows: MyDataRow[],
    path: string,
    name: string,
    tell?: (missing: string) => void,
  ): Promise<boolean>
  /** For kinds that travel to the cloud in another form. */
  exportForCloud?: MyDataList['exportData']
  /** Asks in which format to export. Nothing: the user thought better of it, or it can't be. */
  getExportType?(row: MyDataRow): Promise<string | undefined>
  onItemPress?(row: MyDataRow): void
  /** Under the row's name. */
  renderExtra?(item: MyDataItem): ReactNode
  /** Each menu as a whole, as long as it isn't empty. */
  getPagePopupData?(): PopMenuItem[]
  getItemPopupData?(row: MyDataRow): PopMenuItem[]
  /** In place of the page's usual entries. */
  getCommonPagePopupData?(): PopMenuItem[]
  /** Before the usual entries. */
  getCustomPagePopupData?(): PopMenuItem[]
  getCustomItemPopupData?(row: MyDataRow): PopMenuItem[]
  /** In place of the buttons below the rows while several can be ticked. */
  renderBatchBottom?(): ReactNode
  /** Whether a row can be ticked now. By default that is true of all or none. */
  isShowCheck?(row: MyDataRow): boolean
  /** Which rows "Select All" ticks, if not every one. */
  selectAll?(rows: MyDataRow[]): MyDataRow[]
  /** Told when the ticked rows are to be deleted, before the question and after it. */
  batchDelete?(isConfirmed: boolean): void
  showSectionHeader?: boolean
  /** False: the rows have no menu, and the page's holds only the list's own entries. */
  showMore?: boolean
}

/** What a row is called, without its ending. */
export const titleOf = ({ datasetName, name = '' }: MyDataItem): string =>
  datasetName ?? name.replace(/(?<=.)\.[^.]*$/, '')

/** The same for people: some data bear a name that only the application understands. */
export const captionOf = (item: MyDataItem): string => {
  const title = titleOf(item)
  if (title.startsWith(ownRoads)) return datasourceTitle(title)
  return marksTitle(title) ?? datasetTitle(title, item.datasourceName)
}

/** What a file is called that it goes into. A dataset has the name there by which its user knows it from the map. */
export const fileTitleOf = (item: MyDataItem): string => {
  const [onMap, ...others] = item.namesOnMaps ?? []
  if (onMap && others.length === 0) return onMap
  return item.datasetName === undefined ? titleOf(item) : captionOf(item)
}
