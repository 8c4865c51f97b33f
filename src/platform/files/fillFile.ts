import type { FileWriter } from './FileStore'

/**
 * Writes into an open file and closes it, whatever happens. Of two failures the first one is told: what found no room can't be
 * closed properly either.
 */
export async function fillFile(
  writer: FileWriter,
  fill: (writer: FileWriter) => Promise<unknown>,
): Promise<void> {
  try {
    await fill(writer)
  } catch (error) {
    await writer.close().catch(() => {})
    throw error
  }
  await writer.close()
}
