import { wayBetweenMaps } from '../document/viewIn'
import type { CoordinateSystem } from '../geometry/types'
import type { Stage } from './stage'
import { type Gathered, thinned } from './thinned'
import type { Callout, ScreenPoint } from './types'

/** Signs that stand upright on the map and answer a tap: photos, found places. */
export interface Callouts {
  /** Replaces the named group; an empty list removes it. */
  set(name: string, callouts: readonly Callout[], all?: boolean): void
  /** Puts each where its place is now. */
  follow(): void
  /** Presses the one under this point; false when there is none. */
  press(point: ScreenPoint): boolean
  end(): void
}

/**
 * Room for each, in layout units, so that the map is seen between them: what lies nearer waits behind it until the map
 * comes nearer.
 */
const room = 96

interface Group {
  callouts: readonly Callout[]
  /** The map's system when they came. */
  crs: CoordinateSystem | undefined
  all: boolean
}

interface Sign {
  element: HTMLElement
  behind: readonly Callout[]
  press(): void
}

export function createCallouts(
  host: HTMLElement,
  stage: Stage,
  crs: () => CoordinateSystem | undefined,
): Callouts {
  const pane = host.ownerDocument.createElement('div')
  Object.assign(pane.style, { position: 'absolute', inset: '0', overflow: 'hidden', pointerEvents: 'none' })
  host.append(pane)
  const groups = new Map<string, Group>()
  const signs = new Map<Callout, Sign>()
  let gathered: Gathered<Callout>[] = []
  let gap = 0
  /** The map's system as they were gathered last. */
  let system: CoordinateSystem | undefined

  const putUp = ({ item, behind }: Gathered<Callout>): Sign => {
    const element = signOf(item, behind.length)
    const members = [item, ...behind]
    let turn = 0
    // Those that stand at one and the same place answer in turn.
    const press = () => members[turn++ % members.length].press?.()
    // Taps come by way of the map, which can be dragged by its callouts, too: only a key comes here.
    element.addEventListener('click', ({ detail }) => detail === 0 && press())
    pane.append(element)
    const sign = { element, behind, press }
    signs.set(item, sign)
    return sign
  }
  const takeDown = (callout: Callout) => {
    signs.get(callout)?.element.remove()
    signs.delete(callout)
  }

  const gather = () => {
    system = crs()
    gathered = [...groups.values()].flatMap((group) => {
      const callouts = calloutsIn(system, group)
      return group.all ? callouts.map((item) => ({ item, behind: [] })) : thinned(callouts, gap)
    })
    const wanted = new Map(gathered.map(({ item, behind }) => [item, behind]))
    for (const [callout, { behind }] of [...signs]) {
      const others = wanted.get(callout)
      const isSame = others?.length === behind.length && others.every((each, place) => each === behind[place])
      if (!isSame) takeDown(callout)
    }
  }

  const follow = () => {
    if (gathered.length === 0 && groups.size === 0) return
    // The same ones stay while the map moves, and while it comes only a little nearer.
    const wanted = room * 2 ** (Math.round(2 * Math.log2(stage.camera().resolution)) / 2)
    if (wanted !== gap || system !== crs()) {
      gap = wanted
      gather()
    }
    const { width, height } = stage.size()
    for (const each of gathered) {
      const { x, y } = stage.toScreen(each.item.place)
      // A sign stands on its place, so it is seen from below the lower edge as well.
      const isSeen = x > -room && y > 0 && x < width + room && y < height + 2 * room
      if (!isSeen) takeDown(each.item)
      else {
        const { element } = signs.get(each.item) ?? putUp(each)
        element.style.transform = `translate(${x}px, ${y}px) translate(-50%, -100%)`
      }
    }
  }

  return {
    set(name, callouts, all = false) {
      if (callouts.length) groups.set(name, { callouts, crs: crs(), all })
      else if (!groups.delete(name)) return
      if (gap > 0) gather()
      follow()
    },
    follow,
    press({ x, y }) {
      const { left, top } = host.getBoundingClientRect()
      const isUnder = ({ element }: Sign) => {
        const box = element.getBoundingClientRect()
        const [right, down] = [x + left - box.left, y + top - box.top]
        return right >= 0 && down >= 0 && right <= box.width && down <= box.height
      }
      const touched = [...signs.values()].filter(isUnder).at(-1)
      touched?.press()
      return touched !== undefined
    },
    end: () => pane.remove(),
  }
}

/** Where they lie on a map that has got another system since they came. */
function calloutsIn(system: CoordinateSystem | undefined, { callouts, crs }: Group): readonly Callout[] {
  const way = system && crs && wayBetweenMaps(crs, system)
  return way ? callouts.map((callout) => ({ ...callout, place: way(callout.place) })) : callouts
}

const face = 46
const white = '#FFFFFF'

/** A white frame with a tip on the place: a picture in it, or the title. */
function signOf({ title, picture, color = white, width, height }: Callout, more: number): HTMLElement {
  const make = (tag: string, style: Partial<CSSStyleDeclaration>, text = '') => {
    const element = Object.assign(document.createElement(tag), { textContent: text })
    Object.assign(element.style, style)
    return element
  }
  const sign = make('button', {
    position: 'absolute',
    left: '0',
    top: '0',
    padding: '0 0 7px',
    border: '0',
    background: 'none',
    pointerEvents: 'auto',
    cursor: 'pointer',
  })
  sign.setAttribute('aria-label', title)
  const frame = make('div', {
    minWidth: `${face}px`,
    minHeight: `${face}px`,
    maxWidth: '160px',
    boxSizing: 'border-box',
    border: `3px solid ${color}`,
    borderRadius: '8px',
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.5)',
    background: '#D5DAE1 center / cover no-repeat',
    color: '#1B2430',
    font: '600 14px sans-serif',
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  })
  const takeSize = () => {
    if (width) Object.assign(frame.style, { width: `${width}px`, minWidth: '0', maxWidth: 'none' })
    if (height) Object.assign(frame.style, { height: `${height}px`, minHeight: '0', whiteSpace: 'normal' })
  }
  takeSize()
  /** Also where the picture has gone. */
  const sayTitle = () => {
    Object.assign(frame.style, { background: color, padding: '4px 8px', minHeight: '28px' })
    if (color !== white)
      Object.assign(frame.style, { color: white, padding: '0 6px', minHeight: '0', minWidth: '0' })
    frame.textContent = title
    takeSize()
  }
  if (picture)
    void picture().then((address) => {
      if (address) frame.style.backgroundImage = `url("${address}")`
      else sayTitle()
    })
  else sayTitle()
  const tip = make('div', {
    position: 'absolute',
    left: 'calc(50% - 7px)',
    bottom: '0',
    borderStyle: 'solid',
    borderWidth: '8px 7px 0',
    borderColor: `${color} transparent transparent`,
  })
  sign.append(frame, tip)
  if (more === 0) return sign
  const count = make(
    'div',
    {
      position: 'absolute',
      top: '-7px',
      right: '-7px',
      minWidth: '20px',
      padding: '0 5px',
      boxSizing: 'border-box',
      borderRadius: '10px',
      background: '#1F5FD0',
      color: '#FFFFFF',
      font: '600 12px/20px sans-serif',
      textAlign: 'center',
    },
    String(more + 1),
  )
  sign.append(count)
  return sign
}
