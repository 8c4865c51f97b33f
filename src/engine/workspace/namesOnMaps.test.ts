/*
 * Checks which captions are gathered by dataset when saved maps and an open one show the same
 * file. The maps are written to files in memory, some are then damaged on purpose, and a single
 * call has to leave out captions that are former, default or thematic.
 */
import { expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { DatasetType } from '../codes/DatasetType'
import { newLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import type { MapDocument, MapLayer } from '../document/types'
import type { Session } from '../session'
import type { ObjectTheme } from '../theme/types'
import { namesOnMaps } from './namesOnMaps'
import { writeSavedMap } from './savedMap'

const account = '/Quorvi/User/anna'
const server = `${account}/Data/Datasource/Site.pqb`

/** A map with points that lie in a file known as "Site", by what their layers are called. */
function mapOf(name: string, captions: Record<string, string | undefined>, path = server): MapDocument {
  const map = { ...newMap(name), datasources: [{ alias: 'Site', server: path, engineType: 219 }] }
  const layers = Object.entries(captions).map(([dataset, caption]) => {
    const layer = newLayer(map, 'Site', { name: dataset, type: DatasetType.POINT })
    return { ...layer, caption: caption ?? layer.caption }
  })
  return { ...map, layers }
}

test('datasets are known by what users call them on the maps that use them, the open one as it is now', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  const save = (document: MapDocument) => writeSavedMap(files, account, document)
  // The open map is saved with another caption than it has now: "Former" in the answer would mean
  // that its file was used.
  const mapPath = await save(mapOf('Open', { marker_5: 'Former' }))
  // Wells keeps the caption that newLayer gave it, so it must not appear in the answer.
  await save(mapOf('First', { marker_5: 'Pegs', Wells: undefined }))
  await save(mapOf('Second', { marker_5: 'Stakes', marker_7: 'Lamps' }))
  // A damaged companion file must not hide the map: Stakes and Lamps are still expected.
  await files.write(`${account}/Data/Map/Second.exp`, '{"Datasources":7}')
  // A map that has other data isn't even read: a device may hold hundreds.
  await files.write(await save(mapOf('Elsewhere', {}, `${account}/Data/Datasource/Other.pqb`)), '<torn')
  await files.write(await save(mapOf('Torn', {})), '<torn')
  const open = mapOf('Open', { marker_5: 'Pegs', Tracks: 'Walks' })
  const theme = { kind: 'label' } as ObjectTheme
  // The second Tracks layer has a theme, so its caption is left out and Walks stays alone.
  const layers = [...open.layers, { ...open.layers[1], caption: 'Who walked', theme } as MapLayer]
  const document: MapDocument = { ...open, layers }
  const session = { account, mapPath, document }
  expect(await namesOnMaps(session as Session, files, server)).toEqual({
    marker_5: ['Pegs', 'Stakes'],
    marker_7: ['Lamps'],
    Tracks: ['Walks'],
  })
  // Torn is the one map that is read and fails; reading Elsewhere would add a second warning.
  expect(warn).toHaveBeenCalledOnce()
})
