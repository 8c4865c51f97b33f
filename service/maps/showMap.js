// Runs in the page of a published map.
;(() => {
  const { ol } = /** @type {any} */ (globalThis)
  const target = /** @type {HTMLElement} */ (document.getElementById('map'))
  const { picture: url, bounds, closer, farther } = JSON.parse(target.dataset.map ?? '')
  const picture = new Image()
  picture.onload = () => {
    const size = [0, 0, picture.naturalWidth || 120, picture.naturalHeight || 120]
    // Maps are drawn on a flat grid, so near the poles there is nothing to show.
    const onEarth = bounds?.map((/** @type {number} */ degrees) => Math.max(-180, Math.min(180, degrees)))
    const extent = onEarth ? ol.proj.transformExtent(onEarth, 'EPSG:4326', 'EPSG:3857') : size
    const projection = onEarth
      ? 'EPSG:3857'
      : new ol.proj.Projection({ code: 'picture', units: 'pixels', extent })
    const map = new ol.Map({
      target,
      layers: [
        new ol.layer.Image({ source: new ol.source.ImageStatic({ url, projection, imageExtent: extent }) }),
      ],
      view: new ol.View({ projection, center: ol.extent.getCenter(extent), extent, showFullExtent: true }),
      controls: [
        new ol.control.Zoom({ zoomInTipLabel: closer, zoomOutTipLabel: farther }),
        ...(onEarth ? [new ol.control.ScaleLine()] : []),
      ],
    })
    map.getView().fit(extent)
  }
  picture.src = url
})()
