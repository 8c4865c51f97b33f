import type { TileSource } from '../document/tileSources'
import { Refusal } from '../online/contentServer'

/** One map that a service offers. */
export interface ServiceMap {
  name: string
  /** How its pictures are asked for, where only the service could tell. */
  source?: TileSource
}

/** Gets an address and answers what is there as text. Rejects with a `Refusal` where the server has nothing there. */
export type Ask = (address: string) => Promise<string>

/** The same, and nothing where there is nothing. */
export const unlessRefused = (answer: Promise<string>): Promise<string | undefined> =>
  answer.catch((error: unknown) => {
    if (error instanceof Refusal) return undefined
    throw error
  })
