/*
 * Shows a chooser of login kinds and, below it, the form of the chosen one. Each form hands over a
 * request, which is turned into a promise and given to logIn; that shows the loading state, waits,
 * and shows a toast if a fault text comes back. The chosen kind lives in Login, so tapping and
 * swiping in the chooser both go through the same setter.
 */
import { useEffect, useRef, useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Container, type ContainerHandle } from '@/components'
import { glide } from '@/components/glide'
import { look } from '@/components/look'
import { words } from '@/language'
import { orientation } from '@/platform/orientation'
import { useStore } from '@/store'
import { size } from '@/styles'
import { isTabletDevice } from '@/utils/screen'
import { Toast } from '@/utils/toast'
import { logInOnline } from './logInOnline'
import { logInToPortal } from './logInToPortal'
import { OnlineLoginForm } from './OnlineLoginForm'
import { ZandorLoginForm } from './ZandorLoginForm'

/**
 * The keys are compared with the configuration and with `show`, and appear as the label; the
 * values pick the image. Their order here is the order on the page.
 */
const kinds = { Online: 'online', Zandor: 'zandor' } as const
type Kind = keyof typeof kinds

/** Makes an account of the online service or of a portal the one at work. `show` names the kinds that will do. */
export function Login({ show = [] }: { show?: string[] }) {
  const configured = useStore(({ appConfig }) => appConfig.login) ?? []
  // An empty list sets no limit. With Zandor configured and an empty `show`, only Zandor is left;
  // with Online configured and only Zandor in `show`, nothing is left and no form appears.
  const offered = (Object.keys(kinds) as Kind[]).filter(
    (kind) =>
      (configured.length === 0 || configured.includes(kind)) && (show.length === 0 || show.includes(kind)),
  )
  const [kind, setKind] = useState(offered[0])
  const page = useRef<ContainerHandle>(null)

  useEffect(() => {
    // Tablets keep their orientation. They return before the lock and so have no cleanup either:
    // unlock runs only where lock did.
    if (isTabletDevice()) return
    void orientation.lock('PORTRAIT')
    return () => orientation.unlock()
  }, [])

  /** The page closes by itself when somebody is logged in. */
  async function logIn(work: Promise<string | undefined>) {
    page.current?.setLoading(true, words().Prompt.LOG_IN)
    // A fault can come as a resolved text or as a rejection. Turning the latter into a text here
    // means that the loading state below is ended in both cases.
    const fault = await work.catch((error: unknown) => {
      console.warn(`The login fails: ${error}`)
      return words().Prompt.FAILED_TO_LOG
    })
    // The page may be gone after a successful login, hence the optional call.
    page.current?.setLoading(false)
    if (fault) Toast.show(fault)
  }
  return (
    <Container ref={page} scrollable headerProps={{ headerOnTop: true }}>
      <View style={styles.page}>
        <KindChooser kinds={offered} chosen={kind} onChoose={setKind} />
        {kind === 'Online' && <OnlineLoginForm login={(request) => void logIn(logInOnline(request))} />}
        {kind === 'Zandor' && <ZandorLoginForm login={(request) => void logIn(logInToPortal(request))} />}
      </View>
    </Container>
  )
}

/** The chosen one stands out. A finger can also swipe to the other. */
function KindChooser(props: { kinds: readonly Kind[]; chosen?: Kind; onChoose(kind: Kind): void }) {
  const { kinds: offered, chosen, onChoose } = props
  const start = useRef(0)
  const swipe = (way: number) => {
    // A move to the left takes the last kind, one to the right the first. From 200 to 120 `way` is
    // -80, so of two kinds the second is chosen.
    const other = offered[way < 0 ? offered.length - 1 : 0]
    // Moves of up to 40 are left to the tabs' own onPress, and with no kinds offered there is
    // nothing to choose.
    if (other && Math.abs(way) > 40) onChoose(other)
  }
  return (
    <View style={styles.chooser}>
      <View
        role="tablist"
        style={styles.kinds}
        onTouchStart={({ nativeEvent }) => {
          start.current = nativeEvent.pageX
        }}
        onTouchEnd={({ nativeEvent }) => swipe(nativeEvent.pageX - start.current)}
      >
        {offered.map((kind) => (
          <Pressable
            key={kind}
            role="tab"
            aria-label={kind}
            aria-selected={kind === chosen}
            onPress={() => onChoose(kind)}
          >
            <View style={[glide('transform'), kind !== chosen && styles.other]}>
              <Image source={getThemeAssets().share[kinds[kind]]} style={styles.kind} />
            </View>
          </Pressable>
        ))}
      </View>
      <Text style={[styles.name, { fontSize: size.fontSize.fontSizeXl }]}>{chosen}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  page: { width: '100%', maxWidth: 440, alignSelf: 'center', padding: 24, gap: 28 },
  chooser: { gap: 8, alignItems: 'center' },
  kinds: { gap: 16, flexDirection: 'row' },
  kind: { width: 100, height: 100 },
  other: { transform: [{ scale: 0.6 }] },
  name: { color: look.ink, fontWeight: '600' },
})
