/*
 * Plays a series of starts against a host that answers differently each time, with HTTP and the
 * key-value store replaced. What one start stores is there for the next, so their order matters.
 */
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * Mock factories are lifted above the imports, so what they use must be hoisted, too.
 */
const kept = vi.hoisted(() => new Map<string, unknown>())
const host = vi.hoisted(() => ({ answer: async () => new Response() }))
vi.mock('@/platform/http', () => ({ http: { send: () => host.answer() } }))
vi.mock('@/platform/storage/keyValueStore', () => ({
  browserKeyValueStore: () => ({
    get: async (key: string) => kept.get(key),
    set: async (key: string, value: unknown) => void kept.set(key, value),
  }),
}))

const answers = {
  there: async () =>
    Response.json({ chat: true, forum: 'https://forum.example.org/', academy: 'javascript:x' }),
  away: async () => new Response('', { status: 404 }),
  ill: async () => new Response('', { status: 502 }),
  'another page': async () => new Response('<html>', { headers: { 'Content-Type': 'text/html' } }),
  unreachable: () => Promise.reject(new Error('No network')),
}

/** What a start finds: at once, and after the host has answered. */
async function start(answer: keyof typeof answers) {
  // A fresh module has nothing in memory: only `kept` carries over from the start before.
  vi.resetModules()
  host.answer = answers[answer]
  const { findTeamService, hasTeamService } = await import('./teamService')
  const news = vi.fn()
  await findTeamService(news)
  const atOnce = hasTeamService()
  // A timer lets the promises that are still pending settle first.
  await new Promise((resolve) => setTimeout(resolve))
  return [atOnce, hasTeamService(), news.mock.calls.length]
}

beforeEach(() => kept.clear())

test('a device remembers whether its host runs a service, and only the host itself changes that', async () => {
  expect(await start('unreachable')).toEqual([false, false, 0])
  expect(await start('there')).toEqual([true, true, 0])
  for (const day of ['unreachable', 'ill', 'another page', 'there'] as const)
    expect(await start(day), day).toEqual([true, true, 0])
  // A 404 does change the memory: true at once, from the start before, then false with one call of
  // `news`.
  expect(await start('away')).toEqual([true, false, 1])
  expect(await start('unreachable')).toEqual([false, false, 0])
  // With an absence remembered, this start begins with false, unlike the first `there`, and `news`
  // tells of the change.
  expect(await start('there')).toEqual([false, true, 1])
  const { siteOf } = await import('./teamService')
  expect([siteOf('forum'), siteOf('academy')]).toEqual(['https://forum.example.org/', ''])
})
