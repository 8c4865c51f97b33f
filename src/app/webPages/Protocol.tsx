import { type SyntheticEvent, useEffect, useRef, useState } from 'react'
import { Image, Pressable, StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { Container } from '@/components'
import { LoadingBar } from '@/components/Progress/LoadingBar'
import { isAcross, useDevice } from '@/components/useDevice'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { PlainMessage } from '../PlainMessage'
import { answerInPlace, ownPageIn } from './answerInPlace'
import { PackagedPage } from './PackagedPage'
import { type WebPageType, webPages } from './webPages'

interface ProtocolProps {
  type?: WebPageType
  /** For the kinds that show an article. */
  knownItem?: { id: string }
}

/** Where a new password is set. */
export const GetBack = () => <Protocol type="password" />

/** A web page in the application: its own texts, the maker's sites and articles. */
export function Protocol({ type = 'protocol', knownItem }: ProtocolProps) {
  const language = useStore(({ setting }) => setting.language)
  const height = isAcross(useDevice()) ? 40 : 50
  const [isLoading, setLoading] = useState(true)
  const history = useFrameHistory()

  const kind = webPages[type]
  const title = kind.title(words())
  const page = kind.page(language, knownItem?.id)
  const address = 'address' in page ? page.address : ''
  const isMissing = useIsMissing(address)
  const { icon_back, icon_nav_close } = getPublicAssets().common
  const button = (name: string, icon: typeof icon_back, onPress: () => void) => (
    <Pressable role="button" aria-label={name} onPress={onPress} style={[styles.button, { height }]}>
      <Image source={icon} style={styles.icon} />
    </Pressable>
  )
  const onLoad = () => setLoading(false)
  function onFrameLoad({ currentTarget: frame }: SyntheticEvent<HTMLIFrameElement>) {
    onLoad()
    history.onLoad(frame)
    const ownPage = ownPageIn(frame)
    if (ownPage) answerInPlace(ownPage, showSending)
  }
  function showSending(sending: Promise<void>) {
    setLoading(true)
    sending
      .catch((error) => {
        console.warn(`A form isn't answered: ${error}`)
        Toast.show(words().Prompt.NETWORK_ERROR)
      })
      .finally(onLoad)
  }
  return (
    <Container
      headerProps={{
        title,
        headerLeft: (
          <View style={styles.buttons}>
            {history.canGoBack
              ? button(words().Application.PAGE_BACK, icon_back, history.goBack)
              : button(words().Find.BACK, icon_back, close)}
            {history.canGoBack && button(words().Application.CLOSE, icon_nav_close, close)}
          </View>
        ),
      }}
    >
      {'packaged' in page ? (
        <PackagedPage key={page.packaged} name={page.packaged} title={title} onLoad={onLoad} />
      ) : address && !isMissing ? (
        <iframe title={title} src={address} sandbox={freedom} onLoad={onFrameLoad} className="web-page" />
      ) : (
        <PlainMessage text={words().Application.PAGE_NOT_LOADED} />
      )}
      {isLoading && ('packaged' in page || (address && !isMissing)) && <LoadingBar />}
    </Container>
  )
}

const close = () => NavigationService.goBack()

/** A page of another server keeps its own storage, and can't take the place of the application. */
const freedom = 'allow-scripts allow-same-origin allow-forms allow-popups'

/** Whether our own host has no such page, or a server can't be reached: the frame would stay empty. */
function useIsMissing(address: string): boolean {
  const [missing] = useRead(async () => {
    if (!address) return undefined
    // Other servers say no more than that they are there.
    const answer = await fetch(address, { mode: isOwn(address) ? 'cors' : 'no-cors' }).catch(() => undefined)
    return answer?.ok || answer?.type === 'opaque' ? undefined : address
  }, [address])
  return address !== '' && missing === address
}

const isOwn = (address: string) => new URL(address, location.href).origin === location.origin

/**
 * Steps of the page inside the frame. They are steps of the browser's history too, so they are taken back when the frame
 * goes: else the back key would need as many presses that do nothing.
 */
function useFrameHistory() {
  const [steps, setSteps] = useState(-1)
  const latest = useRef(steps)
  latest.current = steps
  const isGoingBack = useRef(false)
  useEffect(
    () => () => {
      if (latest.current > 0) history.go(-latest.current)
    },
    [],
  )
  return {
    canGoBack: steps > 0,
    onLoad(frame: HTMLIFrameElement) {
      const isBack = isGoingBack.current || isBackStep(frame)
      setSteps((now) => now + (isBack ? -1 : 1))
      isGoingBack.current = false
    },
    goBack() {
      isGoingBack.current = true
      history.back()
    },
  }
}

/** Whether the device's back key has led there. Pages of other servers don't tell. */
function isBackStep(frame: HTMLIFrameElement): boolean {
  const [step] = ownPageIn(frame)?.defaultView?.performance.getEntriesByType('navigation') ?? []
  return (step as PerformanceNavigationTiming | undefined)?.type === 'back_forward'
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row' },
  button: { width: 50, alignItems: 'center', justifyContent: 'center' },
  icon: { width: 28, height: 28 },
})
