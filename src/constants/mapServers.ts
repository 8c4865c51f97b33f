/**
 * Where the online maps are served: scheme and host, without a closing "/". While one is empty, the engine's open
 * tiles stand in for its maps.
 */
export const mapServers = {
  /** The national map service, as it can be called without a key and with one. */
  national: '',
  nationalWithKey: '',
  nationalKey: '',
  baidu: '',
  google: '',
  bing: '',
  openStreetMap: '',
  orvaneCloud: '',
  /** The online service, for traffic. */
  online: '',
}
