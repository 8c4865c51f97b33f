/*
 * Starts the certificate watch four times over one store, each time with another answer from the
 * host, and compares the value in memory with the kept one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { memoryKeyValueStore } from './storage/keyValueStore'

const kept = memoryKeyValueStore()
beforeEach(() => {
  vi.doMock('./storage/keyValueStore', () => ({ browserKeyValueStore: () => kept }))
  vi.stubGlobal('location', { protocol: 'https:' })
  vi.stubGlobal('document', { addEventListener() {} })
  vi.stubGlobal('addEventListener', () => {})
  vi.spyOn(console, 'info').mockImplementation(() => {})
})
afterEach(() => vi.unstubAllGlobals())

test('what the host has said of its certificate holds until it says something else', async () => {
  // The order matters: the 5 from the first answer has to outlast a failed call and a 502, and
  // only the 404 clears it.
  const answers = [
    [() => Response.json(5), 5],
    [() => Promise.reject(new TypeError('Failed to fetch')), 5],
    [() => new Response('', { status: 502 }), 5],
    [() => new Response('', { status: 404 }), Infinity],
  ] as const
  for (const [answer, end] of answers) {
    vi.stubGlobal('fetch', async () => answer())
    // As after a start.
    vi.resetModules()
    const { certificateEnd, watchCertificate } = await import('./certificateEnd')
    await watchCertificate()
    // The watch doesn't wait for its request, so one timer turn lets the answer be stored first.
    await new Promise((done) => setTimeout(done))
    expect([certificateEnd.current(), await kept.get('end of the certificate')]).toEqual([end, end])
  }
})
