import { files } from './files'

/** Writes what a server sends into a file, which appears when it is complete. */
export async function writeAnswer(path: string, { body }: Response): Promise<void> {
  const id = await files.beginWrite(path)
  try {
    if (body) for await (const block of body) await files.writeBlock(id, block)
    await files.endWrite(id)
  } finally {
    await files.cancelWrite(id)
  }
}
