/*
 * Chooses the settings page to show from the title it was opened with. pageOf turns the title into
 * a key of `pages`, and the component found there receives the title together with the remaining
 * parameters, such as `cb` and `rightBtn`.
 */
import type { ComponentType } from 'react'
import { BasicSettings } from './BasicSettings'
import { BoundsSettings } from './BoundsSettings'
import { CoordinateSystem } from './CoordinateSystem'
import { CopyCoordinateSystem } from './CopyCoordinateSystem'
import { DetectStyle } from './DetectStyle'
import { DetectTypes } from './DetectTypes'
import { FromDataset } from './FromDataset'
import { FromDatasource } from './FromDatasource'
import { FromFile } from './FromFile'
import { pageOf, type SettingsPage } from './pageOf'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { TransferMethods } from './TransferMethods'
import { TransferParameters } from './TransferParameters'
import { ViewBounds } from './ViewBounds'

/**
 * The Record type makes the compiler ask for a component whenever SettingsPage gains a key. The
 * transfer methods share the entry `method`, since TransferParameters tells them apart by its
 * title.
 */
const pages: Record<SettingsPage, ComponentType<SettingsParams>> = {
  BASIC_SETTING: BasicSettings,
  RANGE_SETTING: BoundsSettings,
  CURRENT_VIEW_BOUNDS: ViewBounds,
  COORDINATE_SYSTEM_SETTING: CoordinateSystem,
  COPY_COORDINATE_SYSTEM: CopyCoordinateSystem,
  FROM_DATASOURCE: FromDatasource,
  FROM_DATASET: FromDataset,
  FROM_FILE: FromFile,
  TRANSFER_METHOD: TransferMethods,
  method: TransferParameters,
  DETECT_TYPE: DetectTypes,
  DETECT_STYLE: DetectStyle,
}

/** Every page below the list of the map's settings. The title that it is opened with says which one it is. */
export function SecondMapSettings({ title, ...params }: SettingsParams) {
  // A title that belongs to no page ends in a bare SettingsFrame, which shows the header and no
  // rows.
  const page = pageOf(title)
  const Page = page ? pages[page] : SettingsFrame
  return <Page title={title} {...params} />
}
