import type { OwnBaseMap } from '@/constants/ConstOnline'

export const drivers = ['WMS', 'WFS', 'WCS', 'TMS', 'WMTS'] as const

/** Many addresses end with the kind of their service. */
export function driverOf(server: string): string | undefined {
  const end = server.slice(server.lastIndexOf('/') + 1).toUpperCase()
  return drivers.find((driver) => driver === end)
}

/** The entry for one map of a service that was listed. */
export function ownBaseMap(
  connection: Omit<OwnBaseMap['DSParams'], 'layerIndex'>,
  { datasetName, index: layerIndex }: { datasetName: string; index: number },
): OwnBaseMap {
  const { alias } = connection
  return {
    type: 'Datasource',
    DSParams: { ...connection, layerIndex },
    layerIndex,
    mapName: alias,
    layerName: datasetName === alias ? alias : `${datasetName}@${alias}`,
    userAdd: true,
  }
}
