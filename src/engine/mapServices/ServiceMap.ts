import type { TileSource } from '../document/tileSources'

/** One map that a service offers. */
export interface ServiceMap {
  name: string
  /** How its pictures are asked for, where only the service could tell. */
  source?: TileSource
}

/** Gets an address and answers what is there as text. */
export type Ask = (address: string) => Promise<string>
