/*
 * Mounts a navigator with the camera pages and a plain start page in a new element of the
 * document. Callers await `openLensPages` and then go to a page by its name through
 * `NavigationService`, which gets its navigator here.
 */
import { NavigationContainer } from '@react-navigation/native'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { CardStack } from '../../../src/app/navigator/CardStack'
import { pageNamed } from '../../../src/app/navigator/pageNamed'
import look from '../../../src/app/page.css?inline'
import { ToastHost } from '../../../src/app/ToastHost'
import { type LanguageCode, loadLanguage } from '../../../src/language'
import { store } from '../../../src/store'
import { GLOBAL } from '../../../src/utils/GLOBAL'
import { NavigationService } from '../../../src/utils/navigation/NavigationService'

/**
 * A page can be reached only if its name is in this list. `as const` keeps the literal names for
 * `pageNamed`.
 */
const names = [
  'ARImageView',
  'ARVideoView',
  'ARWebView',
  'ARTextView',
  'ARProjectModeView',
  'ARWeatherView',
  'ChooseWeather',
  'ARNavigationView',
  'InputPage',
  'InputStyledText',
] as const

const Start = () => <p>Start</p>
/**
 * The start page comes first and gives the stack something to show before a caller navigates.
 */
const cards = [
  { name: 'Start', component: Start },
  ...names.map((name) => ({ name, component: pageNamed(name) })),
]

/** The pages that work in the camera's picture, as the application opens them. */
export async function openLensPages(language: LanguageCode = 'EN'): Promise<void> {
  // The texts are loaded before anything is rendered with them.
  await loadLanguage(language)
  GLOBAL.language = language
  // The page that calls this may have set the tag already, so it is added only when absent.
  if (!document.querySelector('meta[name=viewport]'))
    document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
  // The style sheet is imported as text, so it has to be put into the document by hand.
  document.head.append(Object.assign(document.createElement('style'), { textContent: look }))
  // Added to the body and not put in its place, so a map that is already shown stays mounted.
  const place = document.body.appendChild(document.createElement('div'))
  place.id = 'root'
  // Waits for `onReady`, after which a caller can navigate at once.
  await new Promise<void>((ready) =>
    createRoot(place).render(
      <Provider store={store}>
        <NavigationContainer ref={NavigationService.setTopLevelNavigator} onReady={ready}>
          <CardStack pages={cards} entranceOf={() => 'from-right'} />
        </NavigationContainer>
        <ToastHost />
      </Provider>,
    ),
  )
}
