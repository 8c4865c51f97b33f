import type { IncomingMessage } from 'node:http'
import { expect, test } from 'vitest'
import { callerAddress } from './callerAddress.mjs'

test.each([
  ['nobody who says so is believed', '', '::ffff:10.0.0.5', '1.2.3.4', '10.0.0.5'],
  ['only what the trusted one adds counts', '127.0.0.1', '127.0.0.1', '1.2.3.4, 10.0.0.5', '10.0.0.5'],
  ['two in a row', '::1 10.0.0.1', '::1', '1.2.3.4, 10.0.0.5, 10.0.0.1', '10.0.0.5'],
  ['the trusted one says nothing', '127.0.0.1', '127.0.0.1', undefined, '127.0.0.1'],
  ['one place has many addresses of IPv6', '', '2001:db8:1:2::5', undefined, '2001:db8:1:2'],
  ['and short ones', '', 'fe80::5%eth0', undefined, 'fe80:0:0:0'],
])('%s', (_, proxies, remoteAddress, told, address) => {
  const request = { headers: { 'x-forwarded-for': told }, socket: { remoteAddress } }
  expect(callerAddress(proxies)(request as unknown as IncomingMessage)).toBe(address)
})
