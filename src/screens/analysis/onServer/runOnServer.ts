/*
 * Starts an analysis with the server address from the store, waits for its callback and opens the
 * datasources it names on the map. Then the newest layer is shown, the app goes back and the
 * success is told; `done` comes last. A failure of the analysis or of opening its datasources is
 * told to the user and ends the run without `done`.
 */
import { EngineType, type OAnalyst, OMap } from '@/bridge/EngineBridge'
import { longWork } from '@/components/longWork'
import { words } from '@/language'
import { store } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { showOutcome, tellFailure } from '@/utils/whyFailed'
import { whyNotOnline } from '@/utils/whyNotOnline'
import { showResult } from '../runAnalysis'

type Analyse = typeof OAnalyst.densityOnline
type Outcome = Parameters<NonNullable<Parameters<Analyse>[2]>>[0]

/** Has the GIS server in use do an analysis. What it made becomes layers of the open map. */
export async function runOnServer(analyse: Analyse, order: object, done?: () => void): Promise<void> {
  const { ANALYZING_FAILED, ANALYSIS_SUCCESS, BEING_ANALYZED } = words().Analyst_Prompt
  const { ip, port } = store.getState().online.tolvikData
  try {
    const outcome = await longWork(
      BEING_ANALYZED,
      (work) =>
        new Promise<Outcome>((resolve, reject) => {
          // The result comes through the callback; the returned promise serves here for its
          // failure. An abort rejects as well, so the wait can't outlast it.
          work.signal.addEventListener('abort', reject)
          analyse({ ip, port }, order, resolve, work).catch(reject)
        }),
    )
    if (!outcome) return
    if (!outcome.result) return showOutcome(ANALYZING_FAILED, outcome.error || whyNoAnswer(outcome))
    for (const server of outcome.datasources) {
      // 'a/b/Result' gives 'Result'. Without a slash the whole text stays, as -1 + 1 is 0.
      const alias = server.slice(server.lastIndexOf('/') + 1)
      await OMap.openDatasource({ server, engineType: EngineType.Rest, alias }, 0)
    }
  } catch (error) {
    return tellFailure(ANALYZING_FAILED, error, whyNoAnswer(error as Error & { code?: string }))
  }
  await showResult(true).catch((error: unknown) => console.warn(`A result can't be shown: ${error}`))
  NavigationService.goBack('AnalystListEntry')
  showOutcome(ANALYSIS_SUCCESS, '')
  done?.()
}

/**
 * 'HttpError' is the default name; a failure with a `name` property of its own replaces it, as it
 * is spread later.
 */
const whyNoAnswer = (failure: { code?: string }): string =>
  failure.code === 'timeout'
    ? words().Prompt.REQUEST_TIMEOUT
    : whyNotOnline({ name: 'HttpError', ...failure })
