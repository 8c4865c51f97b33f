import type { MapScreen } from '../map/MapScreen'

/** What the tools of a scene may ask of the screen that shows it. */
export interface SceneScreen
  extends Pick<
    MapScreen,
    'showFullMap' | 'existFullMap' | 'setContainerLoading' | 'showMeasureResult' | 'setInputDialogVisible'
  > {
  /** Opens a scene in place of the open one; with an address, it comes from a server, and without a name it is new. False: all is as before. */
  openScene(name: string, server?: string): Promise<boolean>
}

/** What the screen of a scene is opened with. */
export interface Map3DParams {
  /** The scene; without one, the user chooses. */
  name?: string
  /** The kind of map module, from the tabs. All scenes have the same. */
  type?: string
}
