// At the very first start, the network may break off before the application's own scripts are here. Nothing else could
// notice that, and the page would stay white.
addEventListener(
  'error',
  ({ target }) => {
    const isNeeded = target instanceof Element && target.matches('script, link[rel="stylesheet"]')
    if (isNeeded && document.querySelector('#root:empty')) setTimeout(startAgain, 3000)
  },
  true,
)

function startAgain() {
  // Without a network, the browser would put a page of its own in place of this one.
  if (navigator.onLine) location.reload()
  else setTimeout(startAgain, 1000)
}
