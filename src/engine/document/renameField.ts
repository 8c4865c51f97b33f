import { fieldsIn, renameInClause } from '../data/condition'
import type { DatasetRef } from '../data/types'
import { fieldsOf } from '../theme/themeKinds'
import type { ObjectTheme } from '../theme/types'
import { layersShowing } from './layersShowing'
import { changeLayer, withProperties } from './layerTree'
import type { MapDocument, MapLayer } from './types'

/** The layers of a dataset go on telling of a field under its new name, and choosing their objects by it. */
export function renameField(document: MapDocument, ref: DatasetRef, from: string, to: string): MapDocument {
  return changeLayers(document, ref, (layer) => {
    if (layer.kind !== 'vector') return layer
    const { filter, theme } = layer
    const isTold = fieldsOf(theme).some((name) => isSame(name, from))
    return withProperties(layer, {
      filter: renameInClause(filter, from, to),
      theme: theme && isTold ? renamed(theme, (name) => (isSame(name, from) ? to : name)) : theme,
    })
  })
}

/**
 * Layers that chose their objects by a field which has gone show all of them. Their themes stay: they can tell of another
 * field.
 */
export const forgetField = (document: MapDocument, ref: DatasetRef, name: string): MapDocument =>
  changeLayers(document, ref, (layer) =>
    layer.kind === 'vector' && fieldsIn(layer.filter).some((each) => isSame(each, name))
      ? { ...layer, filter: '' }
      : layer,
  )

const changeLayers = (document: MapDocument, ref: DatasetRef, change: (layer: MapLayer) => MapLayer) =>
  layersShowing(document, ref).reduce((next, { path }) => changeLayer(next, path, change), document)

/** Fields are found in any case of their letters. */
const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase()

const renamed = (theme: ObjectTheme, name: (field: string) => string): ObjectTheme => ({
  ...theme,
  ...('field' in theme && { field: name(theme.field) }),
  ...('fields' in theme && { fields: theme.fields.map(name) }),
  ...('label' in theme && { label: { ...theme.label, field: name(theme.label.field) } }),
})
