import { colorSchemes, type ThemeColors } from '@/bridge/EngineBridge'
import { iconTable } from './iconTable'
import { type Picture, rampPicture } from './picture'
import publicIcons from './publicIcons.json'

type Underscored<Name> = Name extends `${infer Before}${' ' | '-'}${infer After}`
  ? `${Before}_${Underscored<After>}`
  : Name

/** Each drawn when it is first seen, out of the same colours as the map. */
function previews<Name extends string>(schemes: Record<Name, ThemeColors>) {
  const table = {}
  for (const [name, { kind, colors }] of Object.entries<ThemeColors>(schemes))
    Object.defineProperty(table, name.replaceAll(/[ -]/g, '_'), {
      enumerable: true,
      get: () => rampPicture(colors, kind !== 'distinct'),
    })
  return table as Readonly<Record<Underscored<Name> & string, Picture>>
}

const assets = Object.assign(iconTable(publicIcons), {
  theme: {
    rangeColorScheme: previews(colorSchemes.range),
    uniqueColorScheme: previews(colorSchemes.unique),
    graphColorScheme: previews(colorSchemes.graph),
    aggregationColorScheme: previews(colorSchemes.heatMap),
  },
})

/** Pictures that are the same under every theme. */
export const getPublicAssets = () => assets
