import { extension } from '@/platform/files/path'

/** By the place of the kind in the menu. */
const kinds = ['shp prj mif tab tif img sit xml', 'shp prj', 'mif', 'tab', 'tif img sit', 'xml'].map((kind) =>
  kind.split(' '),
)

/** The files that an entry of one of the two menus leaves: the first has kinds, the second patterns such as "*.tif". */
export function filesOfKind<File extends { name: string }>(
  files: readonly File[],
  menu: number,
  place: number,
  entry: string,
): readonly File[] {
  const endings = menu === 0 ? (kinds[place] ?? []) : [entry.replace('*.', '')]
  return files.filter(({ name }) => endings.includes(extension(name)))
}
