/*
 * Answers which datasets and fields a theme can be built on, as plain records of names and types.
 * Both expression lookups end in one shared helper, reached by a layer's name in the open document
 * or directly by alias and dataset. The listings read the session's datasources or a single file
 * by its path. Nothing is kept here between calls, so each answer follows the session as it then
 * stands.
 */
import { cleanPath } from '@/platform/files/path'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import type { DatasetInfo } from '../data/types'
import { findLayer } from '../document/layerTree'
import { namesOf } from '../geometry/crs'
import type { Session } from '../session'
import { documentOf } from '../session/place'
import type { ThemeData } from '../theme/ThemeData'
import { fileDatasets } from '../workspace/openDatasource'

/** "REGION" for 5. */
const nameIn = (codes: Readonly<Record<string, number>>, code: number) =>
  Object.keys(codes).find((name) => codes[name] === code) ?? ''

/**
 * Dataset types are upper-cased, while the field types below keep the case of their code table. A
 * code the table doesn't know gives an empty string, not an error.
 */
const entryOf = ({ name, type, crs }: DatasetInfo) => ({
  datasetName: name,
  datasetType: nameIn(DatasetType, type).toUpperCase(),
  ...namesOf(crs),
})

/** What themes can be made of. */
export function createThemeSources(session: Session, values: ThemeData) {
  const fieldsOf = async (alias: string, name: string) => {
    const ref = await values.dataset(alias, name)
    const info = await session.data.dataset(ref)
    // Rasters aren't asked for fields; they answer with their dataset entry and an empty list.
    const fields = info.raster ? [] : await session.data.fields(ref)
    return {
      dataset: { ...entryOf(info), datasourceName: alias },
      list: fields.map((field) => {
        const type = nameIn(FieldType, field.type)
        return {
          expression: field.name,
          fieldType: type,
          fieldTypeStr: type,
          datasourceName: alias,
          datasetName: name,
          isSystemField: field.system,
        }
      }),
    }
  }
  return {
    /** The language changes nothing: types are named by their codes. */
    async getThemeExpressionByLayerName(_language: unknown, layerName: string) {
      const { layer } = findLayer(documentOf(session), layerName)
      // A group has no alias and dataset to look up, so it is refused before they are read.
      if (layer.kind === 'group') throw new Error(`"${layerName}" is a group`)
      return fieldsOf(layer.alias, layer.dataset)
    },
    getThemeExpressionByDatasetName: (_language: unknown, alias: string, dataset: string) =>
      fieldsOf(alias, dataset),
    isAnyOpenedDS: async () => session.datasources.size > 0,
    getAllDatasetNames: () =>
      Promise.all(
        [...session.datasources].map(async ([alias, path]) => ({
          datasource: { alias },
          list: (await session.data.datasource(path)).datasets.map((info) => ({
            ...entryOf(info),
            datasourceName: alias,
          })),
        })),
      ),
    getPQBName: async (path: string) => (await fileDatasets(session, cleanPath(path))).map(entryOf),
  }
}
