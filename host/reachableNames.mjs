import { isIPv6 } from 'node:net'
import { networkInterfaces } from 'node:os'

/**
 * Under which names others can open a server that listens on `host`.
 * @param {string} host
 * @param {ReturnType<typeof networkInterfaces>} interfaces
 */
export function reachableNames(host, interfaces = networkInterfaces()) {
  if (host === '127.0.0.1') return ['localhost']
  if (host !== '0.0.0.0' && host !== '::') return [inAddress(host)]
  const own = Object.values(interfaces).flatMap((addresses) => addresses ?? [])
  const open = own
    .filter(({ internal }) => !internal)
    .map(({ address }) => address)
    // Browsers can't open the addresses that only hold on one cable.
    .filter((address) => !/^fe80:/i.test(address) && (host === '::' || !isIPv6(address)))
  return ['localhost', ...open.map(inAddress)]
}

const inAddress = (/** @type {string} */ name) => (isIPv6(name) ? `[${name}]` : name)
