import type { FileService } from '@/platform/files/files'
import { uniqueName } from '@/platform/files/uniqueName'
import type { Session } from '../session'

/** Writes a photo into the account's folder under a name of its own, and answers its path. */
export async function keepPicture(
  { account }: Pick<Session, 'account'>,
  files: FileService,
  photo: Blob,
): Promise<string> {
  const day = new Date().toISOString().slice(0, 10)
  const path = `${account}/Data/Media/${uniqueName(`${day}.jpg`)}`
  await files.write(path, photo)
  return path
}
