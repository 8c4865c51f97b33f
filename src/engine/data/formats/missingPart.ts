import { extension } from '@/platform/files/path'
import { contentOf } from './workFiles'

interface GivenFile {
  name: string
  path: string
}

/** Fields are announced within so many bytes. */
const headSize = 1 << 16

/** Name of the file with the attributes, where it should lie beside the given one and doesn't. */
export async function missingPart(
  kind: string,
  name: string,
  files: GivenFile[],
): Promise<string | undefined> {
  const ending = { shp: 'dbf', mif: 'mid' }[kind]
  if (!ending || files.some((file) => extension(file.name) === ending)) return undefined
  if (kind === 'mif') {
    const file = await contentOf(files.find((each) => each.name === name)!.path)
    if (!/^\s*columns\s+[1-9]/im.test(await file.slice(0, headSize).text())) return undefined
  }
  return name.replace(/[^.]*$/, ending)
}
