/*
 * Checks that `open` settles only once the camera's state says that it is open.
 */
import { expect, test, vi } from 'vitest'
import { CameraWatch } from './CameraWatch'

vi.mock('@/platform/camera', () => ({
  openCamera: async () => ({ getVideoTracks: () => [], getTracks: () => [] }),
}))

test('whoever opens the camera hears of it once its picture is there, not when it ends', async () => {
  const camera = new CameraWatch(async () => undefined)
  // No frame ever comes, so the watching stays at its first wait.
  const video = { play: async () => {}, requestVideoFrameCallback() {} }
  camera.show(video as unknown as HTMLVideoElement)
  await camera.open()
  expect(camera.now.isOpen).toBe(true)
})
