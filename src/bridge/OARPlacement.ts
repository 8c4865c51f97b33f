/*
 * Builds the four placement objects from one factory, so that images, videos, web views and texts
 * differ only in their service, their kind and the names of their methods. Calls such as choosing,
 * adding and moving go to the engine service, while taps, additions and changes come back through
 * the shared `events`, under a name made from kind and moment.
 */
import { placementEvent, placementFault } from '@/engine/ar/things/placementEvents'
import type { TapAction } from '@/engine/ar/things/ThingPlacer'
import type { ThingKind, ThingStyle } from '@/engine/ar/things/types'
import { events } from './events'
import { forward } from './operations'
import { native } from './registry'

type Name = 'Image' | 'Video' | 'WebView' | 'Text'
type Moment = 'Tap' | 'Add' | 'Modify'
type Listener = (payload: { id: string }) => void

/** What every kind of thing in the camera's picture offers, under names of its own. */
type Placement<Thing extends Name, Choose extends string, Content extends unknown[]> = {
  setPosition(x: number, y: number): Promise<void>
  setTapAction(action?: TapAction): Promise<void>
  setPlaneVisible(isVisible?: boolean): Promise<void>
  onDestroy(): Promise<void>
  /** Whoever places things has gone; a view that only begins anew hasn't. */
  leavePlace(): Promise<void>
} & Record<Choose | `add${Thing}AtCurrentPosition`, (...content: Content) => Promise<void>> &
  Record<`modify${Thing}ToCurrentPosition`, () => Promise<void>> &
  Record<`setOn${Thing}${Moment}Listener`, (listener: Listener) => Promise<void>> &
  Record<`removeOn${Thing}${Moment}Listener`, () => void>

/**
 * `service` picks the engine service and `kind` the events. `name` and `choose` only shape the
 * method names callers see.
 */
function placement<Thing extends Name, Choose extends string, Content extends [string, ThingStyle?]>(
  service: 'OARImage' | 'OARVideoView' | 'OARWebView' | 'OARText',
  kind: ThingKind,
  name: Thing,
  choose: Choose,
) {
  // Looked up anew at each call, so nothing is asked of the registry while this module loads.
  const engine = () => native(service)
  const listeners = (['Tap', 'Add', 'Modify'] as const).flatMap((moment) => {
    // Does nothing at first, so that removing before any listener was set is harmless.
    let remove = () => {}
    const set = async (listener: Listener) => {
      // The earlier listener ends first, so each moment has at most one.
      remove()
      // The cast only satisfies the type; at run time TAP, ADD and MODIFY all pass through here.
      remove = events.on(placementEvent(kind, moment.toUpperCase() as 'TAP'), listener)
    }
    // For "Image" and "Tap" this gives `setOnImageTapListener` and `removeOnImageTapListener`.
    return [
      [`setOn${name}${moment}Listener`, set],
      [`removeOn${name}${moment}Listener`, () => remove()],
    ]
  })
  return {
    setPosition: (x: number, y: number) => engine().setPosition(x, y),
    setTapAction: (action: TapAction = 'NONE') => engine().setTapAction(action),
    setPlaneVisible: (isVisible = true) => engine().setPlaneVisible(isVisible),
    onDestroy: () => engine().onDestroy(),
    leavePlace: () => engine().leavePlace(),
    // Only texts declare a style; for the other kinds it arrives as undefined.
    [choose]: (...[content, style]: Content) => engine().choose(content, style),
    [`add${name}AtCurrentPosition`]: (...[content, style]: Content) => engine().addHere(content, style),
    [`modify${name}ToCurrentPosition`]: () => engine().moveHere(),
    ...Object.fromEntries(listeners),
  } as unknown as Placement<Thing, Choose, Content>
}

export const OARImage = placement<'Image', 'setImagePath', [path: string]>(
  'OARImage',
  'image',
  'Image',
  'setImagePath',
)
export const OARVideoView = {
  ...placement<'Video', 'setVideoPath', [path: string]>('OARVideoView', 'video', 'Video', 'setVideoPath'),
  ...forward('OARVideoView', { onPause: [], onResume: [] }),
}
export const OARWebView = placement<'WebView', 'setUrl', [url: string]>(
  'OARWebView',
  'web',
  'WebView',
  'setUrl',
)
export const OARText = placement<'Text', 'setText', [text: string, style?: ThingStyle]>(
  'OARText',
  'text',
  'Text',
  'setText',
)

/** Told when a tap was to place, move or remove something and couldn't. The answer ends it. */
export const onPlacementFault = (listener: (error: unknown) => void): (() => void) =>
  events.on(placementFault, listener)
