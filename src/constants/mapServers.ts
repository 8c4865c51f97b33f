/**
 * Servers of online maps: scheme and host, without a closing "/". An edition that has a contract with one of them names
 * it here. While one is empty, its maps can't be chosen; `mapTiles` says what new maps begin with then.
 */
export const mapServers = {
  /** The national map service, as it can be called without a key and with one. */
  national: '',
  nationalWithKey: '',
  nationalKey: '',
  /** These five only name the source in saved maps: how their tiles are asked for stands in `mapTiles`. */
  baidu: '',
  google: '',
  bing: '',
  openStreetMap: '',
  orvaneCloud: '',
  /** The online service, for traffic, places, addresses and ways, and the key that it wants. */
  online: '',
  onlineKey: '',
}
