/** Online maps that anybody may use, as long as the map names who made them. */
export const openMaps = {
  streets: {
    address: 'https://tile.openstreetmap.org/{z}/{x}/{y}.png',
    deepest: 19,
    credit: '© OpenStreetMap contributors',
  },
  terrain: {
    address: 'https://tile.opentopomap.org/{z}/{x}/{y}.png',
    deepest: 17,
    credit: '© OpenStreetMap contributors, SRTM | © OpenTopoMap (CC-BY-SA)',
  },
  /** The pictures of 2016 are free for every use; those of later years aren't. */
  fromAbove: {
    address: 'https://tiles.maps.eox.at/wmts/1.0.0/s2cloudless_3857/default/g/{z}/{y}/{x}.jpg',
    deepest: 14,
    credit:
      'Sentinel-2 cloudless by EOX IT Services GmbH (contains modified Copernicus Sentinel data 2016 & 2017)',
  },
}
