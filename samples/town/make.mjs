import { join } from 'node:path'
import { home, run } from '../run.mjs'

// Makes the sample out of the town's data: `node samples/town/make.mjs folder-of-the-data`.
await run('town/makeSample.ts', 'makeSample', process.argv[2], join(home, 'samples/Tovela_EXAMPLE.zip'))
