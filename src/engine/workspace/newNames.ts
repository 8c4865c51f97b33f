/**
 * Whatever gets another name takes along all that knows it by the former one. What is to be done is noted before, so that a
 * device that dies in between finishes it at its next start.
 */
import { allDone } from '@/platform/allDone'
import type { FileService } from '@/platform/files/files'
import { createQueue } from '@/platform/queue'
import { movePictureDrafts } from '../ar/Draft'
import { moveTracks } from '../collect/Tracks'
import { moveMapData } from '../document/moveMapData'
import { renameField } from '../document/renameField'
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
  if ('field' in name) noteFieldName(session, name.field.of, name.field.from, name.field.to)
  const works = [changeMaps(session, files, inMap(name)), changeScenes(session, files, inScene(name))]
  if ('field' in name) return allDone(works)
  const { account } = session
  const atRest = [movePictureDrafts, moveNetworks].map((move) => move(files, account, name.move))
  return allDone([datasetMoved(session, name.move), ...works, ...atRest])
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

const inMap = (name: NewName) => (document: MapDocument) =>
  'move' in name
    ? moveMapData(document, name.move)
    : renameField(document, name.field.of, name.field.from, name.field.to)

const inScene = (name: NewName) => (document: SceneDocument) =>
  'move' in name
    ? moveSceneData(document, name.move)
    : renameSceneField(document, name.field.of, name.field.from, name.field.to)
