/** What nobody has foreseen may end one answer, never everybody's work. */
export function outliveFaults() {
  // A log that leads nowhere any more would be the next fault, again and again.
  for (const log of [process.stdout, process.stderr]) log.on('error', () => {})
  process.on('uncaughtException', (error) => console.error('A fault that should be mended:', error))
}
