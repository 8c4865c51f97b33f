import {
  createNavigatorFactory,
  type DefaultNavigatorOptions,
  type EventMapBase,
  type ParamListBase,
  type TabActionHelpers,
  type TabNavigationState,
  TabRouter,
  type TabRouterOptions,
  useNavigationBuilder,
} from '@react-navigation/native'
import { type ComponentType, type ReactNode, startTransition, useEffect, useRef, useState } from 'react'
import { useKeptFocus } from './useKeptFocus'

export interface TabPage {
  name: string
  component: ComponentType
}

export interface TabPagesProps {
  /** The first one shows at first; back leads to it from the others. */
  pages: readonly TabPage[]
  /** "settled": pages that weren't visited are built as soon as the application has nothing else to do. */
  build: 'settled' | 'visited'
}

const { Navigator, Screen } = createNavigatorFactory(Tabs)()

/** Pages side by side, of which one shows. The others stay as they were left. Each draws its own bar. */
export function TabPages({ pages, build }: TabPagesProps) {
  return (
    <Navigator build={build}>
      {pages.map(({ name, component }) => (
        <Screen key={name} name={name} component={component} />
      ))}
    </Navigator>
  )
}

type State = TabNavigationState<ParamListBase>
type NavigatorProps = DefaultNavigatorOptions<ParamListBase, undefined, State, object, EventMapBase, unknown>

function Tabs({ build, ...given }: NavigatorProps & Pick<TabPagesProps, 'build'>) {
  const { state, descriptors, render } = useNavigationBuilder<
    State,
    TabRouterOptions,
    TabActionHelpers<ParamListBase>,
    object,
    EventMapBase
  >(TabRouter, { ...given, backBehavior: 'initialRoute' })
  const isSettled = useSettled() && build === 'settled'
  // Back leads to the first one from the others.
  const visited = useRef(new Set([state.routes[0]!.key]))
  const current = state.routes[state.index]!.key
  visited.current.add(current)
  return render(
    state.routes
      .filter(({ key }) => isSettled || visited.current.has(key))
      .map(({ key }) => (
        <Page key={key} isCovered={key !== current}>
          {descriptors[key]!.render()}
        </Page>
      )),
  )
}

function Page({ isCovered, children }: { isCovered: boolean; children: ReactNode }) {
  const page = useRef<HTMLDivElement>(null)
  useKeptFocus(page, isCovered)
  return (
    <div ref={page} tabIndex={-1} inert={isCovered} className={isCovered ? 'card hidden' : 'card'}>
      {children}
    </div>
  )
}

/** True once the first page has been drawn and the browser is idle. */
function useSettled(): boolean {
  const [isSettled, setSettled] = useState(false)
  useEffect(() => {
    const settle = () => startTransition(() => setSettled(true))
    if (!globalThis.requestIdleCallback) {
      const timer = setTimeout(settle, 1000)
      return () => clearTimeout(timer)
    }
    const waiting = requestIdleCallback(settle, { timeout: 5000 })
    return () => cancelIdleCallback(waiting)
  }, [])
  return isSettled
}
