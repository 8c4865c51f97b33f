/** Changes of objects in a data file: all of them are written, or none. */
import type { DataFile } from './DataFile'
import type { Feature, FeatureChange } from './types'

/** Answers the keys of the new ones. */
export function applyChanges(file: DataFile, changes: FeatureChange[]): number[] {
  return file.write((writer) => {
    const added: number[] = []
    for (const { dataset, id, before, after } of changes) {
      const table = file.table(dataset)
      if (!after) writer.remove(table, id)
      else if (before) writer.update(table, id, after)
      else added.push(writer.insert(table, { ...after, id }))
    }
    return added
  })
}

export function appendFeatures(file: DataFile, dataset: string, features: Omit<Feature, 'id'>[]): number[] {
  const table = file.table(dataset)
  return file.write((writer) => features.map((feature) => writer.insert(table, { ...feature, id: 0 })))
}
