import type { FileService } from '@/platform/files/files'

/** The file beside a datasource that holds what can be made again from it. */
export function companionOf(path: string): string {
  return path.replace(/\.[^./]*$/, '.pqd')
}

/** Copies a datasource, and its companion where there is room for that too. */
export async function copyDatasource(files: FileService, from: string, to: string): Promise<void> {
  await files.copy(from, to)
  const companion = companionOf(from)
  if (await files.exists(companion)) await files.copy(companion, companionOf(to)).catch(() => {})
}
