import type { FileService } from './files'

/** Files of a worker that was ended stay locked for a moment, on a busy device for some seconds. */
export async function removeOnceFree(files: FileService, folder: string): Promise<void> {
  for (let turn = 0; turn < 600; turn++)
    try {
      return await files.remove(folder)
    } catch {
      await new Promise((resolve) => setTimeout(resolve, 100))
    }
}
