/*
 * Keeps texts and their parts under ids for callers, who pass ids in and get ids or plain values
 * back. Parts and texts have a family of handles each, while points and style records lie in the
 * families shared through the held objects. A caller makes parts, puts them into a text, and
 * reaches them again by their place in it. When the map is replaced, both families are emptied, so
 * ids from before must not be used afterwards.
 */
import { DataError } from '@/engine/data/DataError'
import type { Position } from '@/engine/geometry/types'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'

interface Part {
  words: string
  at: Position
  rotation: number
}

interface Text {
  parts: Part[]
  /** A style record as text. */
  look: string
}

/** Texts that callers put together out of parts. */
export function createTextObjects({ session, points, looks }: HeldObjects) {
  const parts = new Handles<Part>('part of a text')
  const texts = new Handles<Text>('text')
  session.events.on('mapReplaced', () => {
    parts.letGo()
    texts.letGo()
  })
  // A place below 0, past the last part or between whole numbers finds nothing and is refused
  // here, so getPart and setPart fail alike.
  const partAt = (id: string, place: number): Part => {
    const part = texts.of(id).parts[place]
    if (!part) throw new DataError('NotFound', `The text has no part ${place}`)
    return part
  }
  // The default point is made anew at each call, so parts don't share one array.
  const empty = (at: Position = [0, 0]): Part => ({ words: '', at, rotation: 0 })

  return {
    JSTextPart: {
      createObj: async () => parts.hold(empty()),
      createObjWithPoint2D: async (words: string, point: string) =>
        parts.hold({ ...empty(points.of(point)), words }),
      getAnchorPoint: async (id: string) => points.hold(parts.of(id).at),
      dispose: async (id: string) => parts.letGo((_, each) => each === id),
      getRotation: async (id: string) => parts.of(id).rotation,
      getText: async (id: string) => parts.of(id).words,
      getX: async (id: string) => parts.of(id).at[0],
      getY: async (id: string) => parts.of(id).at[1],
      setAnchorPoint: async (id: string, point: string) => {
        parts.of(id).at = points.of(point)
      },
      setRotation: async (id: string, rotation: number) => {
        parts.of(id).rotation = rotation
      },
      setText: async (id: string, words: string) => {
        parts.of(id).words = words
      },
    },
    JSGeoText: {
      createObj: async () => texts.hold({ parts: [], look: '{}' }),
      createObjWithTextPart: async (part: string) => texts.hold({ parts: [parts.of(part)], look: '{}' }),
      dispose: async (id: string) => texts.letGo((_, each) => each === id),
      /** Takes a part as the object that callers have of it. */
      addPart: async (id: string, part: { _OVTextPartId?: string }) =>
        void texts.of(id).parts.push(parts.of(part._OVTextPartId)),
      getPart: async (id: string, place: number) => parts.hold(partAt(id, place)),
      getPartCount: async (id: string) => texts.of(id).parts.length,
      getText: async (id: string) =>
        texts
          .of(id)
          .parts.map(({ words }) => words)
          .join(''),
      getTextStyle: async (id: string) => looks.hold(texts.of(id).look),
      /** An empty part at a point. */
      insertPart: async (id: string, place: number, point: string) =>
        void texts.of(id).parts.splice(place, 0, empty(points.of(point))),
      // True for a text without parts, and for one whose parts have no words.
      isEmpty: async (id: string) => texts.of(id).parts.every(({ words }) => !words),
      // A place past the last part removes nothing and raises no error.
      removePart: async (id: string, place: number) => void texts.of(id).parts.splice(place, 1),
      /** Moves a part to a point. */
      setPart: async (id: string, place: number, point: string) => {
        partAt(id, place).at = points.of(point)
      },
      setTextStyle: async (id: string, style: string) => {
        texts.of(id).look = looks.of(style)
      },
    },
  }
}
