/*
 * Checks which hosts count as local and how typed text becomes a server, without any call to one.
 */
import { expect, test } from 'vitest'
import { gisServerAt, isLocal } from './askGisServer'

test.each([
  ['gis', true],
  ['gis.local', true],
  ['10.1.2.3', true],
  ['172.20.0.1', true],
  ['172.32.0.1', false],
  ['10.example.com', false],
  ['192.168.1.example.com', false],
])('a password may go unencrypted to %s: %s', (host, may) => {
  expect(isLocal(host)).toBe(may)
})

// Numbers out of range, 256 in an address and 80900 as a port, fail in URL.canParse, not in the
// pattern.
test.each([
  ['192.168.1.20:8090', { ip: '192.168.1.20', port: '8090' }],
  [' gis.office:8090/ ', { ip: 'gis.office', port: '8090' }],
  ['gis.example.org', { ip: 'gis.example.org', port: '' }],
  [
    'https://gis.example.org:8443/north/tolvik/services',
    { ip: 'https://gis.example.org:8443/north', port: '' },
  ],
  ['192.168.1.256:8090', undefined],
  ['192.168.1:8090', undefined],
  ['gis.office:80900', undefined],
  ['ftp://gis.office', undefined],
  ['ann@gis.office', undefined],
  ['our server', undefined],
])('"%s" is the server %j', (typed, server) => {
  expect(gisServerAt(typed)).toEqual(server)
})
