/**
 * Whatever gets another name takes along all that knows it by the former one. What is to be done is noted before, so that a
 * device that dies in between finishes it at its next start.
 */
import { allDone } from '@/platform/allDone'
import type { FileService } from '@/platform/files/files'
import { createQueue } from '@/platform/queue'
import { movePictureDrafts } from '../collect/pictureDrafts'
import { moveTracks } from '../collect/Tracks'
import { moveMapData } from '../document/moveMapData'
import { forgetField, renameField } from '../document/renameField'
import { moveSceneData, renameSceneField } from '../document/sceneData'
import type { MapDocument } from '../document/types'
import { moveEdits } from '../edit/EditDrafts'
import { noteFieldName } from '../edit/fieldNames'
import { moveNetworks } from '../roads/networkFiles'
import type { SceneDocument } from '../scene/types'
import type { Session } from '../session'
import { datasetMoved } from '../session/lastingRef'
import { changeMaps, changeSavedMaps } from './changeMaps'
import { changeSavedScenes, changeScenes } from './changeScenes'
import { changeMapDrafts } from './MapDrafts'
import { type NameNote, type NewName, noteName } from './nameNotes'

/** One name after the other: the next one finds maps that know the last. */
const inTurn = createQueue()

/** `give` gives something another name, and all of the account that knows it follows. */
export const giveName = (
  session: Session,
  files: FileService,
  name: NewName,
  give: () => Promise<unknown>,
): Promise<void> =>
  inTurn(async () => {
    const note = await noteName(files, { account: session.account, name })
    const strike = () =>
      files.remove(note).catch((error: unknown) => console.warn(`A name is looked at once more: ${error}`))
    try {
      await give()
    } catch (error) {
      await strike()
      throw error
    }
    await follow(session, files, name).then(strike, (error: unknown) =>
      console.error('Not everything knows a new name yet: the next start goes on with it', error),
    )
  })

function follow(session: Session, files: FileService, name: NewName): Promise<void> {
  const documents = () => [
    changeMaps(session, files, inMap(name)),
    changeScenes(session, files, inScene(name)),
  ]
  if ('field' in name) {
    const { of, from, to } = name.field
    if (to) noteFieldName(session, of, from, to)
    return allDone(documents())
  }
  const { account } = session
  const atRest = [movePictureDrafts, moveNetworks].map((move) => move(files, account, name.move))
  // Whoever hears of the changed map finds the dataset under its new name.
  return allDone([datasetMoved(session, name.move), ...documents(), ...atRest])
}

/** The same where nothing is open. */
export function followAtRest(files: FileService, { account, name }: NameNote): Promise<void> {
  const works = [
    ...[changeSavedMaps, changeMapDrafts].map((change) => change(files, account, inMap(name))),
    changeSavedScenes(files, account, inScene(name)),
  ]
  if ('field' in name) return allDone(works)
  const places = [moveEdits, moveTracks, movePictureDrafts, moveNetworks]
  return allDone([...works, ...places.map((move) => move(files, account, name.move))])
}

const inMap = (name: NewName) => (document: MapDocument) => {
  if ('move' in name) return moveMapData(document, name.move)
  const { of, from, to } = name.field
  return to ? renameField(document, of, from, to) : forgetField(document, of, from)
}

const inScene = (name: NewName) => (document: SceneDocument) => {
  if ('move' in name) return moveSceneData(document, name.move)
  const { of, from, to } = name.field
  return to ? renameSceneField(document, of, from, to) : document
}
