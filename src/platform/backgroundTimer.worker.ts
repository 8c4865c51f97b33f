// Each message starts an interval that posts ticks until the worker ends.
addEventListener('message', ({ data: milliseconds }) => setInterval(() => postMessage(null), milliseconds))
