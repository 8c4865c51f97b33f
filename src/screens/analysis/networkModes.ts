/*
 * Ties each network analysis to the choices offered for it, where a choice joins a label, an image
 * and the touch type that the next tap gets. The same table decides which codes count as a network
 * analysis, so an entry added here also changes what `isNetworkAnalysis` answers.
 */
import type { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { TouchType } from '@/constants/TouchType'
import type { LanguagePack } from '@/language'

/** A choice of what the next tap on the map places. */
export interface NetworkMode {
  label: keyof LanguagePack['Analyst_Labels']
  image: keyof ReturnType<typeof getThemeAssets>['analyst']
  touch: TouchType
}

const add: NetworkMode[] = [
  { label: 'ADD_STATIONS', image: 'analysis_stop', touch: TouchType.ADD_STATIONS },
  { label: 'ADD_BARRIER_NODES', image: 'analysis_barrier', touch: TouchType.ADD_BARRIER_NODES },
]

const ends: NetworkMode[] = [
  { label: 'SET_AS_START_STATION', image: 'analysis_startpoint', touch: TouchType.SET_AS_START_STATION },
  { label: 'SET_AS_END_STATION', image: 'analysis_endpoint', touch: TouchType.SET_AS_END_STATION },
]

/** The analyses of a network, by their code. */
export const networkModes: Readonly<Record<string, readonly NetworkMode[]>> = {
  [ConstToolType.MAP_ANALYSIS_OPTIMAL_PATH]: add,
  [ConstToolType.MAP_ANALYSIS_CONNECTIVITY_ANALYSIS]: ends,
  [ConstToolType.MAP_ANALYSIS_FIND_TSP_PATH]: add,
}

/**
 * Property keys are compared as text, so a code given as a number finds its entry too.
 */
export const isNetworkAnalysis = (type: string | number = ''): boolean => type in networkModes
