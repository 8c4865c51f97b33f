import { join } from 'node:path'
import { home, load } from '../load.mjs'

// Makes the sample out of the town's data: `node samples/town/make.mjs folder-of-the-data`.
const { makeSample } = await load('town/makeSample.ts')
await makeSample?.(process.argv[2], join(home, 'samples/Tovela_EXAMPLE.zip'))
