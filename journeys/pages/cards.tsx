/*
 * Runs a card stack of four simple pages and records when their components mount, unmount and get
 * asked by the back key. The page is set up as soon as the module loads, and `cards` on the window
 * then opens pages, goes back and takes the tree down. Opening goes through MapStackNavigator,
 * which the stack fills by its ref, while going back uses the container's own ref.
 */
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native'
import { useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { CardStack } from '../../src/app/navigator/CardStack'
import pageStyle from '../../src/app/page.css?inline'
import { useBackKey } from '../../src/components/useBackKey'
import { MapStackNavigator } from '../../src/utils/navigation/MapStackNavigator'

export interface Cards {
  open(name: string): void
  back(): void
  /** Takes all pages away. False: somebody still holds their navigator. */
  end(): boolean
  /** What pages did, in order. */
  events: string[]
}

const navigator = createNavigationContainerRef<Record<string, undefined>>()
document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
document.head.insertAdjacentHTML('beforeend', `<style>${pageStyle}</style>`)
document.body.innerHTML = '<div id="root"></div>'
const root = createRoot(document.getElementById('root')!)
const cards: Cards = {
  open: (name) => MapStackNavigator.navigate(name as 'MapView'),
  back: navigator.goBack,
  end() {
    root.unmount()
    // Unmounting clears the refs, so the navigator reads undefined here only if MapStackNavigator
    // has let go of it.
    return MapStackNavigator.getTopLevelNavigator() === undefined
  },
  events: [],
}
;(window as unknown as { cards: Cards }).cards = cards

const pages = ['Home', 'Last map', 'Next map', 'Form'].map((name) => ({
  name,
  swipe: true,
  component: function Page() {
    // With no dependencies the effect runs once a mount, so the events tell how long a page lived,
    // not when it was covered or seen.
    useEffect(() => {
      cards.events.push(`${name} begins`)
      return () => void cards.events.push(`${name} ends`)
    }, [])
    // Only 'Form' takes the back key for itself; on the others the key keeps its usual effect.
    useBackKey(name === 'Form', () => void cards.events.push('Form asks'))
    return (
      <>
        <p>{name}</p>
        <div style={{ height: 100, touchAction: 'none' }}>A map of its own</div>
        <div ref={(list) => list?.scrollTo(50, 0)} style={{ height: 100, overflowX: 'auto' }}>
          <p style={{ width: '200%' }}>A list that was pushed to the left</p>
        </div>
        <div dir="rtl" style={{ height: 100, overflowX: 'auto' }}>
          <p style={{ width: '200%' }}>One that begins at the right</p>
        </div>
      </>
    )
  },
}))

root.render(
  <NavigationContainer ref={navigator}>
    <CardStack ref={MapStackNavigator.setTopLevelNavigator} pages={pages} entranceOf={() => 'from-right'} />
  </NavigationContainer>,
)
