/**
 * Whoever makes something of several files makes it in a folder of its own in here and moves it to its place when it is
 * complete. Nobody sees what is in here, and what a crash leaves is cleared at the next start.
 */
export const unfinishedFolder = '/.unfinished'
