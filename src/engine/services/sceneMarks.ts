import { sameParts } from '../document/sameParts'
import type { Drawing } from '../scene/Drawing'
import type { Mark, SceneSession } from '../scene/types'
import type { SceneTools } from './SceneTools'

/** Where a text goes. */
export interface TextPoint {
  pointX: number
  pointY: number
  pointZ: number
}

const color = '#1E6FFF'
const looks: Record<Mark['kind'], Pick<Drawing, 'kind' | 'color'>> = {
  point: { kind: 'point', color: '#E53935' },
  text: { kind: 'text', color },
  line: { kind: 'line', color },
  region: { kind: 'region', color },
}

const corners: Record<Mark['kind'], number> = { point: 1, text: 1, line: 2, region: 3 }
const isWhole = ({ kind, positions }: Mark) => positions.length >= corners[kind]

/**
 * Points, texts, lines and regions that somebody draws into the scene. They are part of the document from the first tap
 * on, so that whoever leaves without saving is asked.
 */
export function createSceneMarkOperations(scene: SceneSession, tools: SceneTools) {
  /** What the next tap does to the marks of this tool. */
  let place: ((position: [number, number, number], drawn: readonly Mark[]) => readonly Mark[]) | null = null
  /** How many marks were there before. */
  let kept = 0

  const marks = () => scene.document?.marks ?? []
  /** Marks that were saved are no longer in progress. */
  const settle = () => {
    if (scene.saved?.marks === marks()) kept = marks().length
  }
  const change = (next: (drawn: readonly Mark[]) => readonly Mark[]) => {
    settle()
    const before = marks()
    const drawn = before.slice(kept)
    const after = next(drawn)
    if (after === drawn) return
    scene.change((document) => {
      const changed = { ...document, marks: [...before.slice(0, kept), ...after] }
      // With all of it taken back, there is nothing to save.
      return scene.saved ? sameParts(changed, scene.saved) : changed
    })
  }
  const start = (next: NonNullable<typeof place>) => {
    if (!scene.document) throw new Error('No scene is open')
    kept = marks().length
    place = next
    return true
  }
  /** Every tap is one more corner of the same mark. */
  const byCorners = (kind: 'line' | 'region') => async (): Promise<boolean> =>
    start((position, [mark = { kind, text: '', positions: [] }]) => [
      { ...mark, positions: [...mark.positions, position] },
    ])
  tools.onTap.startLabelOperate = (hands, point) => {
    const position = place && hands.placeAt(point)
    if (position) change((drawn) => place!(position, drawn))
  }
  let shown: readonly Mark[] = []
  tools.onEnd(() => {
    place = null
  })
  scene.onDocument(() => {
    if (marks() === shown) return
    shown = marks()
    tools.draw(
      'marks',
      shown.map(({ kind, ...mark }) => ({ ...mark, ...looks[kind] })),
    )
  })

  return {
    startDrawFavorite: async (text: string) =>
      start((position, drawn) => [...drawn, { kind: 'point', text, positions: [position] }]),
    startDrawText: async ({ callback }: { callback(point: TextPoint): void }) =>
      start(([pointX, pointY, pointZ], drawn) => {
        callback({ pointX, pointY, pointZ })
        return drawn
      }),
    startDrawLine: byCorners('line'),
    startDrawArea: byCorners('region'),
    async addGeoText(x: number, y: number, z: number, text: string) {
      if (!scene.document) throw new Error('No scene is open')
      change((drawn) => [...drawn, { kind: 'text', text, positions: [[x, y, z]] }])
      return true
    },
    /** Takes back the last tap. */
    async symbolback() {
      change((drawn) => {
        const last = drawn.at(-1)
        if (!last) return drawn
        const positions = last.positions.slice(0, -1)
        return [...drawn.slice(0, -1), ...(positions.length ? [{ ...last, positions }] : [])]
      })
      return true
    },
    async clearcurrentLabel() {
      change((drawn) => (drawn.length ? [] : drawn))
      return true
    },
    /** The tool ends. What it has drawn stays, and waits to be saved; what isn't a line or a region yet goes. */
    async clearAllLabel() {
      change((drawn) => (drawn.every(isWhole) ? drawn : drawn.filter(isWhole)))
      place = null
      return true
    },
    async closeAllLabel() {
      kept = 0
      if (marks().length) scene.change((document) => ({ ...document, marks: [] }))
      return true
    },
  }
}
