import type { LayerEntry, LayerGroup, Map as OpenMap } from '@/bridge/EngineBridge'

export const isGroup = ({ type }: LayerEntry) => type === 'layerGroup'

/** A layer, and where it stands: in a group, or among those of the map. */
export interface PlacedEntry extends LayerEntry {
  group?: LayerGroup
  place: number
}

/** The layers of a group; nothing when they can't be read. */
export async function membersOf({ layer: group }: LayerEntry): Promise<LayerEntry[] | undefined> {
  const count = await group.getCount()
  if (count === undefined) return undefined
  const members = await Promise.all(Array.from({ length: count }, (_, index) => group.getLayer(index)))
  return members.filter((member) => member !== null && member !== undefined)
}

/** All layers from the top to the bottom, a group before what it holds. */
export async function withMembers(layers: readonly LayerEntry[], group?: LayerGroup): Promise<PlacedEntry[]> {
  const found = await Promise.all(
    layers.map(async (entry, place) => {
      const members = isGroup(entry) ? ((await membersOf(entry)) ?? []) : []
      return [{ ...entry, group, place }, ...(await withMembers(members, entry.layer))]
    }),
  )
  return found.flat()
}

/** Lists of a map name the layers at its top alone. */
export const allLayers = async (map?: OpenMap): Promise<PlacedEntry[]> =>
  withMembers((await map?.getLayersByType()) ?? [])
