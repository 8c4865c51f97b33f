import { join } from 'node:path'
import { home, run } from '../run.mjs'

// Makes the sample scene out of the town's data: `node samples/scene/make.mjs folder-of-the-data`.
await run('scene/makeScene.ts', 'makeScene', process.argv[2], join(home, 'samples/OlympicGreen_EXAMPLE.zip'))
