import { expect, test } from 'vitest'
import { isLocal } from './askGisServer'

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
