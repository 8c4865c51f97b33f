/*
 * Turns a fixed table of analyses into toolbar items. Each entry names a text, an image and a
 * function that opens a page, and three small helpers make that function for entries sharing a
 * page. The item's title is also handed to that function, so most pages are headed like their
 * button.
 */
import { getThemeAssets } from '@/assets'
import { type LanguagePack, words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { ToolbarItem } from '../../FunctionModule'

/**
 * The first two are keys and not values, so the compiler rejects an entry whose text or image
 * doesn't exist.
 */
type Entry = readonly [
  key: keyof LanguagePack['Analyst_Modules'],
  image: keyof ReturnType<typeof getThemeAssets>['analyst'],
  open: (title: string) => void,
]

/**
 * Taken once, when the module loads: replacing NavigationService.navigate afterwards, as a spy
 * does, has no effect on these entries.
 */
const { navigate } = NavigationService
const onNetwork = (type: string) => (title: string) => navigate('LocalAnalystView', { type, title })
/**
 * Ignores the title it is called with; the page gets only 'single' or 'multiple'.
 */
const aroundObjects = (type: 'single' | 'multiple') => () => navigate('BufferAnalystView', { type })
const oneOf = (type: string) => (title: string) => navigate('AnalystListEntry', { type, title })

const entries: readonly Entry[] = [
  ['OPTIMAL_PATH', 'analysis_shortestpath', onNetwork('MAP_ANALYSIS_OPTIMAL_PATH')],
  ['CONNECTIVITY_ANALYSIS', 'analysis_connectivity', onNetwork('MAP_ANALYSIS_CONNECTIVITY_ANALYSIS')],
  ['FIND_TSP_PATH', 'analysis_traveling', onNetwork('MAP_ANALYSIS_FIND_TSP_PATH')],
  ['BUFFER_ANALYST_SINGLE', 'analysis_buffer', aroundObjects('single')],
  ['BUFFER_ANALYST_MULTIPLE', 'analysis_multibuffer', aroundObjects('multiple')],
  ['OVERLAY_ANALYSIS', 'analysis_overlay', oneOf('MAP_ANALYSIS_OVERLAY_ANALYSIS')],
  [
    'THIESSEN_POLYGON',
    'analysis_thiessen',
    (title) => navigate('ReferenceAnalystView', { type: 'MAP_ANALYSIS_THIESSEN_POLYGON', title }),
  ],
  [
    'INTERPOLATION_ANALYSIS',
    'analysis_interpolation',
    (title) => navigate('InterpolationAnalystView', { type: 'MAP_ANALYSIS_INTERPOLATION_ANALYSIS', title }),
  ],
  ['ONLINE_ANALYSIS', 'analysis_online', oneOf('MAP_ANALYSIS_ONLINE_ANALYSIS')],
]

/** Each opens a page of its own. */
export const analysisItems = (): ToolbarItem[] =>
  entries.map(([key, image, open]) => {
    // Looked up at each call of analysisItems, so after a change of language the items must be
    // made again.
    const title = words().Analyst_Modules[key]
    return {
      ...{ key, title, size: 'large' as const, image: getThemeAssets().analyst[image] },
      action: () => open(title),
    }
  })
