/** How long the application has to itself before the files that it rarely needs are fetched. */
const settled = 30_000

// While developing, the page must always be the newest one.
if (import.meta.env.PROD && 'serviceWorker' in navigator)
  navigator.serviceWorker
    .register('/serviceWorker.js')
    .then(() => navigator.serviceWorker.ready)
    .then(({ active }) => setTimeout(() => active?.postMessage('fetch the rest'), settled))
    .catch((error) => console.warn(`Quorvi won't start without a network: ${error.message}`))
