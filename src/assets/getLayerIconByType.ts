/*
 * Finds the picture for a kind of dataset by way of a table of drawing names. Flat kinds and their
 * Z and 3D forms share a drawing, and a highlighted row gets the same name with ` white` after it.
 */
import { DatasetType } from '@/bridge/EngineBridge'
import { type Picture, picture } from './picture'

/**
 * Stands in for a kind that the table lacks, such as `TABULAR`, so that its row still has a
 * picture.
 */
const UNKNOWN = 'own:layer-unknown'

/**
 * Object keys are text, so a kind finds the same entry as a number or as its digits.
 */
const drawings: Record<number | string, string> = {
  layerGroup: 'folder-multiple-outline',
  [DatasetType.POINT]: 'own:layer-point',
  [DatasetType.PointZ]: 'own:layer-point',
  [DatasetType.POINT3D]: 'own:layer-point',
  [DatasetType.LINE]: 'own:layer-line',
  [DatasetType.LineZ]: 'own:layer-line',
  [DatasetType.LINE3D]: 'own:layer-line',
  [DatasetType.REGION]: 'own:layer-region',
  [DatasetType.RegionZ]: 'own:layer-region',
  [DatasetType.REGION3D]: 'own:layer-region',
  [DatasetType.TEXT]: 'own:layer-text',
  [DatasetType.IMAGE]: 'image-outline',
  [DatasetType.MBImage]: 'image-outline',
  [DatasetType.CAD]: 'own:layer-cad',
  [DatasetType.Network]: 'own:layer-network',
  [DatasetType.NETWORK3D]: 'own:layer-network',
  [DatasetType.GRID]: 'own:layer-grid',
  [DatasetType.DEM]: 'own:layer-grid',
}

/** The picture of a kind of dataset, or of "layerGroup". */
export const getLayerIconByType = (type: number | string): Picture => picture(drawings[type] ?? UNKNOWN)

/** The same for a highlighted row. */
export const getLayerWhiteIconByType = (type: number | string): Picture =>
  picture(`${drawings[type] ?? UNKNOWN} white`)
