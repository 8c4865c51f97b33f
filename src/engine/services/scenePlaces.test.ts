/*
 * Runs one search-and-route story twice, with the same two roads supplied once as a packed network
 * file and once as line objects of a dataset. The steps depend on each other: the listener must be
 * set before the search, the search fills the list that the saved indexes refer to, and both ends
 * must be saved before a way is asked for. Stubbed tools record what is drawn and shown, so no
 * real stage is needed.
 */
import { expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { FieldType } from '../codes/FieldType'
import { plainField } from '../data/plainField'
import { DatasetType, openTestMap } from '../edit/testMap'
import { buildNetwork } from '../roads/buildNetwork'
import { packNetwork } from '../roads/Network'
import type { Drawing } from '../scene/Drawing'
import type { SceneStage } from '../scene/types'
import { createSceneSession } from '../session/createSceneSession'
import { createSideWork } from '../worker/sideWork'
import type { SceneTools } from './SceneTools'
import { createScenePlaceOperations, type ScenePlace } from './scenePlaces'

const place = (name: string, x: number, y: number) => ({
  geometry: { type: 'Point' as const, coordinates: [x, y] },
  values: { name },
})

/**
 * The two roads meet at a right angle here, so a way that follows them has to pass this point,
 * while a straight line between the schools would miss it.
 */
const crossing = [10.005, 50]
const lines = [
  { positions: [[10, 50], crossing], road: 'Main Street' },
  { positions: [crossing, [10.005, 50.005]], road: 'Oak Avenue' },
]

test.each(['a road network', 'road lines'])(
  'places of the scene are found, flown to and joined by a way over %s',
  async (roads) => {
    const objects = lines.map(({ positions, road }) => ({
      geometry: { type: 'LineString' as const, coordinates: positions },
      values: { RoadName: road },
    }))
    const { session, startSideWorker } = await openTestMap([
      {
        name: 'Places',
        type: DatasetType.POINT,
        fields: [plainField('name', FieldType.TEXT)],
        objects: [
          place('North school', 10.005, 50.0049),
          place('West school', 10.0001, 50.0002),
          place('Far school', 10.5, 50),
        ],
      },
      {
        name: 'Roads',
        type: DatasetType.LINE,
        fields: [plainField('RoadName', FieldType.TEXT)],
        objects: roads === 'road lines' ? objects : [],
      },
    ])
    // In the network run the Roads dataset stays empty, so a way can come from nothing but this
    // file.
    const files = new DeviceFiles(memoryStore()) as unknown as FileService
    if (roads === 'a road network')
      await files.write(`${session.account}/Data/Datasource/Town.onm`, packNetwork(buildNetwork({ lines })))

    const scene = createSceneSession()
    const show = vi.fn()
    scene.setStage({ middle: () => [10, 50, 0] } as Partial<SceneStage> as SceneStage)
    // Holds the latest drawings of a group, as a later draw under the same name replaces the
    // earlier one.
    const drawn = new Map<string, readonly Drawing[]>()
    const tools = {
      onEnd: () => {},
      hands: async () => ({ show }),
      draw: (group: string, drawings: readonly Drawing[]) => drawn.set(group, drawings),
    } as unknown as SceneTools
    const places = createScenePlaceOperations(
      session,
      scene,
      tools,
      files,
      createSideWork(session.data, files, startSideWorker),
    )
    let found: ScenePlace[] = []
    await places.setPointSearchListener({
      callback: (next) => {
        found = next
      },
    })

    await places.pointSearch('school')
    // Nearest to the middle at 10, 50 comes first. West school lies about 7 m east and 22 m north
    // of it, hence 23m; beyond 1000 m the text changes to kilometres.
    expect(found.map(({ pointName, distance }) => [pointName, distance])).toEqual([
      ['West school', '23m'],
      ['North school', '652m'],
      ['Far school', '35.85km'],
    ])
    expect(await places.toLocationPoint(found[1]!)).toBe(true)
    expect(show).toHaveBeenLastCalledWith([[10.005, 50.0049, 0]])

    // Index 0 is West school and 1 is North school, by the order of the search result above.
    await places.savePoint(0, 'firstPoint')
    await places.savePoint(1, 'secondPoint')
    expect(await places.navigationLine()).toBe(true)
    const [way] = drawn.get('way')!
    expect(way!.positions).toContainEqual([...crossing, 0])

    // No road leads there, and what is drawn stays true.
    await places.savePoint(2, 'secondPoint')
    expect(await places.navigationLine()).toBe(false)
    // Compares by identity: a failed search must not even redraw the same line.
    expect(drawn.get('way')![0]).toBe(way)
  },
)
