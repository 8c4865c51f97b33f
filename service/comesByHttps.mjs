/**
 * Where https ends at another server, the browser still tells that its page came that way. Whoever makes that up only changes
 * the cookies of their own.
 * @param {import('node:http').IncomingMessage} request
 */
export const comesByHttps = ({ socket, headers }) =>
  'encrypted' in socket || (headers.origin ?? headers.referer ?? '').startsWith('https:')
