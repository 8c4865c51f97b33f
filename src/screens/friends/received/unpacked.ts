import { files } from '@/platform/files/files'
import { removeOnceFree } from '@/platform/files/removeOnceFree'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'

/** Unpacks an archive from somebody else into a folder of its own, which is gone when the work has ended. */
export async function unpacked<Answer>(
  archive: string,
  work: (folder: string) => Promise<Answer>,
): Promise<Answer> {
  const folder = `${unfinishedFolder}/chat-${crypto.randomUUID()}`
  try {
    await files.unzip(archive, folder)
    return await work(folder)
  } finally {
    void removeOnceFree(files, folder)
  }
}
