import { join } from 'node:path'
import { home, run } from '../run.mjs'

// Makes the templates that every account begins with: `node samples/templates/make.mjs`.
const folder = join(home, 'public/defaults/Data/Template/Collection')
await run('templates/makeTemplates.ts', 'makeTemplates', folder)
