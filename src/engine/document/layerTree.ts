import type { MapDocument, MapLayer } from './types'

/** A layer and where it stands: its own path, and that of the group it is in, empty at the top. */
export interface PlacedLayer {
  layer: MapLayer
  path: string
  group: string
}

/** All layers from the top to the bottom, a group before what it holds. */
export function allLayers(layers: readonly MapLayer[], group = ''): PlacedLayer[] {
  return layers.flatMap((layer) => {
    const path = group ? `${group}/${layer.name}` : layer.name
    return [{ layer, path, group }, ...(layer.kind === 'group' ? allLayers(layer.layers, path) : [])]
  })
}

/** Finds a layer by its path, or by its name alone. */
export function findLayer(document: MapDocument, path: string): PlacedLayer {
  const all = allLayers(document.layers)
  const found = all.find((each) => each.path === path) ?? all.find((each) => each.layer.name === path)
  if (found) return found
  const error = new Error(`The map has no layer "${path}"`)
  error.name = 'NotFound'
  throw error
}

/** The same map with one layer's place in its list worked on: the layer and the others of its group. */
export function changeSiblings(
  document: MapDocument,
  path: string,
  change: (siblings: readonly MapLayer[], index: number) => readonly MapLayer[],
): MapDocument {
  const target = findLayer(document, path).layer
  const visit = (layers: readonly MapLayer[]): readonly MapLayer[] => {
    const index = layers.indexOf(target)
    if (index >= 0) return change(layers, index)
    const next = layers.map((layer) => {
      if (layer.kind !== 'group') return layer
      const inner = visit(layer.layers)
      return inner === layer.layers ? layer : { ...layer, layers: inner }
    })
    return next.some((layer, place) => layer !== layers[place]) ? next : layers
  }
  const layers = visit(document.layers)
  return layers === document.layers ? document : { ...document, layers }
}

/** The same map with one layer changed. */
export function changeLayer(
  document: MapDocument,
  path: string,
  change: (layer: MapLayer) => MapLayer,
): MapDocument {
  return changeSiblings(document, path, (siblings, index) => {
    const changed = change(siblings[index])
    return changed === siblings[index] ? siblings : siblings.with(index, changed)
  })
}

/** What must be switched on before a layer shows: the layer, and the groups that it is in. */
export function hiddenAround(document: MapDocument, path: string): string[] {
  const { layer, path: own, group } = findLayer(document, path)
  const groups = group ? hiddenAround(document, group) : []
  return layer.visible ? groups : [own, ...groups]
}

/** The same map with layers and groups switched on or off. */
export const withVisible = (document: MapDocument, paths: readonly string[], visible: boolean): MapDocument =>
  paths.reduce(
    (next, path) => changeLayer(next, path, (layer) => withProperties(layer, { visible })),
    document,
  )

/** The same map with a layer switched on, and the groups that it is in. */
export const withLayerShown = (document: MapDocument, path: string): MapDocument =>
  withVisible(document, hiddenAround(document, path), true)

/** The same map without those of these layers that it has, and without datasources that only they used. */
export function withoutLayers(document: MapDocument, paths: readonly string[]): MapDocument {
  const gone = allLayers(document.layers).filter(({ path }) => paths.includes(path))
  if (!gone.length) return document
  const next = gone.reduce(
    (left, { path }) => changeSiblings(left, path, (siblings, index) => siblings.toSpliced(index, 1)),
    document,
  )
  return { ...next, datasources: usedDatasources(next) }
}

/** The same layer with some properties set; the very same one when they already were. */
export function withProperties<T extends object>(value: T, properties: Partial<T>): T {
  const keys = Object.keys(properties) as (keyof T)[]
  return keys.every((key) => Object.is(value[key], properties[key])) ? value : { ...value, ...properties }
}

/** Only the datasources that a layer still uses. */
export function usedDatasources(document: MapDocument): MapDocument['datasources'] {
  const used = new Set(
    allLayers(document.layers).map(({ layer }) => (layer.kind === 'group' ? '' : layer.alias)),
  )
  return document.datasources.filter(({ alias }) => used.has(alias))
}
