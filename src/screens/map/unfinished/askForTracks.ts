/*
 * Offers objects whose collecting was cut off: go on, save or delete. Saving resumes the track in
 * the engine, submits it and stops collecting without opening the tool. If it turns out to need
 * correcting, it is opened for the user instead. The set of asked ids belongs to the caller and is
 * changed here.
 */
import { OCollector } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { getLayers, type PickedKind, store } from '@/store'
import { showOutcome, tellFailure, whyNotDrawn } from '@/utils/whyFailed'
import { mayStore } from '../CrossingQuestion'
import { datasetTitle } from '../datasetTitle'
import { whatLacks } from '../storedOrTold'
import { collectionAction } from '../toolbar/tools/collection/collectionAction'
import { dropSpareLayers } from '../toolbar/tools/collection/dropSpareLayers'
import { givePresets } from '../toolbar/tools/collection/givePresets'
import { wayOf } from '../toolbar/tools/collection/ways'
import { type Ask, questionAbout } from './ask'

type Track = Awaited<ReturnType<typeof OCollector.getUnfinishedTracks>>[number] & { purpose?: PickedKind }

/**
 * Asks about objects that were being collected, each once for as long as the map's screen is open: `asked` has their
 * ids. Answers whether one of them goes on.
 */
export async function askForTracks(ask: Ask, asked: Set<string>): Promise<boolean> {
  const { Prompt } = words()
  for (const track of await OCollector.getUnfinishedTracks()) {
    if (asked.has(track.id)) continue
    // Noted before the question is put, so a track that is waved aside isn't offered again.
    asked.add(track.id)
    const [question, goOnWith] = textsFor(track.mode)
    const answer = await ask(questionAbout(question, datasetTitle(track.dataset, track.alias), track.begun), {
      goOn: goOnWith,
      save: Prompt.SAVE_YES,
      drop: Prompt.DELETE,
    })
    if (!answer) return false
    // `keep` runs only for the answer to save. Its false leads to the same place as going on.
    if (answer === 'drop') await OCollector.discardTrack(track.id)
    else if (answer === 'goOn' || !(await keep(track))) {
      // The track is in use again. If it is cut off once more, it may be asked about once more.
      asked.delete(track.id)
      await goOn(track)
      return true
    }
  }
  return false
}

/**
 * An unknown mode has neither kind nor method and gets the texts for a track. The method is looked
 * at first, so a drawn point counts as a drawing, not as a position.
 */
function textsFor(mode: number): [question: string, goOn: string] {
  const texts = words().Application
  const { kind, method } = wayOf(mode) ?? {}
  if (method === 'pointDraw' || method === 'freeDraw') return [texts.DRAWING_UNFINISHED, texts.DRAWING_GO_ON]
  if (kind === 'point') return [texts.POSITION_UNFINISHED, texts.POSITION_GO_ON]
  return [texts.TRACK_UNFINISHED, texts.TRACK_GO_ON]
}

async function goOn(track: Track): Promise<void> {
  try {
    await collectionAction.resumeTrack(track)
  } catch (error) {
    tellFailure(words().Prompt.EDIT_FAILED, error, whyNotDrawn(error))
  }
}

/** Stores the object unseen. False when its user wants to correct it first. */
async function keep({ id, mode, purpose }: Track): Promise<boolean> {
  const { SAVE_SUCCESSFULLY, SAVE_FAILED } = words().Prompt
  let isKept = false
  let reason = ''
  try {
    await OCollector.resumeTrack(id)
    // Leaves before `stopCollect`: the track goes on in the tool, so collecting must not be ended
    // here.
    if (!(await mayStore(OCollector.isCrossed))) return false
    await givePresets(purpose?.field?.map(({ $ = {} }) => $))
    isKept = await OCollector.submit()
    // The engine gives no reason when it refuses, so one is derived from the kind of object.
    if (!isKept) reason = whatLacks(wayOf(mode)?.kind ?? 'point')
  } catch (error) {
    console.error(`A track can't be stored: ${error}`)
    reason = whyNotDrawn(error)
  }
  // Runs after success, refusal and error alike, so that no resumed track stays behind when the
  // next one is asked about.
  await OCollector.stopCollect()
  showOutcome(isKept ? SAVE_SUCCESSFULLY : SAVE_FAILED, reason)
  // Spare layers go first, so that the store then reads the list without them.
  await dropSpareLayers()
  await store.dispatch(getLayers())
  // True even when storing failed: the user has been told, and the next track can be asked about.
  return true
}
