/*
 * Writes a dataset out as lines of GeoJSON and reads a GeoJSON file into a new dataset. Export
 * settles the way to world coordinates once, then fetches, converts and writes one page of objects
 * after another. Import parses the whole text in one piece, renames fields and values alike, and
 * tells the session of the change only once the dataset has been created.
 */
import type { FileService } from '@/platform/files/files'
import type { DatasetKind } from '../codes/DatasetType'
import { fromGeoJson, toGeoJsonLine } from '../data/formats/geoJson'
import { ownNames, renamed } from '../data/formats/ownNames'
import { toWorld } from '../data/formats/toWorld'
import type { DatasetRef } from '../data/types'
import { Systems } from '../geometry/systems/Systems'
import type { DeviceSession } from '../session'

/** Objects read and written at a time. */
const atOnce = 1000

/** Datasets as people share them. Such files are small and simple enough to do without another program's library. */
export function createGeoJsonOperations(
  session: DeviceSession,
  files: FileService,
  pathOf: (alias: string) => Promise<string>,
) {
  const { data } = session
  return {
    async getDatasetToGeoJson(alias: string, name: string, path: string): Promise<boolean> {
      const ref: DatasetRef = { path: await pathOf(alias), dataset: name }
      const way = toWorld(await data.dataset(ref))
      const file = await files.beginWrite(path)
      try {
        for (let page = 0, left = true; left; page++) {
          const { rows, total, start } = await data.records(ref, { page, size: atOnce })
          const features = await data.features(
            ref,
            rows.map(([id]) => Number(id)),
          )
          const lines = features.map((feature) => `${toGeoJsonLine(feature, way)}\n`).join('')
          await files.writeBlock(file, new TextEncoder().encode(lines))
          // With 2500 objects the pages end at 1000, 2000 and 2500, and the third ends the loop.
          // An empty page ends it too, else a total that is too high would keep it running.
          left = start + rows.length < total && rows.length > 0
        }
        await files.endWrite(file)
      } finally {
        // Runs after a finished write as well, so cancelWrite has to accept a file that endWrite
        // was already called for.
        await files.cancelWrite(file)
      }
      return true
    },

    /** The field template is one object's properties; the file itself says more, so its fields count. */
    async importDatasetFromGeoJson(
      alias: string,
      name: string,
      file: string,
      type: DatasetKind,
      _properties?: object,
    ): Promise<boolean> {
      const { crs, fields: found, features } = fromGeoJson(await files.readText(file), await Systems.open())
      const fields = ownNames(found)
      const valuesOf = renamed(found, fields)
      const path = await pathOf(alias)
      // One MultiPoint decides for the whole dataset; objects without geometry don't count.
      const multiPoint = features.some(({ geometry }) => geometry?.type === 'MultiPoint')
      await data.createDataset(
        path,
        { name, type, crs, fields, multiPoint },
        features.map((feature) => ({ ...feature, values: valuesOf(feature.values) })),
      )
      session.dataChanged(path, name)
      return true
    },
  }
}
