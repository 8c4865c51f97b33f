import type { Platform } from '@/platform/platform'

export type Channels = readonly [red: number, green: number, blue: number, alpha: number]

/** One signed number of four bytes: alpha, then the colours from red on Android and from blue on iOS. */
export function packEditColor([red, green, blue, alpha]: Channels, os: Platform['os']): number {
  const [high, low] = os === 'android' ? [red, blue] : [blue, red]
  return ((alpha * 255) << 24) | (high << 16) | (green << 8) | low
}
