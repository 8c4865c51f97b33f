import { EventConst } from '../codes/EventConst'
import type { GeometryKind } from '../codes/GeometryType'
import { MemberSigns } from '../cowork/MemberSigns'
import { isCollected, missingLayer } from '../cowork/missingLayer'
import {
  isSameShape,
  type ObjectParts,
  receiveObject,
  type SharedObject,
  shareObject,
} from '../cowork/sharedObject'
import {
  addKeyFields,
  findShared,
  isOwnMarks,
  keyValues,
  type SharedKey,
  sharedLayer,
  toldLayer,
} from '../cowork/sharedObjects'
import type { Feature } from '../data/types'
import { type EditLayer, editLayer } from '../edit/EditLayer'
import { editorOf } from '../edit/Editor'
import { middleOf } from '../geometry/middleOf'
import { kindOf, type SelectedObject, selectedObject } from '../selection'
import type { Session } from '../session'
import type { Callout } from '../view/types'

/** What the user did to an object of the map, once it is stored. */
export interface StoredObject extends SelectedObject {
  done: 'added' | 'edited' | 'deleted'
}

const placeOf = ({ ref }: EditLayer, id: number) => JSON.stringify([ref.path, ref.dataset, id])

/** Others who work on the same map: where they are, and what they draw. */
export function createCoworkOperations(session: Session) {
  const editor = editorOf(session)
  const members = new MemberSigns(session)
  /** Each makes its callout where its object lies on the map by then. */
  const messages = new Map<string, () => Callout>()
  let isWatching = false
  /** Objects that the user added and nobody has asked for yet, by layer. */
  let added: { layerPath: string; id: number }[] = []
  /** Under which number members know an object of the user's own: one that comes back by undo and redo is the same. */
  const given = new Map<string, number>()
  let lastGiven = 0

  const showMessages = () =>
    session.view?.setCallouts(
      'messages',
      [...messages.values()].map((make) => make()),
    )
  session.events.on('viewReplaced', showMessages)
  session.events.on('mapReplaced', () => {
    added = []
    messages.clear()
    showMessages()
  })
  session.events.on('objectsStored', (changes) => {
    if (!isWatching) return
    for (const { layer: touched, id, before, after } of changes) {
      if (isOwnMarks(touched.layer)) continue
      const layer = toldLayer(session, touched)
      const awaited = added.find((each) => each.layerPath === layer.path && each.id === id)
      if (!after) added = added.filter((each) => each !== awaited)
      // Nobody knows it yet: whoever asks for it gets it as it is then.
      if (awaited) continue
      if (!before) added.push({ layerPath: layer.path, id })
      const done = !before ? 'added' : after ? 'edited' : 'deleted'
      const stored: StoredObject = { ...selectedObject(layer, after ?? before!), done }
      session.events.emit(EventConst.USER_GEOMETRY_STORED, stored)
    }
  })

  const found = async (layerPath: string, id: number, owner: string) => {
    const layer = await sharedLayer(session, layerPath)
    const feature = layer && (await findShared(session, layer, { id, owner }))
    return feature && { layer, feature }
  }
  const replace = async (layer: EditLayer, before: Feature, parts: ObjectParts) => {
    const change = { layer, id: before.id, before, after: { ...before, ...parts } }
    await editor.writeTheirs([change])
    if (parts.style) await editor.writeTheirs([{ ...change, part: 'style' }])
  }
  const shared = ({ crs, layer }: EditLayer, { geometry, ...others }: Feature): SharedObject => {
    if (!geometry) throw new Error('This object has no shape')
    const object = shareObject({ geometry, ...others }, crs)
    const { marker, line, fill } = layer.style
    return isCollected(session, layer) ? { ...object, layerStyle: { marker, line, fill } } : object
  }
  /** Numbers of an emptied or copied dataset begin anew, and must not meet objects of before on somebody's map. */
  const numberOf = (layer: EditLayer, id: number): number => {
    const key = placeOf(layer, id)
    lastGiven = given.get(key) ?? Math.max(lastGiven + 1, Date.now())
    given.set(key, lastGiven)
    return lastGiven
  }

  return {
    async addLocationCallout(
      longitude: number,
      latitude: number,
      name: string,
      id: string,
      label = '',
    ): Promise<boolean> {
      members.place(id, [longitude, latitude], name, label)
      return true
    },
    async removeLocationCallout(id: string): Promise<boolean> {
      members.removePlace(id)
      return true
    },
    /** Those of members and of messages. */
    async removeUserCallout(): Promise<boolean> {
      members.removePlace()
      messages.clear()
      showMessages()
      return true
    },
    async addUserTrack(longitude: number, latitude: number, id: string): Promise<boolean> {
      members.follow(id, [longitude, latitude])
      return true
    },
    async showUserTrack(id: string): Promise<boolean> {
      members.showTrack(id, true)
      return true
    },
    async hideUserTrack(id: string): Promise<boolean> {
      members.showTrack(id, false)
      return true
    },
    async clearUserTrack(): Promise<boolean> {
      members.clear()
      return true
    },

    /** False where the map doesn't show the object. */
    async addMessageCallout(
      layerPath: string,
      id: number,
      owner: string,
      name: string,
      messageID: number,
    ): Promise<boolean> {
      const object = await found(layerPath, id, owner)
      const geometry = object?.feature.geometry
      if (!geometry) return false
      const place = () => middleOf(object.layer.toMap(geometry))
      const press = () => {
        const { view } = session
        if (view)
          session.events.emit(EventConst.USER_MESSAGE_CALLOUT_TAP, { messageID, ...view.toScreen(place()) })
      }
      messages.set(String(messageID), () => ({ place: place(), title: name, press }))
      showMessages()
      return true
    },
    async removeMessageCallout(messageID: number): Promise<boolean> {
      const isThere = messages.delete(String(messageID))
      if (isThere) showMessages()
      return isThere
    },

    /** Whether the event of stored objects is raised. */
    async watchStoredGeometry(isWanted: boolean): Promise<boolean> {
      isWatching = isWanted
      added = []
      return true
    },
    /** An object that was added before the map was opened anew, and that nobody has asked for. */
    async noteAddedGeometry(layerPath: string, id: number): Promise<boolean> {
      const object = await editor.find(layerPath, id)
      if (!object) return false
      const { geoID } = object.feature.values
      // Members may have heard of it all the same.
      if (geoID) given.set(placeOf(object.layer, id), Number(geoID))
      added.push({ layerPath, id })
      return true
    },
    /** The oldest that nobody has asked for yet, also when it is still on its way into its dataset. */
    async getUserAddGeometry(layerPath: string, userId: string) {
      await editor.hasUnsaved()
      const wanted = added.find((each) => each.layerPath === layerPath)
      if (!wanted) throw new Error('Nothing was added there')
      const { id } = wanted
      try {
        const layer = await editLayer(session, layerPath)
        const geoID = numberOf(layer, id)
        await addKeyFields(session, layer)
        await session.data.setValues(layer.ref, id, keyValues({ id: geoID, owner: userId }))
        session.dataChanged(layer.ref.path, layer.ref.dataset)
        const [feature] = await session.data.features(layer.ref, [id])
        return { geoID, geoType: kindOf(feature, layer.layer.type), geometry: shared(layer, feature) }
      } finally {
        // One that can't be told of keeps no later one back.
        added = added.filter((each) => each !== wanted)
      }
    },
    async getUserEditGeometry(layerPath: string, id: number): Promise<SharedObject> {
      await editor.hasUnsaved()
      const object = await editor.find(layerPath, Number(id))
      if (!object) throw new Error(`Object ${id} is no longer there`)
      return shared(object.layer, object.feature)
    },

    isUserGeometryExist: async (layerPath: string, id: number, owner: string): Promise<boolean> =>
      Boolean(await found(layerPath, id, owner)),
    /** Whether the object is there and already as the member sent it, but for its look. */
    async isUserGeometryLike(
      layerPath: string,
      id: number,
      owner: string,
      geometry: unknown,
    ): Promise<boolean> {
      const object = await found(layerPath, id, owner)
      if (!object?.feature.geometry) return false
      const sent = receiveObject(geometry, object.layer.crs)
      return object.feature.text === sent.text && isSameShape(object.feature.geometry, sent.geometry)
    },
    /** An object that is there already gets the new shape. False where the map has no such layer. */
    async addUserGeometry(
      layerPath: string,
      id: number,
      owner: string,
      geometry: unknown,
      _geoType?: GeometryKind,
    ): Promise<boolean> {
      const layer =
        (await sharedLayer(session, layerPath)) ?? (await missingLayer(session, layerPath, geometry))
      if (!layer) return false
      const parts = receiveObject(geometry, layer.crs)
      const key: SharedKey = { id: Number(id), owner }
      const present = await findShared(session, layer, key)
      if (present) await replace(layer, present, parts)
      else {
        await addKeyFields(session, layer)
        const after = { ...parts, id: 0, values: keyValues(key) }
        await editor.writeTheirs([{ layer, id: 0, before: null, after }])
      }
      return true
    },
    /** False where the object isn't there. */
    async updateUserGeometry(
      layerPath: string,
      id: number,
      owner: string,
      geometry: unknown,
    ): Promise<boolean> {
      const object = await found(layerPath, id, owner)
      if (!object) return false
      await replace(object.layer, object.feature, receiveObject(geometry, object.layer.crs))
      return true
    },
    async removeUserGeometry(layerPath: string, id: number, owner: string): Promise<boolean> {
      const object = await found(layerPath, id, owner)
      if (!object) return false
      const { layer, feature } = object
      await editor.writeTheirs([{ layer, id: feature.id, before: feature, after: null }])
      return true
    },
  }
}
