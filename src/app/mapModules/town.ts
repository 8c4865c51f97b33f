import type { Sample } from './Module'

/** An invented town to try everything out on. Every kind of map module offers it besides its own sample maps. */
export const town: Sample = { name: 'Tovela', mapName: 'Tovela' }
