/*
 * Lays a weather film over the camera's picture and offers buttons to hide, show or change it.
 * After a short delay the engine is given the snow film, and the key of the current effect is
 * recorded once that has succeeded. Later keys come back from the page ChooseWeather through
 * setCurrent. The bar is sent to "main" whenever the effect or its visibility changes, so that its
 * buttons match the state.
 */
import { useEffect, useRef, useState } from 'react'
import { getThemeAssets } from '@/assets'
import { OARWeather, OVARWeatherView } from '@/bridge/EngineBridge'
import { BottomBar } from '@/components'
import type { BottomBarButton, BottomBarHandle } from '@/components/BottomBar'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { ArPage } from '../ArPage'
import { effectFile } from './weatherEffects'

/** The engine's view needs so long, in ms, until it can be told what to show. */
const settling = 500

/** Weather over the camera's picture. It begins with snow. */
export function ARWeatherView() {
  // Empty until an effect has been set. If snow fails, it stays empty and a warning is logged.
  const [current, setCurrent] = useState('')
  const [visible, setVisible] = useState(true)
  const bar = useRef<BottomBarHandle>(null)
  const icons = getThemeAssets().ar
  const { Map_Main_Menu, Application } = words()

  useEffect(() => {
    const begin = () =>
      OARWeather.setWeather(effectFile('Snow')).then(
        () => setCurrent('Snow'),
        (error: unknown) => console.warn(`It doesn't snow: ${error}`),
      )
    // Clearing the timer keeps a page that is left within the 500 ms from starting the snow
    // afterwards.
    const timer = setTimeout(() => void begin(), settling)
    return () => clearTimeout(timer)
  }, [])

  const show: BottomBarButton = {
    key: 'show',
    label: visible ? Application.HIDE_EFFECT : Application.SHOW_EFFECT,
    image: visible ? icons.effect_hidden_white : icons.effect_shown_white,
    action() {
      void OARWeather.showWeather(!visible)
      setVisible(!visible)
    },
  }
  const change: BottomBarButton = {
    key: 'change',
    label: Map_Main_Menu.MAP_AR_SELECT_EFFECT,
    image: icons.effect_change_white,
    action: () =>
      NavigationService.navigate('ChooseWeather', { currentItemKey: current, onSelectCallback: setCurrent }),
  }
  // With no effect there is nothing to hide or show, so only the button for choosing one is
  // offered.
  const buttons = current ? [show, change] : [change]
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bar draws its buttons anew when they have changed
  useEffect(() => bar.current?.goto('main'), [current, visible])

  return (
    <ArPage
      title={Map_Main_Menu.MAP_AR_EFFECT}
      view={OVARWeatherView}
      back={() => NavigationService.goBack('ARWeatherView')}
    >
      <BottomBar ref={bar} getData={(key) => ({ data: key === 'main' ? buttons : [] })} />
    </ArPage>
  )
}
