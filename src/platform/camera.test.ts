/*
 * Checks withFlash on a fake camera that records each set of constraints it is given.
 */
import { expect, test } from 'vitest'
import { withFlash } from './camera'

/** A camera with a lamp, and what was asked of it. */
function cameraWith(capabilities: object) {
  const asked: MediaTrackConstraints[] = []
  const camera = {
    getCapabilities: () => capabilities,
    // Answers what was applied last, so the second call builds on the first, and a size that one
    // call drops would be missing from then on.
    getConstraints: () => asked.at(-1) ?? { height: 1080 },
    applyConstraints: async (constraints: MediaTrackConstraints) => void asked.push(constraints),
  }
  return { asked, stream: { getVideoTracks: () => [camera] } as unknown as MediaStream }
}

test('the lamp shines for the photo alone, also when that fails, and the photo keeps its size', async () => {
  const { asked, stream } = cameraWith({ torch: true })
  const shot = withFlash(stream, async () => {
    expect(asked).toEqual([{ height: 1080, advanced: [{ torch: true }] }])
    throw new Error('full')
  })
  await expect(shot).rejects.toThrow('full')
  // Nobody waits for the lamp to go out, but the fake records the call at once, so it is already
  // here.
  expect(asked.at(-1)).toEqual({ height: 1080, advanced: [{ torch: false }] })
})

test('a camera without a lamp is left as it is', async () => {
  const { asked, stream } = cameraWith({})
  expect(await withFlash(stream, async () => 'photo')).toBe('photo')
  expect(asked).toEqual([])
})
