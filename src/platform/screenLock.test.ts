/*
 * Runs canGoDark against made-up browsers. Each case sets the platform and replaces the globals
 * that the answer hangs on, and the cleanup after it keeps one case from leaking into the next.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { platform } from './platform'
import { canGoDark } from './screenLock'

afterEach(() => {
  vi.unstubAllGlobals()
  // A plain assignment, which unstubAllGlobals doesn't undo.
  platform.os = 'android'
})

const iPhone = (version: string) =>
  `Mozilla/5.0 (iPhone; CPU iPhone OS ${version} like Mac OS X) Mobile/15E148`
/**
 * No digits follow "OS " here, so no version is found and the presence of cookieStore decides.
 */
const iPad = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko)'

interface Case {
  what: string
  userAgent: string
  /** It was opened from the home screen. */
  standalone?: boolean
  os?: 'ios' | 'android'
  cookieStore?: object
  is: boolean
}

test.each<Case>([
  { what: 'an iPhone with 17.4', userAgent: iPhone('17_4_1'), is: true },
  { what: 'an iPhone with 18.3', userAgent: iPhone('18_3'), is: true },
  { what: 'an iPhone with 18.4', userAgent: iPhone('18_4'), is: false },
  { what: 'an iPhone with 26.0', userAgent: iPhone('26_0'), is: false },
  { what: 'an iPhone in its browser', userAgent: iPhone('17_4'), standalone: false, is: false },
  { what: 'an older iPad', userAgent: iPad, is: true },
  { what: 'a newer iPad', userAgent: iPad, cookieStore: {}, is: false },
  { what: 'an Android phone', userAgent: 'Android 10', os: 'android', is: false },
])(
  'the screen of $what goes dark in spite of all: $is',
  ({ userAgent, standalone = true, os = 'ios', cookieStore, is }) => {
    platform.os = os
    vi.stubGlobal('navigator', { userAgent, standalone })
    vi.stubGlobal('matchMedia', () => ({ matches: standalone }))
    // Only stubbed when given: canGoDark asks with `in`, which would find even an undefined value.
    if (cookieStore) vi.stubGlobal('cookieStore', cookieStore)
    expect(canGoDark()).toBe(is)
  },
)
