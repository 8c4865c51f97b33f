// Runs in the page of a published map.
;(() => {
  const { ol } = /** @type {any} */ (globalThis)
  const target = /** @type {HTMLElement} */ (document.getElementById('map'))
  const { picture: url, bounds, closer, farther } = JSON.parse(target.dataset.map ?? '')
  const picture = new Image()
  picture.onload = () => {
    // Left, bottom, right and top: a picture of 800 by 600 pixels gives [0, 0, 800, 600]. A width
    // or height of 0 would leave no area to show, so 120 replaces it.
    const size = [0, 0, picture.naturalWidth || 120, picture.naturalHeight || 120]
    // Degrees become metres of Web Mercator; without bounds, the picture's own pixels are the
    // coordinates.
    const extent = bounds ? ol.proj.transformExtent(bounds, 'EPSG:4326', 'EPSG:3857') : size
    const projection = bounds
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
        ...(bounds ? [new ol.control.ScaleLine()] : []),
      ],
    })
    // The view has a center but no zoom until this sets one, and without it nothing is drawn.
    map.getView().fit(extent)
  }
  picture.src = url
})()
