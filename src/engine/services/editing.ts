import { files as deviceFiles } from '@/platform/files/files'
import { defaultStyle } from '../document/defaultStyle'
import { styledBy } from '../document/styleRecord'
import { type DraftFiles, EditDrafts } from '../edit/EditDrafts'
import { editLayer, refuseLocked } from '../edit/EditLayer'
import { editorOf } from '../edit/Editor'
import { selectedLook } from '../edit/looks'
import type { Meant } from '../edit/objectAt'
import { itemOf, markedItems } from '../edit/shownEdit'
import { boundsOf } from '../geometry/bounds'
import { middleOf } from '../geometry/middleOf'
import type { Session } from '../session'
import { trackingOf } from '../view/Tracking'
import type { OverlayItem } from '../view/types'
import { geographic } from './gestures'

export interface SelectionRecord {
  layerPath: string
  ids: number[]
}
export interface TrackedObjects extends SelectionRecord {
  /** JSON text of a style. */
  style?: string
}

/** What fingers do on the map, what they have selected, and the end of what they changed. */
export function createEditingOperations(session: Session, files: DraftFiles = deviceFiles) {
  const editor = editorOf(session)
  const drafts = new EditDrafts(session, editor, files)
  editor.drafts = drafts
  const { selection } = editor
  /** What was selected when the selection was last cleared: tools put it back when they close. */
  let cleared: ReadonlyMap<string, readonly number[]> = new Map()
  const tracking = trackingOf(session)
  session.events.on('mapReplaced', () => {
    cleared = new Map()
  })

  return {
    async setAction(action: number, meant?: Meant): Promise<boolean> {
      await editor.setAction(action, meant)
      return true
    },
    getAction: async () => editor.action,

    /** Writes the drawing and the edit. False when there is neither; a failure leaves both as they are. */
    submit: () => editor.submit(),
    async cancel(): Promise<boolean> {
      editor.cancel()
      return true
    },
    /** Whether `submit` would have something to write. */
    hasUnsavedEdit: () => editor.hasUnsaved(),
    /** Whether a region that `submit` would write crosses itself, and so would get another shape than was drawn. */
    hasCrossing: () => editor.hasCrossing(),
    /** Edits that a dead page or another map left behind: listed, taken up again, or dropped. */
    getUnfinishedEdits: () => drafts.unfinished(),
    /** The edit is pending again. Answers the object that it is about, as a touch on it would tell it. */
    resumeEdit: (id: string) => drafts.resume(id),
    async discardEdit(id: string): Promise<boolean> {
      await drafts.discard(id)
      return true
    },
    async appointEditGeometry(id: number, layerPath: string): Promise<boolean> {
      refuseLocked(await editLayer(session, layerPath))
      return editor.appoint(layerPath, id)
    },
    /**
     * Moves the map when the edited object lies, in part, under what covers so many layout units at the right and at
     * the bottom. An object too large for the rest stays where it is.
     */
    async uncoverEdited(right: number = 0, bottom: number = 0): Promise<boolean> {
      const { view } = session
      const { subject } = editor
      if (!view || !subject?.feature.geometry) return false
      const bounds = boundsOf(subject.layer.toMap(subject.feature.geometry))
      const corners = [bounds.left, bounds.right].flatMap((x) =>
        [bounds.bottom, bounds.top].map((y) => view.toScreen([x, y])),
      )
      const { width, height } = view.size()
      const isAside = (places: number[], free: number) => {
        const [first, last] = [Math.min(...places), Math.max(...places)]
        return last - first <= free && (first < 0 || last > free)
      }
      const [xs, ys] = [corners.map(({ x }) => x), corners.map(({ y }) => y)]
      if (!isAside(xs, width - right) && !isAside(ys, height - bottom)) return false
      const middle = view.toScreen([(bounds.left + bounds.right) / 2, (bounds.bottom + bounds.top) / 2])
      view.moveTo({ center: view.toMap({ x: middle.x + right / 2, y: middle.y + bottom / 2 }) })
      return true
    },

    async clearSelection(): Promise<boolean> {
      if (selection.layers.size > 0) cleared = selection.layers
      selection.clear()
      if (editor.pending.count === 0) editor.edit(null)
      return true
    },
    /** Selects again what was selected in the layer before. */
    async selectObj(layerPath: string): Promise<boolean> {
      const { path } = await editLayer(session, layerPath)
      const ids = selection.ids(path).length > 0 ? selection.ids(path) : (cleared.get(path) ?? [])
      selection.set([[path, ids]])
      return ids.length > 0
    },
    async selectObjs(records: SelectionRecord[]): Promise<boolean> {
      const layers = await Promise.all(records.map(({ layerPath }) => editLayer(session, layerPath)))
      selection.set(layers.map(({ path }, place) => [path, records[place].ids]))
      return true
    },
    async setSelectionStyle(layerPath: string, style: string): Promise<boolean> {
      const path = layerPath && (await editLayer(session, layerPath)).path
      editor.highlight.setStyle(path, style === '{}' ? '' : style)
      return true
    },

    /** Shows objects above the map and answers the longitude and latitude of each. */
    async setTrackingLayer(objects: TrackedObjects[], clear: boolean): Promise<{ x: number; y: number }[]> {
      const items: OverlayItem[] = []
      for (const { layerPath, ids, style } of objects) {
        if (ids.length === 0) continue
        const layer = await editLayer(session, layerPath)
        const { marker, line, fill, text } = styledBy({ ...defaultStyle(0), ...selectedLook }, style || '{}')
        for (const feature of await session.data.features(layer.ref, ids.map(Number)))
          items.push(
            ...(feature.text === undefined
              ? markedItems(layer, feature, { marker, line, fill })
              : itemOf(layer, feature, { text })),
          )
      }
      tracking.set('tracking', clear ? items : [...tracking.get('tracking'), ...items])
      return items.map(({ geometry }) => {
        const [x, y] = geographic(session.document!, middleOf(geometry))
        return { x, y }
      })
    },
    async clearTrackingLayer(): Promise<boolean> {
      tracking.clear()
      return true
    },
  }
}
