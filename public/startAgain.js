// At the very first start, the network may break off before the application's own scripts are here. Nothing else could
// notice that, and the page would stay white.
addEventListener(
  'error',
  ({ target }) => {
    const isNeeded = target instanceof Element && target.matches('script, link[rel="stylesheet"]')
    if (!isNeeded || !document.querySelector('#root:empty')) return
    // In ms. Where it never works, such as behind a host that forbids the scripts, it is tried ever more seldom.
    const pause = Math.min(2 * Number(sessionStorage.getItem('pause') ?? 1500), 60_000)
    sessionStorage.setItem('pause', String(pause))
    setTimeout(startAgain, pause)
  },
  true,
)

function startAgain() {
  // No network helps a browser that is too old.
  if (document.querySelector('.too-old')) return
  // Without a network, the browser would put a page of its own in place of this one.
  if (navigator.onLine) location.reload()
  else setTimeout(startAgain, 1000)
}
