import { resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

/** The folder that holds the whole project. */
export const home = fileURLToPath(new URL('..', import.meta.url))

/** Where the built application lies. Two builds side by side need a folder each. */
export const builtFolder = resolve(home, process.env.QUORVI_DIST || 'dist')

/** Where the part of the application lies with which a team's service looks through shared data. It finds its packages there. */
export const sharedDataFolder = resolve(home, 'node_modules/.cache/quorvi')
