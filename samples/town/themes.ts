import { DatasetType } from '@/engine/codes/DatasetType'
import { RangeMode } from '@/engine/codes/RangeMode'
import type { MapLayer } from '@/engine/document/types'
import { colorSchemes, colorsOf } from '@/engine/theme/colorSchemes'
import type { ColorScheme, RangeClasses } from '@/engine/theme/types'
import { layer, layers } from './looks'

/** Classes between bounds that people would name. */
function classes(scheme: ColorScheme, breaks: readonly number[]): RangeClasses {
  const items = colorsOf(scheme, breaks.length + 1).map((color) => ({ color, visible: true }))
  return { items, breaks, scheme, mode: RangeMode.CUSTOMINTERVAL }
}

/** The town's layers, some of them hidden or replaced. */
const townWith = (others: Record<string, readonly MapLayer[]>) =>
  layers.flatMap((each) => others[each.caption] ?? [each])

/** Old houses are dark: where the town began is seen at once. */
const fromDarkToPale: ColorScheme = {
  kind: 'ordered',
  colors: colorSchemes.range.EA_Oranges.colors.toReversed(),
}

/** How densely people live, and how old they are. */
const residents: MapLayer[] = [
  {
    ...layer('Blocks', DatasetType.REGION, 'Ages', { filter: 'population > 0', until: 40_000 }),
    theme: {
      kind: 'graph',
      fields: ['age0_17', 'age18_64', 'age65'],
      form: 'ring',
      growth: 'squareRoot',
      size: 9,
      greatest: 384,
      scheme: { kind: 'distinct', colors: ['#F9C22E', '#E4572E', '#5B2A86'] },
    },
  },
  ...townWith({
    Names: [],
    Places: [],
    Trees: [],
    Buildings: [],
    Parcels: [],
    Paths: [],
    Quarters: [
      {
        ...layer('Blocks', DatasetType.REGION, 'Residents per hectare', { border: '#FFFFFF' }),
        theme: {
          kind: 'range',
          field: 'density',
          classes: classes(colorSchemes.range.DF_Blues, [1, 25, 50, 75, 100]),
        },
      },
    ],
  }),
]

/** When each house was built. */
const ages: MapLayer[] = townWith({
  Places: [],
  Trees: [],
  Buildings: [
    {
      ...layer('Buildings', DatasetType.REGION, 'Year of construction', { border: '#6B3A2A' }),
      theme: {
        kind: 'range',
        field: 'year',
        classes: classes(fromDarkToPale, [1800, 1900, 1945, 1970, 2000]),
      },
    },
  ],
})

/** Thematic maps of the town. */
export const thematicMaps: Record<string, MapLayer[]> = {
  'Tovela, residents': residents,
  'Tovela, age of the houses': ages,
}
