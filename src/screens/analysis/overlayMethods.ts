/*
 * A table that ties each overlay analysis to its label, its icon, the engine call that runs it and
 * the kind of data it takes as source. Clip, erase, intersect and identity take `any`; union, XOR
 * and update take `regions`.
 */
import type { getThemeAssets } from '@/assets'
import { OAnalyst } from '@/bridge/EngineBridge'
import type { LanguagePack } from '@/language'
import { hasShapes, isRegions, type KindTest, mayHaveRegions } from './datasets'

const any = { isWanted: hasShapes }
/**
 * In a form of useDatasets, `isSure` decides what is proposed first, while whatever passes
 * mayHaveRegions can still be chosen.
 */
const regions = { isWanted: mayHaveRegions, isSure: isRegions }

interface OverlayMethod {
  key: keyof LanguagePack['Analyst_Methods']
  icon: keyof ReturnType<typeof getThemeAssets>['analyst']
  run: typeof OAnalyst.clip
  /** What regions can be laid over. */
  source: { isWanted: KindTest; isSure?: KindTest }
}

/** All ways to lay regions over other data. */
export const overlayMethods: readonly OverlayMethod[] = [
  { key: 'CLIP', icon: 'analysis_overlay_clip', run: OAnalyst.clip, source: any },
  { key: 'UNION', icon: 'analysis_overlay_union', run: OAnalyst.union, source: regions },
  { key: 'ERASE', icon: 'analysis_overlay_erase', run: OAnalyst.erase, source: any },
  { key: 'INTERSECT', icon: 'analysis_overlay_intersect', run: OAnalyst.intersect, source: any },
  { key: 'IDENTITY', icon: 'analysis_overlay_identity', run: OAnalyst.identity, source: any },
  { key: 'XOR', icon: 'analysis_overlay_xor', run: OAnalyst.xOR, source: regions },
  { key: 'UPDATE', icon: 'analysis_overlay_update', run: OAnalyst.update, source: regions },
]
