import { mapServers } from '@/constants/mapServers'

/** What can be laid over the 3D scene's globe. */
export const Map3DBaseMapList = {
  baseListData: [
    {
      title: 'BingMap',
      type: 'l3dBingMaps',
      name: 'bingmap',
      url: `${mapServers.national}/img_c/wmts`,
    },
  ],
  layerListdata: [{ title: 'KML图层', action: () => {} }],
}
