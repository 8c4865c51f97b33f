import { Component, type ComponentProps, useEffect, useRef, useState } from 'react'
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native'
import type { DrawnMap, Margins } from '@/engine/view/types'
import { engine } from '../engine'
import { Credit } from './Credit'
import { Cross } from './Cross'

/** Stands for the map on the screen, in calls that take one. Empty until the map has come up. */
export interface MapViewHandle {
  _OVMapViewId?: number
}

interface Properties extends ComponentProps<typeof View> {
  /** The map can be used from the first call on. */
  onGetInstance?(handle: MapViewHandle): void
  /** Where the providers of online maps are named, unless the lower right corner is free. */
  creditStyle?: StyleProp<TextStyle>
  /** What lies over the edges of the map. */
  covered?: () => Margins
  /** Says a place to which the keyboard has brought the map, or that it has tapped there. */
  sayPlace?: (longitude: number, latitude: number, isTapped: boolean) => string
  callouts?: unknown[]
  addCalloutByLongPress?: boolean
}

interface State {
  /** Style of the frame around the map. Other pages set it to height 0 to hide the map without ending it. */
  map: ViewStyle
}

const pin = (color: string) => {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 32"><path fill="${color}" stroke="#fff" stroke-width="1.5" d="M12 1C5.9 1 1 5.9 1 12c0 8 11 19 11 19s11-11 11-19C23 5.900 18.100 1 12 1z"/><circle cx="12" cy="12" r="4" fill="#fff"/></svg>`
  return { uri: `data:image/svg+xml,${encodeURIComponent(drawing)}` }
}

/** The open map, filling its frame. */
export class OVMapView extends Component<Properties, State> {
  static readonly Image = { STARTPOINT: pin('#2E7D32'), DESTPOINT: pin('#C62828') }

  override state: State = {
    map: {
      flex: 1,
      alignSelf: 'stretch',
      backgroundColor: '#ffbcbc',
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
      flexDirection: 'column',
    },
  }
  readonly #handle: MapViewHandle = {}

  override render() {
    const { onGetInstance, callouts: _callouts, addCalloutByLongPress: _long, ...more } = this.props
    return (
      <View style={this.state.map}>
        <Surface
          {...more}
          style={{ flex: 1, alignSelf: 'stretch' }}
          onMap={(id) => {
            if (!onGetInstance) return
            this.#handle._OVMapViewId = id
            onGetInstance(this.#handle)
          }}
        />
      </View>
    )
  }
}

/**
 * The drawing code comes with the first map, so that the pages before it don't wait for it. Whoever has nothing else to
 * do calls this sooner.
 */
export const prepareMap = () =>
  Promise.all([engine(), import('@/engine/view/DrawnMap'), import('@/engine/services/gestures')])

/** Maps on the screen; the one that came last is the one that services work on. */
const shown: DrawnMap[] = []

interface SurfaceProperties
  extends ComponentProps<typeof View>,
    Pick<Properties, 'creditStyle' | 'covered' | 'sayPlace'> {
  onMap(id: number): void
}

function Surface({ onMap, style, creditStyle, covered, sayPlace, ...more }: SurfaceProperties) {
  const [credit, setCredit] = useState('')
  const [isMarked, setMarked] = useState(false)
  const [said, setSaid] = useState('')
  const frame = useRef<View>(null)
  const tell = useRef(onMap)
  tell.current = onMap
  const margins = useRef(covered)
  margins.current = covered
  const say = useRef(sayPlace)
  say.current = sayPlace

  useEffect(() => {
    let end: (() => void) | undefined
    let gone = false
    const start = async () => {
      const [session, { createDrawnMap }, { geographic, mapReports }] = await prepareMap()
      if (gone) return
      const element = frame.current as unknown as HTMLElement
      const view = createDrawnMap(element, session.data, session.path, {
        ...mapReports(session),
        credited: setCredit,
        pointed(place, isTapped) {
          setMarked(true)
          if (!session.document) return
          const [longitude, latitude] = geographic(session.document, place)
          setSaid(say.current?.(longitude, latitude, isTapped) ?? '')
        },
        covered: () => margins.current?.() ?? { top: 0, right: 0, bottom: 0 },
      })
      shown.push(view)
      session.setView(view)
      end = () => {
        shown.splice(shown.indexOf(view), 1)
        if (session.view === view) session.setView(shown.at(-1) ?? null)
        view.end()
      }
      tell.current(view.id)
    }
    start().catch((error: Error) => console.error(`The map can't come up: ${error.message}`))
    return () => {
      gone = true
      end?.()
    }
  }, [])

  return (
    <>
      <View
        {...more}
        tabIndex={0}
        role="application"
        onFocus={({ target }) => setMarked(target.matches(':focus-visible'))}
        onBlur={() => {
          setMarked(false)
          setSaid('')
        }}
        style={[style, styles.paper]}
        ref={frame}
      />
      {isMarked && <View style={styles.mark} />}
      {isMarked && <Cross said={said} />}
      {credit !== '' && <Credit text={credit} style={creditStyle} />}
    </>
  )
}

const styles = StyleSheet.create({
  /** The ground until a map says another one: the frame's colour is never seen. */
  paper: { backgroundColor: '#FFFFFF' },
  /** An outline of the map itself would lie below what it draws. */
  mark: { position: 'absolute', inset: 0, borderWidth: 3, borderColor: '#2F6FDE', pointerEvents: 'none' },
})
