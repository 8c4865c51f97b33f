/*
 * Lays HTML elements over one half of the registration: a cross for each pair that has a point on
 * this side, a readout and the map credits. Drawing builds the crosses anew from the shared
 * control points and then places them; following only shifts those that are there, which suits a
 * moving map. Nothing here listens for changes, so the caller has to ask for both, and to end it.
 */
import type { DrawnMap } from '../view/types'
import type { ControlPoints, Side } from './ControlPoints'
import { errorText, placeText } from './placeText'

/** Numbered crosses over one half, and the coordinates of the pair that was touched last. */
export interface ControlPointMarks {
  readonly ink: string
  /** After the points have changed. */
  draw(chosen: number): void
  /** After the map has moved. */
  follow(): void
  /** Names the providers of online maps. */
  credit(text: string): void
  end(): void
}

const inks = { original: '#0D47A1', target: '#B71C1C' }
const clear = '0 0 2px #FFFFFF, 0 0 2px #FFFFFF, 0 0 3px #FFFFFF'

/**
 * The box is shifted by half its size, so that its centre lies on the element's origin. White goes
 * first and wider, as a rim under the colour, and the arms stop 4 short of the centre to leave the
 * place itself in view.
 */
const cross = (color: string) =>
  `<svg width="40" height="40" viewBox="-20 -20 40 40" style="position:absolute;left:-20px;top:-20px">${[
    ['#FFFFFF', 4.5],
    [color, 2],
  ]
    .map(
      ([stroke, width]) =>
        `<path d="M-17 0H-4M4 0H17M0-17V-4M0 4V17" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round"/>`,
    )
    .join('')}</svg>`

export function controlPointMarks(
  host: HTMLElement,
  { side, title }: { side: Side; title: string },
  points: ControlPoints,
  view: Pick<DrawnMap, 'toScreen'>,
): ControlPointMarks {
  const ink = inks[side]
  const element = (style: Partial<CSSStyleDeclaration>) => {
    const made = document.createElement('div')
    // Touches pass through to what lies below.
    Object.assign(made.style, { position: 'absolute', direction: 'ltr', pointerEvents: 'none', ...style })
    return made
  }
  const pane = element({ inset: '0', zIndex: '1', font: '600 16px sans-serif', whiteSpace: 'pre' })
  const readout = element({
    ...{ left: '0', bottom: '0', maxWidth: '100%', padding: '6px 10px', boxSizing: 'border-box' },
    ...{ color: '#1B242B', backgroundColor: 'rgba(255, 255, 255, 0.92)', borderTopRightRadius: '8px' },
    ...{ fontVariantNumeric: 'tabular-nums', whiteSpace: 'pre-wrap' },
  })
  readout.role = 'status'
  const credits = element({
    right: '8px',
    bottom: '4px',
    maxWidth: '50%',
    font: '11px sans-serif',
    textShadow: clear,
  })
  // The credits stay outside the pane, whose children are replaced at every drawing.
  host.append(pane, credits)
  // Pairs without a point here get no mark, so each mark keeps the index of its pair.
  let marks: { element: HTMLElement; index: number }[] = []

  const follow = () => {
    for (const { element, index } of marks) {
      const place = points.now.pairs[index]?.[side]
      // A point taken away since the last drawing leaves its cross where it was until the next
      // one.
      if (!place) continue
      const { x, y } = view.toScreen(place)
      element.style.transform = `translate(${x}px, ${y}px)`
    }
  }
  return {
    ink,
    draw(chosen) {
      const { pairs, current, halves } = points.now
      // How far a pair is off is told on the target side alone.
      const errors = side === 'target' ? points.errors() : []
      const errorOf = (index: number) => errorText(errors[index] ?? null, halves.target?.system)
      marks = pairs.flatMap((pair, index) => {
        if (!pair[side]) return []
        const mark = element({ opacity: current < 0 || current === index ? '1' : '0.4' })
        // This has to come before the label is appended, since it replaces all content.
        mark.innerHTML = cross(ink)
        const label = element({ left: '8px', bottom: '6px', color: ink, textShadow: clear })
        if (index === chosen) Object.assign(label.style, { textDecoration: 'underline' })
        label.textContent = `${index + 1}  ${errorOf(index)}`.trim()
        mark.append(label)
        return [{ element: mark, index }]
      })
      // An index outside the list finds no place, and the readout then goes without number and
      // coordinates.
      const place = pairs[chosen]?.[side]
      readout.hidden = !halves[side]
      readout.textContent = [
        // The numbers run to the right in every language.
        `\u2068${title.trim()}\u2069`,
        ...(place ? [chosen + 1, placeText(place, halves[side]?.system)] : []),
        errorOf(chosen) && `± ${errorOf(chosen)}`,
      ]
        .filter(Boolean)
        .join('  ')
      // The readout is the same element each time, put last so that it lies above the crosses. New
      // crosses have no position until `follow` gives them one.
      pane.replaceChildren(...marks.map(({ element }) => element), readout)
      follow()
    },
    follow,
    credit(text) {
      credits.textContent = text
    },
    end() {
      pane.remove()
      credits.remove()
    },
  }
}
