import { join } from 'node:path'
import { home, load } from '../load.mjs'

// Makes the templates that every account begins with: `node samples/templates/make.mjs`.
const { makeTemplates } = await load('templates/makeTemplates.ts')
await makeTemplates?.(join(home, 'public/defaults/Data/Template/Collection'))
