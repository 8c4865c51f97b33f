import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native'
import { useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { CardStack } from '../../src/app/navigator/CardStack'

export interface Cards {
  open(name: string): void
  back(): void
  /** What pages did, in order. */
  events: string[]
}

const navigator = createNavigationContainerRef<Record<string, undefined>>()
const cards: Cards = { open: navigator.navigate, back: navigator.goBack, events: [] }
;(window as unknown as { cards: Cards }).cards = cards

const pages = ['Home', 'Last map', 'Next map'].map((name) => ({
  name,
  component: function Page() {
    useEffect(() => {
      cards.events.push(`${name} begins`)
      return () => void cards.events.push(`${name} ends`)
    }, [])
    return <p>{name}</p>
  },
}))

createRoot(document.body.appendChild(document.createElement('div'))).render(
  <NavigationContainer ref={navigator}>
    <CardStack pages={pages} entranceOf={() => 'from-right'} />
  </NavigationContainer>,
)
