import { aggregationColorSchemes, graphColorSchemes } from '@/constants/colorSchemes'
import { iconTable } from './iconTable'
import { type Picture, rampPicture } from './picture'
import publicIcons from './publicIcons.json'

type Underscored<Name> = Name extends `${infer Before}${' ' | '-'}${infer After}`
  ? `${Before}_${Underscored<After>}`
  : Name

function previews<Name extends string>(schemes: Record<Name, readonly string[]>, isSmooth: boolean) {
  const table: Record<string, Picture> = {}
  for (const [name, colours] of Object.entries<readonly string[]>(schemes)) {
    table[name.replaceAll(/[ -]/g, '_')] = rampPicture(colours, isSmooth)
  }
  return table as Readonly<Record<Underscored<Name> & string, Picture>>
}

const assets = Object.assign(iconTable(publicIcons), {
  theme: {
    graphColorScheme: previews(graphColorSchemes, false),
    aggregationColorScheme: previews(aggregationColorSchemes, true),
  },
})

/** Pictures that are the same under every theme. */
export const getPublicAssets = () => assets
