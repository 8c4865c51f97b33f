/**
 * Loads something at its first use and keeps it. Some parts reach the device last: what can't be loaded yet is tried again
 * at the next use.
 */
export function loadOnce<Part>(load: () => Promise<Part>): () => Promise<Part> {
  let loaded: Promise<Part> | undefined
  return () => {
    loaded ??= load().catch((error) => {
      loaded = undefined
      throw error
    })
    return loaded
  }
}
