/*
 * Asks tools fetched through toolNamed for their data, menus and actions, with OMap, navigation
 * and an open scene replaced by fakes. Before each test a new ToolBarShell is attached and put
 * into GLOBAL.toolBox, while the store and the mock functions are made once and shared by the
 * cases. The last test leaves the tools aside and checks how initCollectorDatasource names its
 * datasource.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { setMapModule, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { initCollectorDatasource } from '../initCollectorDatasource'
import type { ScreenModule } from '../mapModule'
import type { FunctionModule, ToolbarItem } from './FunctionModule'
import { ToolBarShell } from './ToolBarShell'
import { toolNamed } from './toolNamed'

let shell: ToolBarShell
const changeFloorID = vi.fn()

beforeEach(() => {
  fakeService('OMap', { getCurrentFloorID: () => 'F1', openWorkspace: () => true })
  shell = new ToolBarShell()
  shell.attach({ changeFloorID })
  GLOBAL.toolBox = shell
})

const save = vi.fn(async () => true)
class Scenes {
  key = 'MAP_3D'
  ways = { save }
}

/** What only callers who know a tool by its name ask of it. */
type Actions = Record<string, (...given: unknown[]) => unknown>

// A row holds the case's title, the tool's name, what is asked of the tool and the answer. Answers
// go through toMatchObject, so an object may have more properties than the row names, but an array
// must have the same length.
test.each<[string, Parameters<typeof toolNamed>[0], (tool: FunctionModule) => unknown, unknown]>([
  [
    'offers the clouds for MAP_SHARE',
    'templateModule',
    async ({ getData }) => (await getData!('MAP_SHARE')).data,
    [{ key: 'Online' }, { key: 'Zandor' }],
  ],
  [
    'has a menu of what is adjusted in the colours of a picture',
    'toolModule',
    async ({ getMenuData }) => {
      const [, hue] = await getMenuData!('MAP_TOOL_STYLE_TRANSFER')
      await hue!.action(hue!)
      // The menu is fetched anew after hue was chosen, and asking for it must not undo that
      // choice: shell.state still has to show hue's selectKey.
      const [brightness] = await getMenuData!('MAP_TOOL_STYLE_TRANSFER')
      return [brightness!.key, hue!.key, shell.state]
    },
    ['Brightness', 'Hue', { isTouchProgress: true, selectKey: 'FCM_FH' }],
  ],
  [
    'says which floor the whole map shows',
    'toolModule',
    async ({ getData }) => {
      const { data } = await getData!('MAP_TOOLS')
      const item = (data as ToolbarItem[]).find(({ key }) => key === 'viewEntire')!
      await item.action!(item)
      return changeFloorID.mock.lastCall
    },
    ['F1'],
  ],
  [
    'saves a scene where one is open',
    'startModule',
    async ({ actions }) => {
      // The scene's key and GLOBAL.Type are both 'MAP_3D', so saveMap has a scene to find and has
      // to end in its save.
      await store.dispatch(setMapModule([Scenes as unknown as new () => ScreenModule]))
      GLOBAL.Type = 'MAP_3D'
      await (actions as Actions).saveMap!()
      return save.mock.calls.length
    },
    1,
  ],
  [
    'opens a workspace that the user chooses',
    'startModule',
    async ({ actions }) => {
      // Stands in for the page where a file is picked: it calls cb at once with a fixed path.
      const choose = (_: string, given?: object) => (given as { cb(path: string): void }).cb('/Works.ovwu')
      vi.spyOn(NavigationService, 'navigate').mockImplementation(choose)
      const given = vi.fn()
      ;(actions as Actions).openWorkspace!(given)
      ;(actions as Actions).openWorkspace!()
      // The second openWorkspace got no callback, so its path has to reach the store instead.
      // Neither call is awaited, hence the wait.
      await vi.waitFor(() => expect(store.getState().map.workspace.server).toBeTruthy())
      return [given.mock.calls, store.getState().map.workspace]
    },
    [[['/Works.ovwu']], { server: '/Works.ovwu' }],
  ],
])('%s: %s', async (_, name, ask, answer) => {
  expect(await ask(await toolNamed(name))).toMatchObject(answer as object)
})

test('what is collected next goes into a datasource of its own, also when another one was made in the same moment', async () => {
  // Only the first createDatasource rejects with this error, so lastCall below has to be a later
  // attempt, and the store must hold that attempt's alias and server.
  const taken = Object.assign(new Error('It is there'), { name: 'Exists' })
  const createDatasource = vi.fn().mockRejectedValueOnce(taken).mockResolvedValue(true)
  fakeService('ODatasource', { createDatasource })
  await initCollectorDatasource()
  const [{ alias, server }] = createDatasource.mock.lastCall as [{ alias: string; server: string }]
  expect(server).toMatch(/Customer\/Data\/Datasource\/Collection-\d+\.pqb$/)
  expect(store.getState().collection).toMatchObject({ datasourceName: alias, datasourceServer: server })
})
