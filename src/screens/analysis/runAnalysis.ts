import { type AnalysisWork, OMap } from '@/bridge/EngineBridge'
import { longWork } from '@/components/longWork'
import { words } from '@/language'
import { newestLayer } from '@/screens/layers/newestLayer'
import { getLayers, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { PageName } from '@/utils/navigation/pages'
import { showOutcome, tellFailure, usualReasons } from '@/utils/whyFailed'

interface Run {
  start(work: AnalysisWork): Promise<boolean | { result: boolean }>
  /** Closes after a success, with all pages above it. */
  page: PageName
  /** False: the result isn't put on the map, so the view stays. */
  isShown?: boolean
  /** What failures mean to the user here, by their name. */
  reasons?: Record<string, string>
  /** Runs after a success. */
  done?: () => void
}

/** Runs an analysis. The user sees how far it is and may stop it; its result is what the map then shows. */
export async function runAnalysis({ start, page, isShown = true, reasons, done }: Run): Promise<void> {
  const { ANALYSING, ANALYSIS_SUCCESS, ANALYSIS_FAIL } = words().Analyst_Prompt
  let leftOut = 0
  const onLeftOut = (count: number) => {
    leftOut = count
  }
  try {
    const answer = await longWork(ANALYSING, (signs) => start({ ...signs, onLeftOut }))
    if (answer === undefined) return
    if (!(typeof answer === 'object' ? answer.result : answer)) return showOutcome(ANALYSIS_FAIL, '')
  } catch (error) {
    return tellFailure(ANALYSIS_FAIL, error, whyNotAnalysed(error as Error, reasons))
  }
  await showResult(isShown).catch((error: unknown) => console.warn(`A result can't be shown: ${error}`))
  NavigationService.goBack(page)
  showOutcome(ANALYSIS_SUCCESS, leftOut > 0 ? `${words().Application.LEFT_OUT} ${leftOut}` : '')
  done?.()
}

/** The map goes to what can be seen of it, so first without the menu. */
export async function showResult(isShown: boolean): Promise<void> {
  const newest = newestLayer(await store.dispatch(getLayers()))
  await GLOBAL.ToolBar?.setVisible(false)
  if (newest && isShown) await OMap.setLayerFullView(newest.path)
}

function whyNotAnalysed({ name }: Error, own?: Run['reasons']): string {
  const { Application } = words()
  const reasons: Record<string, string> = {
    ...usualReasons(),
    BadValue: Application.NOTHING_CAME_OUT,
    WrongKind: Application.NO_FITTING_SHAPES,
    ...own,
  }
  return reasons[name] ?? ''
}
