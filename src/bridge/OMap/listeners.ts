/*
 * Connects the handlers of the app with engine events. Gestures, selections and the legend keep
 * their current handlers in module variables that the subscriptions read when an event arrives, so
 * handlers can change without subscribing again. Callouts, stored geometry and picture matches
 * each keep one subscription in a variable, which is removed when a listener is replaced or a
 * match ends. Calls that deal with the engine go through `guard`, while a few that only handle
 * subscriptions are exported beside them without it.
 */
import { EventConst } from '@/engine/codes/EventConst'
import type { SelectedObject, SelectedObjects } from '@/engine/selection'
import type { StoredObject } from '@/engine/services/cowork'
import type { GestureEvent } from '@/engine/session/eventTable'
import type { LegendItem } from '@/engine/view/legend'
import type { ScaleBar } from '@/engine/view/scaleBar'
import { createListeners } from '@/platform/listeners'
import { platform } from '@/platform/platform'
import { guard } from '../operations'
import { native } from '../registry'
import { type Subscription, subscribe } from '../subscribe'

export interface GestureHandlers {
  longPressHandler?(event: GestureEvent): void
  singleTapHandler?(event: GestureEvent): void
  doubleTapHandler?(event: GestureEvent): void
  touchBeganHandler?(event: GestureEvent): void
  touchEndHandler?(event: GestureEvent): void
  scrollHandler?(event: GestureEvent): void
}

export interface SelectionHandlers {
  geometrySelected?(event: SelectedObject): void
  geometryMultiSelected?(event: SelectedObjects): void
}

const gestures = {
  longPressHandler: EventConst.MAP_LONG_PRESS,
  singleTapHandler: EventConst.MAP_SINGLE_TAP,
  doubleTapHandler: EventConst.MAP_DOUBLE_TAP,
  touchBeganHandler: EventConst.MAP_TOUCH_BEGAN,
  touchEndHandler: EventConst.MAP_TOUCH_END,
  scrollHandler: EventConst.MAP_SCROLL,
} as const
type Gesture = keyof typeof gestures

let gestureHandlers: GestureHandlers | undefined
/**
 * Holds one subscription for a kind from the first call that brings a function for it until
 * `deleteGestureDetector`.
 */
const gestureSubscriptions = new Map<Gesture, Subscription>()

let selectionHandlers: SelectionHandlers | undefined
/**
 * Stays empty until the engine has answered; once filled, later calls only swap the handlers.
 */
let selectionSubscriptions: Subscription[] = []
/** The engine's answer, awaited, whether it reports selections. */
let selectionAnswer: Promise<unknown> | undefined

let legendHandlers = createListeners<LegendItem[]>()
// Subscribed once when the module loads. The arrow reads `legendHandlers` at each event, so it
// follows when `removeLegendListener` puts a new collection there; passing `legendHandlers.tell`
// itself would tie it to the first one.
subscribe(EventConst.MAP_LEGEND_CONTENT_CHANGE, (items) => legendHandlers.tell(items))

let calloutSubscription: Subscription | undefined
let storedSubscription: Subscription | undefined
let matchSubscription: Subscription | undefined

const guarded = guard('OMap', {
  getGestureDetector: () => native('OMap').getGestureDetector(),
  /** Later calls bring their own handlers; nothing runs twice. */
  setGestureDetector(handlers?: GestureHandlers) {
    // Stored before the early return, because the listeners already subscribed read this variable
    // and must find the newest handlers.
    gestureHandlers = handlers
    const kinds = Object.keys(gestures) as Gesture[]
    // Once all six kinds are subscribed there is nothing to add. If the first call brought only
    // `singleTapHandler`, the next one goes on and subscribes the kinds it brings in addition.
    if (kinds.every((kind) => gestureSubscriptions.has(kind))) return
    if (!handlers) {
      console.error('setGestureDetector need callback functions as first two argument!')
      return
    }
    drop(native('OMap').setGestureDetector())
    for (const kind of kinds) {
      if (typeof handlers[kind] !== 'function' || gestureSubscriptions.has(kind)) continue
      // The handler is looked up by kind at the time of the event. A kind that the newest handlers
      // leave out stays subscribed but does nothing.
      const listener = (event: GestureEvent) => gestureHandlers?.[kind]?.(event)
      gestureSubscriptions.set(kind, subscribe(gestures[kind], listener))
    }
  },
  deleteGestureDetector() {
    gestureHandlers = undefined
    for (const subscription of gestureSubscriptions.values()) subscription.remove()
    gestureSubscriptions.clear()
    return native('OMap').deleteGestureDetector()
  },

  addGeometrySelectedListener(handlers: SelectionHandlers) {
    selectionHandlers = handlers
    // Either the subscriptions exist or an answer is on its way; asking again in the second case
    // would subscribe twice.
    if (selectionSubscriptions.length > 0 || selectionAnswer) return
    const answer = native('OMap').addGeometrySelectedListener()
    const subscribeAll = (reports: unknown) => {
      // Compares the promise itself: after a removal, or a removal followed by a new call, the
      // late answer of the earlier request no longer matches and subscribes nothing.
      if (selectionAnswer !== answer) return
      selectionAnswer = undefined
      // Only `false` or a rejection prevents the subscriptions; an answer of `undefined` lets them
      // through. The pending answer is already cleared, so a later call can ask the engine again.
      if (reports === false) return
      const { MAP_GEOMETRY_SELECTED, MAP_GEOMETRY_MULTI_SELECTED } = EventConst
      selectionSubscriptions = [
        subscribe(MAP_GEOMETRY_SELECTED, (event) => tell(selectionHandlers?.geometrySelected, event)),
        subscribe(MAP_GEOMETRY_MULTI_SELECTED, (event) =>
          tell(selectionHandlers?.geometryMultiSelected, event),
        ),
      ]
    }
    selectionAnswer = answer
    answer.then(subscribeAll, () => subscribeAll(false))
  },
  removeGeometrySelectedListener() {
    selectionHandlers = undefined
    // Makes an answer that is still pending count as outdated when it arrives.
    selectionAnswer = undefined
    for (const subscription of selectionSubscriptions) subscription.remove()
    selectionSubscriptions = []
    return native('OMap').removeGeometrySelectedListener()
  },

  /** The map's tools hand in the legend's own handler again and again: it runs once for an event. */
  async addLegendListener({ legendContentChange }: { legendContentChange(items: LegendItem[]): void }) {
    // The handler is added only after the engine has answered with something other than `false`; a
    // rejection skips it too.
    if ((await native('OMap').addLegendListener()) !== false) legendHandlers.add(legendContentChange)
  },
  removeLegendListener() {
    // Drops all legend handlers at once, while the event subscription stays for those added later.
    legendHandlers = createListeners()
    return native('OMap').removeLegendListener()
  },

  addScaleChangeDelegate: (handlers: { scaleViewChange(bar: ScaleBar): void }) =>
    subscribe(EventConst.MAP_SCALEVIEW_CHANGE, handlers.scaleViewChange),
  addFloorHiddenListener: (listener: (event: { currentFloorID: string }) => void) =>
    subscribe(EventConst.IS_FLOOR_HIDDEN, listener),

  /** Hears of every object of the map that the user has drawn, changed or deleted, once that is stored. */
  addGeometryStoredListener(listener: (event: StoredObject) => void) {
    // Without this an earlier listener would go on hearing events, and its subscription could no
    // longer be reached.
    storedSubscription?.remove()
    storedSubscription = subscribe(EventConst.USER_GEOMETRY_STORED, listener)
    return native('OMap').watchStoredGeometry(true)
  },
  removeGeometryStoredListener() {
    storedSubscription?.remove()
    storedSubscription = undefined
    return native('OMap').watchStoredGeometry(false)
  },

  /** One match at a time: while one runs, a further call does nothing. */
  matchPictureStyle(picturePath: string, listener: (event: { result: boolean }) => void = () => {}) {
    if (matchSubscription) return
    // Comes before the subscription: if this call throws, `matchSubscription` is still unset and
    // later matches aren't blocked.
    const answer = native('OMap').matchPictureStyle(picturePath)
    // Ends a match for both outcomes, the event and the rejected call. The subscription is cleared
    // before the listener runs, so the listener can start the next match itself.
    const finish = (event: { result: boolean }) => {
      matchSubscription?.remove()
      matchSubscription = undefined
      drop(native('OMap').deleteMatchPictureListener())
      listener(event)
    }
    matchSubscription = subscribe(EventConst.MATCH_IMAGE_RESULT, finish)
    // A rejection must end the match as well, or `matchSubscription` would stay set and turn away
    // further calls.
    answer.catch(() => finish({ result: false }))
  },

  /** iOS tells it through `OIllegallyParkView`. */
  setIllegallyParkListener({ callback }: { callback?: (picturePath: string) => void }) {
    if (platform.os === 'android' && typeof callback === 'function')
      subscribe(EventConst.ILLEGALLYPARK, callback)
  },
})

const unguarded = {
  removeScaleChangeDelegate: (subscription: Subscription) => subscription.remove(),
  removeFloorHiddenListener(subscriptions: Subscription[]) {
    for (const subscription of subscriptions) subscription.remove()
    return true
  },
  addMessageCalloutListener(listener: (event: { messageID: number; x: number; y: number }) => void) {
    calloutSubscription?.remove()
    calloutSubscription = subscribe(EventConst.USER_MESSAGE_CALLOUT_TAP, listener)
  },
  removeMessageCalloutListener() {
    calloutSubscription?.remove()
    calloutSubscription = undefined
  },
}

function tell<Event>(handler: ((event: Event) => void) | undefined, event: Event): void {
  // Both selection events are subscribed together, so a record with only `geometrySelected` gets
  // here without a handler when several objects are selected.
  if (handler) handler(event)
  else console.error('Please set a callback to the first argument.')
}

/** For calls whose answer nobody waits for. */
function drop(answer: Promise<unknown> | undefined): void {
  // Handles the rejection so that it doesn't surface as an unhandled one.
  answer?.catch(() => {})
}

export const listeners = { ...guarded, ...unguarded }
