import { CommonActions } from '@react-navigation/native'
import { engine } from '../../src/bridge/engine'
import { glb } from '../../src/engine/scene/glb'
import { takeCamera } from '../../src/platform/camera'
import { files } from '../../src/platform/files/files'
import { NavigationService } from '../../src/utils/navigation/NavigationService'
import type { PageName } from '../../src/utils/navigation/pages'
import { openLensPages } from './parts/lensPages'

/** What stands in the camera's picture, on pages as the application opens them. */
const things = {
  async start(language?: Parameters<typeof openLensPages>[0]) {
    await engine()
    await openLensPages(language)
  },
  /** Also with a place for pages that need none. */
  open: (page: PageName, params?: object) =>
    NavigationService.getTopLevelNavigator()?.dispatch(CommonActions.navigate(page, params)),
  /** Another application takes the camera. */
  loseCamera: () => takeCamera(() => {}),
  keep: (path: string, content: Blob) => files.write(path, content),
  /** A model of one's own: a plate of this colour. */
  async keepModel(color: [number, number, number]) {
    const corners = new Float32Array([-1, 0, -1, 1, 0, -1, 1, 0, 1, -1, 0, 1])
    const colors = new Uint8Array(Array.from({ length: 4 }, () => [...color, 255]).flat())
    const plate = glb(corners, colors, new Float32Array(4), new Uint32Array([0, 2, 1, 0, 3, 2]), 1)
    await files.write('/Quorvi/Common/AI/ProjectModel/gltf/gltf/ship.glb', plate)
  },
  /** A photo in the account's album. */
  async takePhoto(path: string) {
    const canvas = new OffscreenCanvas(400, 300)
    const pen = canvas.getContext('2d')!
    pen.fillStyle = '#D9342B'
    pen.fillRect(0, 0, 400, 300)
    await files.write(path, await canvas.convertToBlob())
  },
}
export type Things = typeof things
Object.assign(window, { things })
