import type { getThemeAssets } from '@/assets'
import { OAnalyst } from '@/bridge/EngineBridge'
import type { LanguagePack } from '@/language'
import { isLines, isPoints, isRegions, type KindTest } from './datasets'

const isPlain: KindTest = (dataset) => isPoints(dataset) || isLines(dataset) || isRegions(dataset)

interface OverlayMethod {
  key: keyof LanguagePack['Analyst_Methods']
  icon: keyof ReturnType<typeof getThemeAssets>['analyst']
  run: typeof OAnalyst.clip
  /** What regions can be laid over. */
  source: KindTest
}

/** All ways to lay regions over other data. */
export const overlayMethods: readonly OverlayMethod[] = [
  { key: 'CLIP', icon: 'analysis_overlay_clip', run: OAnalyst.clip, source: isPlain },
  { key: 'UNION', icon: 'analysis_overlay_union', run: OAnalyst.union, source: isRegions },
  { key: 'ERASE', icon: 'analysis_overlay_erase', run: OAnalyst.erase, source: isPlain },
  { key: 'INTERSECT', icon: 'analysis_overlay_intersect', run: OAnalyst.intersect, source: isPlain },
  { key: 'IDENTITY', icon: 'analysis_overlay_identity', run: OAnalyst.identity, source: isPlain },
  { key: 'XOR', icon: 'analysis_overlay_xor', run: OAnalyst.xOR, source: isRegions },
  { key: 'UPDATE', icon: 'analysis_overlay_update', run: OAnalyst.update, source: isRegions },
]
