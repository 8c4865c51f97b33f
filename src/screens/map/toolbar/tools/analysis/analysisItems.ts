import { getThemeAssets } from '@/assets'
import { type LanguagePack, words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { ToolbarItem } from '../../FunctionModule'

type Entry = readonly [
  key: keyof LanguagePack['Analyst_Modules'],
  image: keyof ReturnType<typeof getThemeAssets>['analyst'],
  page: string,
  type: string,
]

const entries: readonly Entry[] = [
  ['OPTIMAL_PATH', 'analysis_shortestpath', 'LocalAnalystView', 'MAP_ANALYSIS_OPTIMAL_PATH'],
  [
    'CONNECTIVITY_ANALYSIS',
    'analysis_connectivity',
    'LocalAnalystView',
    'MAP_ANALYSIS_CONNECTIVITY_ANALYSIS',
  ],
  ['FIND_TSP_PATH', 'analysis_traveling', 'LocalAnalystView', 'MAP_ANALYSIS_FIND_TSP_PATH'],
  ['BUFFER_ANALYST_SINGLE', 'analysis_buffer', 'BufferAnalystView', 'single'],
  ['BUFFER_ANALYST_MULTIPLE', 'analysis_multibuffer', 'BufferAnalystView', 'multiple'],
  ['OVERLAY_ANALYSIS', 'analysis_overlay', 'AnalystListEntry', 'MAP_ANALYSIS_OVERLAY_ANALYSIS'],
  ['THIESSEN_POLYGON', 'analysis_thiessen', 'ReferenceAnalystView', 'MAP_ANALYSIS_THIESSEN_POLYGON'],
  [
    'INTERPOLATION_ANALYSIS',
    'analysis_interpolation',
    'InterpolationAnalystView',
    'MAP_ANALYSIS_INTERPOLATION_ANALYSIS',
  ],
  ['ONLINE_ANALYSIS', 'analysis_online', 'AnalystListEntry', 'MAP_ANALYSIS_ONLINE_ANALYSIS'],
]

/** Each opens a page of its own, which gets the type and the text of its item. */
export const analysisItems = (): ToolbarItem[] =>
  entries.map(([key, image, page, type]) => {
    const title = words().Analyst_Modules[key]
    return {
      ...{ key, title, size: 'large' as const, image: getThemeAssets().analyst[image] },
      action: () => NavigationService.navigate(page, { type, title }),
    }
  })
