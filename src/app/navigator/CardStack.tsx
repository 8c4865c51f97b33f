import {
  createNavigatorFactory,
  type DefaultNavigatorOptions,
  type EventMapBase,
  type ParamListBase,
  type StackActionHelpers,
  StackActions,
  type StackNavigationState,
  StackRouter,
  type StackRouterOptions,
  useNavigationBuilder,
} from '@react-navigation/native'
import {
  type ComponentType,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react'
import { backKey } from '@/platform/backKey'
import type { StackNavigator } from '@/utils/navigation/MapStackNavigator'
import { followSwipe } from './followSwipe'
import { useKeptFocus } from './useKeptFocus'

export type Entrance = 'from-right' | 'from-left' | 'fade'

export interface CardPage {
  name: string
  component: ComponentType
  /** A swipe from the left edge closes it. */
  swipe?: boolean
}

export interface CardStackProps {
  ref?: Ref<StackNavigator>
  /** The first one is there from the start. */
  pages: readonly CardPage[]
  /** How a page comes in and leaves; asked at every movement. */
  entranceOf(name: string): Entrance
}

const { Navigator, Screen } = createNavigatorFactory(Cards)()

/**
 * Pages as cards above each other. A card is transparent where its page draws nothing, so that an open map stays visible
 * beside the pages that work on it.
 */
export function CardStack({ ref, pages, entranceOf }: CardStackProps) {
  return (
    <Navigator holder={ref} entranceOf={entranceOf}>
      {pages.map(({ name, component, swipe }) => (
        <Screen key={name} name={name} component={component} options={{ swipe }} />
      ))}
    </Navigator>
  )
}

type Options = Pick<CardPage, 'swipe'>
type State = StackNavigationState<ParamListBase>
type NavigatorProps = DefaultNavigatorOptions<ParamListBase, undefined, State, Options, EventMapBase, unknown>

interface Drawn {
  key: string
  name: string
  page: ReactNode
}

interface CardsProps extends NavigatorProps, Pick<CardStackProps, 'entranceOf'> {
  holder?: CardStackProps['ref']
}

function Cards({ holder, entranceOf, ...given }: CardsProps) {
  const { state, descriptors, navigation, render } = useNavigationBuilder<
    State,
    StackRouterOptions,
    StackActionHelpers<ParamListBase>,
    Options,
    EventMapBase
  >(StackRouter, given)
  const open = state.routes.map(({ key, name }) => ({ key, name, page: descriptors[key]!.render() }))
  const leaving = useLeaving(open)
  const top = open.at(-1)!.key
  useImperativeHandle(holder, () => navigation, [navigation])

  /** Does what the back key does, so that a page with unsaved work asks and stays. */
  function swipeAway(key: string): boolean {
    if (!backKey.press()) navigation.dispatch({ ...StackActions.pop(), source: key, target: state.key })
    return !navigation.getState().routes.some((route) => route.key === key)
  }

  return render(
    [...open, ...(leaving ? [leaving] : [])].map(({ key, name, page }, place) => (
      <Card
        key={key}
        entrance={place > 0 ? entranceOf(name) : undefined}
        covered={key !== top}
        leaving={key === leaving?.key}
        onSwiped={place > 0 && descriptors[key]?.options.swipe ? () => swipeAway(key) : undefined}
      >
        {page}
      </Card>
    )),
  )
}

interface CardProps {
  /** None: it is simply there. */
  entrance?: Entrance
  covered: boolean
  leaving: boolean
  /** False: the page stays. */
  onSwiped?: () => boolean
  children: ReactNode
}

function Card({ entrance, covered, leaving, onSwiped, children }: CardProps) {
  const card = useRef<HTMLDivElement>(null)
  const swiped = useRef(onSwiped)
  swiped.current = onSwiped
  const canSwipe = Boolean(onSwiped)
  useEffect(() => {
    if (canSwipe && card.current) return followSwipe(card.current, () => swiped.current?.() ?? false)
  }, [canSwipe])
  useKeptFocus(card, covered)

  // The way in is chosen once, so that a turn of the device doesn't play it again.
  const [way] = useState(entrance)
  return (
    <div
      ref={card}
      tabIndex={-1}
      inert={covered}
      className={`card ${leaving ? `leaves ${entrance}` : (way ?? '')}`}
    >
      {children}
    </div>
  )
}

/** As long as the style sheet lets a card move, and a little more. */
const movement = 300

/** The page that was closed last, drawn on for as long as it moves out. */
function useLeaving(open: readonly Drawn[]): Drawn | undefined {
  // The navigator's state may be another one at every look while a page opens inside another stack: only keys tell.
  const keys = open.map(({ key }) => key).join()
  const [before, setBefore] = useState(keys)
  const [leaving, setLeaving] = useState<Drawn>()
  const drawn = useRef(open)
  if (before !== keys) {
    setBefore(keys)
    const closed = drawn.current.at(-1)!
    const isBack = drawn.current.some(({ key }) => key === open.at(-1)!.key)
    // Where a page opens, the one that moves out goes first: its end must not take away what the new one sets up.
    setLeaving(isBack && !open.some(({ key }) => key === closed.key) ? closed : undefined)
  }
  useEffect(() => {
    drawn.current = open
  })
  useEffect(() => {
    if (!leaving) return
    const timer = setTimeout(() => setLeaving(undefined), movement)
    return () => clearTimeout(timer)
  }, [leaving])
  return leaving
}
