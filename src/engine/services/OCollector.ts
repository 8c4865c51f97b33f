import { Collector, type CollectorDevices } from '../collect/Collector'
import type { CollectionTarget } from '../collect/collectionTarget'
import type { Value } from '../data/types'
import { layerRecord } from '../document/layerRecord'
import { editorOf } from '../edit/Editor'
import type { Session } from '../session'

/** Collecting points, lines and regions by finger or by position, one object after another. */
export function createOCollector(
  session: Session,
  devices: CollectorDevices,
  collector = new Collector(session, devices),
) {
  return {
    /** Answers the layer that takes what is collected; it is made where it is missing. */
    async setDataset(target: CollectionTarget) {
      return layerRecord(await collector.setTarget(target))
    },
    /** What each object gets into the layer's fields. Answers the names of those that don't take their value. */
    setFieldValues: (fields: { name: string; value: Value }[]) =>
      collector.setValues(Object.fromEntries(fields.map(({ name, value }) => [name, value]))),
    async setStyle(style: string): Promise<boolean> {
      collector.setStyle(style)
      return true
    },
    getStyle: async () => collector.style,

    async startCollect(mode: number): Promise<boolean> {
      await collector.start(mode)
      return true
    },
    async stopCollect(): Promise<boolean> {
      collector.stop()
      return true
    },
    /** Rejects with "inexact" where a single position is too rough to be taken unasked. */
    addGPSPoint: () => collector.addPosition(),
    addInexactPoint: () => collector.addWithheld(),
    /** How many positions a collection has, how old and exact the last one is, and what is wrong. */
    getPositionReport: async () => collector.report(),
    countStored: () => collector.countStored(),
    async getGPSPoint() {
      const { longitude, latitude } = await devices.position.current()
      return { x: longitude, y: latitude }
    },

    /** One collection is under way at a time, whatever mode callers name. */
    undo: (_mode?: number) => collector.undo(),
    redo: (_mode?: number) => collector.redo(),
    /** Whether a region's edge crosses itself. Stored, it gets another shape than it was drawn with. */
    isCrossed: () => collector.isCrossed(),
    /** False when there is nothing to store. */
    submit: (_mode?: number) => collector.submit(),
    async cancel(_mode?: number): Promise<boolean> {
      await collector.cancel()
      return true
    },

    remove: (id: number, layerPath: string) => editorOf(session).remove(layerPath, [id]),
    removeByIds: (ids: number[], layerPath: string) => editorOf(session).remove(layerPath, ids),

    /** Layers that the map got for a collection go when no object came, or if it had them only for that. Answers their paths. */
    dropSpareLayers: () => collector.dropSpareLayers(),
    /** Tracks that were neither stored nor dropped, for example because the page died. */
    getUnfinishedTracks: () => collector.unfinished(),
    /** Takes such a track up where it ended and answers its layer. */
    async resumeTrack(id: string) {
      return layerRecord(await collector.resume(id))
    },
    async discardTrack(id: string): Promise<boolean> {
      await collector.discard(id)
      return true
    },
  }
}
